import type { ListItem } from './pagination'
import { computed, onScopeDispose, ref, shallowRef } from 'vue'
import { isAmong } from './pagination'

/** What somebody sees of a list, as far as new items concern it. */
export interface ReaderView {
  /** Whether new items may go in on top at once, without moving what somebody reads. */
  showsNewest: () => boolean
  /** Calls back when `showsNewest` next holds; gives a function that stops waiting. */
  whenNewestShows: (callback: () => void) => () => void
  /** Whether it reaches up to where somebody reads. */
  isRead: () => boolean
  /** Adds items above what is being read, which stays where it is. */
  addAbove: (add: () => void) => void
  /** The size at which live items push older ones out. */
  displayLimit: () => number
}

export type ListItems<Item extends ListItem> = ReturnType<typeof useListItems<Item>>

/**
 * The items of a list: a stretch of the server's. New ones on top belong to it at once, but wait in its queue, unseen,
 * while somebody reads further down.
 */
export function useListItems<Item extends ListItem>({ reversed }: { reversed?: boolean }, view: ReaderView, catchUp: () => void) {
  let all: readonly Item[] = []
  /** How many of them wait: the first ones. */
  const held = ref(0)
  /** Whether the server has more above these than could wait. */
  const hasGap = ref(false)
  const drawn = shallowRef(all)
  let frame = 0
  let stopWaiting = () => {}
  const hearers = new Set<Item[]>()

  const shown = () => all.slice(held.value)

  function draw() {
    cancelAnimationFrame(frame)
    frame = 0
    drawn.value = shown()
  }

  function keep(next: readonly Item[], waiting = 0) {
    all = next
    held.value = waiting
  }

  /** Shows what waits as soon as that disturbs nobody. */
  function awaitNewest() {
    stopWaiting()
    // A look at the layout would hold up the first screen: so only where something waits.
    if (!held.value && !hasGap.value)
      return
    const show = () => {
      keep(all)
      draw()
      // Whoever has passed a gap on their way up wants the newest.
      if (hasGap.value && !view.isRead())
        catchUp()
    }
    if (view.showsNewest())
      show()
    else
      stopWaiting = view.whenNewestShows(show)
  }

  onScopeDispose(() => {
    cancelAnimationFrame(frame)
    stopWaiting()
  })

  return {
    hasGap,
    drawn,
    get all() { return all },
    get shown() { return shown() },
    /** newest first */
    get queue() { return all.slice(0, held.value) },
    /** counts as one more what is left out above these */
    queueLength: computed(() => held.value + Number(hasGap.value)),
    awaitNewest,
    /**
     * Takes all items anew, with those that wait. What stands above the first one that is shown waits, too, except where
     * there is, or was, a gap: there it follows on what is being read.
     */
    set(next: readonly Item[], isGapOpen = hasGap.value) {
      const mayWait = !reversed && !isGapOpen && !hasGap.value
      hasGap.value = isGapOpen
      keep(next, mayWait ? Math.max(0, next.findIndex(isAmong(shown()))) : 0)
      draw()
      awaitNewest()
    },
    /** Live items may come by the dozen: those of one frame cost one redraw. */
    setSoon(next: readonly Item[]) {
      keep(next)
      frame ||= requestAnimationFrame(draw)
    },
    /** Gives an answer, and what has come live while it was under way, oldest first: that may not be on it. */
    hearDuring<T>(request: Promise<T>): Promise<[answer: T, live: readonly Item[]]> {
      const live: Item[] = []
      hearers.add(live)
      return request.then((answer): [T, Item[]] => [answer, live]).finally(() => hearers.delete(live))
    },
    hear: (item: Item) => hearers.forEach(live => live.push(item)),
    hold(item: Item) {
      keep([item, ...all], held.value + 1)
      if (held.value === 1)
        awaitNewest()
    },
  }
}
