import type { ListItem } from './pagination'
import { isAmong, itemKey } from './pagination'

/** Of what came live while an answer was under way, what is newer than the answer; newest first. */
export function newerThan<Item extends ListItem>(answer: readonly Item[], live: readonly Item[]): readonly Item[] {
  return live.slice(live.findLastIndex(isAmong(answer)) + 1).toReversed()
}

/**
 * Brings a list up to what the server has found: in place of the whole list, or new above it. `before` is what the list
 * held when it asked: what came since stays, and what was taken away since doesn't come back. What is new goes in beside
 * its neighbours on the server, and all else keeps its order, so that nothing moves under who reads it.
 */
export function mergeItems<Item extends ListItem>(now: readonly Item[], before: readonly Item[], found: readonly Item[], isWhole = false): readonly Item[] {
  const fresh = new Map(found.map(item => [itemKey(item), item]))
  const isFound = isAmong(found)
  const isOld = isAmong(before)
  const merged = now.filter(item => !isWhole || isFound(item) || !isOld(item)).map(item => fresh.get(itemKey(item)) ?? item)
  const last = merged.findLastIndex(isFound)
  const firstOld = merged.findIndex(isOld)
  let place = last >= 0 ? last + 1 : firstOld >= 0 ? firstOld : merged.length
  for (const item of [...fresh.values()].reverse()) {
    const index = merged.indexOf(item)
    if (index >= 0)
      place = index
    else if (!isOld(item))
      merged.splice(place, 0, item)
  }
  return merged
}
