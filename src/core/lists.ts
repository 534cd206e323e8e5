/** Keeps, for every key, only the first item that has it. */
export function uniqueBy<T>(items: readonly T[], key: (item: T) => unknown): T[] {
  const seen = new Set<unknown>()
  return items.filter((item) => {
    const itemKey = key(item)
    return !seen.has(itemKey) && seen.add(itemKey)
  })
}
