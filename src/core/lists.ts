/** Keeps, for every key, only the first item that has it. */
export function uniqueBy<T>(items: readonly T[], key: (item: T) => unknown): T[] {
  const seen = new Set<unknown>()
  return items.filter((item) => {
    const itemKey = key(item)
    return !seen.has(itemKey) && seen.add(itemKey)
  })
}

/** The items by what `key` says of them, each group in the order in which its first item comes. */
export function groupBy<T, Key>(items: readonly T[], key: (item: T) => Key): Map<Key, T[]> {
  const groups = new Map<Key, T[]>()
  for (const item of items) {
    const group = groups.get(key(item))
    if (group)
      group.push(item)
    else
      groups.set(key(item), [item])
  }
  return groups
}
