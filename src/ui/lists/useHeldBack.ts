import { onScopeDispose, shallowRef } from 'vue'

/** What somebody sees of a list, as far as live items concern it. */
export interface ReaderView {
  /** Whether a live item may go in at once, without moving what somebody reads. */
  showsNewest: () => boolean
  /** Calls back when `showsNewest` next holds; gives a function that stops waiting. */
  whenNewestShows: (callback: () => void) => () => void
  /** The size at which live items push older ones out. */
  displayLimit: () => number
  queueChanged: (length: number) => void
}

/**
 * Live items that wait until they can go in without moving what somebody reads.
 * `release` gets them oldest first, and whether these are all that came.
 */
export function useHeldBack<Item>(view: ReaderView, release: (items: readonly Item[], areAll: boolean) => void) {
  const queue = shallowRef<readonly Item[]>([])
  /** with those that were let go */
  let count = 0
  let stopWaiting: (() => void) | undefined

  function setQueue(next: readonly Item[], nextCount = next.length) {
    const changed = nextCount > 0 || count > 0
    queue.value = next
    count = nextCount
    if (changed)
      view.queueChanged(nextCount)
  }

  /** Takes items, oldest first, at a place among those held back already; without one, as the newest. */
  function hold(items: readonly Item[], place = -1) {
    const isFirst = !count
    const next = queue.value.toSpliced(place < 0 ? queue.value.length : place, 0, ...items)
    // No more than these will ever be shown: the rest comes back with the next page.
    setQueue(next.slice(1 - view.displayLimit()), count + items.length)
    if (isFirst)
      awaitNewest()
  }

  /** Shows what is held back as soon as that disturbs nobody. */
  function awaitNewest() {
    stopWaiting?.()
    if (count && view.showsNewest())
      releaseQueue()
    else if (count)
      stopWaiting = view.whenNewestShows(releaseQueue)
  }

  function releaseQueue() {
    if (!count)
      return
    const items = queue.value
    const areAll = count === items.length
    setQueue([])
    release(items, areAll)
  }

  function clearQueue() {
    stopWaiting?.()
    setQueue([])
  }

  function removeQueued(fits: (item: Item) => boolean): boolean {
    const index = queue.value.findIndex(fits)
    if (index >= 0)
      setQueue(queue.value.toSpliced(index, 1), count - 1)
    return index >= 0
  }

  onScopeDispose(() => stopWaiting?.())

  return { queue, hold, awaitNewest, clearQueue, removeQueued }
}
