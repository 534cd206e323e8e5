import type { ListItem } from './pagination'
import { isAmong, itemKey } from './pagination'

/** Of what came live while an answer was under way, what is newer than the answer; newest first. */
export function newerThan<Item extends ListItem>(answer: readonly Item[], live: readonly Item[]): readonly Item[] {
  return live.slice(live.findLastIndex(isAmong(answer)) + 1).toReversed()
}

/**
 * Brings a list up to what the server has found: in place of the whole list, or new above it. `before` is what the list
 * held when it asked: what came or was changed since stays, and what was taken away since doesn't come back. What is new goes in beside
 * its neighbours on the server, and all else keeps its order, so that nothing moves under who reads it.
 */
export function mergeItems<Item extends ListItem>(now: readonly Item[], before: readonly Item[], found: readonly Item[], isWhole = false): readonly Item[] {
  const isOld = isAmong(before)
  const unchanged = new Set(before)
  const fresh = new Map(found.map(item => [itemKey(item), item]))
  const merged = now.filter(item => !isWhole || fresh.has(itemKey(item)) || !isOld(item))
  const firstOld = merged.findIndex(isOld)
  let place = merged.findLastIndex(isAmong(found)) + 1 || (firstOld < 0 ? merged.length : firstOld)
  for (const [key, item] of [...fresh].reverse()) {
    const index = merged.findIndex(other => itemKey(other) === key)
    if (index >= 0) {
      place = index
      // What hasn't changed isn't drawn anew.
      if (unchanged.has(merged[index]!) && JSON.stringify(merged[index]) !== JSON.stringify(item))
        merged[index] = item
    }
    else if (!isOld(item)) {
      merged.splice(place, 0, item)
    }
  }
  return merged
}
