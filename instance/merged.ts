/** One record of several subjects' records, none of which may take the place of another. */
export function merged<T>(records: Record<string, T>[]): Record<string, T> {
  const all: Record<string, T> = {}
  for (const [name, value] of records.flatMap(record => Object.entries(record))) {
    if (Object.hasOwn(all, name))
      throw new Error(`Two subjects of the instance have "${name}"`)
    all[name] = value
  }
  return all
}
