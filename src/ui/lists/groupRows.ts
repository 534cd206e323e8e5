import { itemKey } from './pagination'

/** Items whose rows the browser draws, or leaves out, together. */
export interface ItemGroup<T> {
  id: number
  items: readonly T[]
}

/** Few enough to be drawn within a frame as they come near, and enough that a long list has few groups to watch. */
const fullSize = 5

let lastId = 0

/** None for an item without an id. */
export function rowKey(item: { id?: string }): string | undefined {
  return item.id === undefined ? undefined : itemKey(item as { id: string })
}

const isSame = (a: readonly unknown[], b: readonly unknown[]) => a.length === b.length && a.every((item, index) => item === b[index])

/**
 * Puts the items of a list into groups. An item stays in its group whatever comes or goes beside it:
 * in another one its row would be made anew. A group in which nothing has changed stays the same object.
 */
export function groupRows<T extends { id?: string }>(items: readonly T[], before: readonly ItemGroup<T>[]): ItemGroup<T>[] {
  const homes = new Map(before.flatMap(group => group.items.map(item => [rowKey(item) ?? item, group])))
  const groups: { home?: ItemGroup<T>, items: T[] }[] = []
  const begun = new Set<ItemGroup<T>>()
  for (const item of items) {
    const home = homes.get(rowKey(item) ?? item)
    const last = groups.at(-1)
    if (last && (home ? home === last.home : last.items.length < fullSize)) {
      last.items.push(item)
    }
    else if (home && !begun.has(home)) {
      begun.add(home)
      groups.push({ home, items: [item] })
    }
    else {
      groups.push({ items: [item] })
    }
  }
  return groups.map(({ home, items }) => home && isSame(home.items, items) ? home : { id: home?.id ?? ++lastId, items })
}
