import type { Ref } from 'vue'
import { getCurrentInstance, nextTick, watch } from 'vue'
import { pageRow, pageScroller } from './pageScroll'
import { getScrollContainer } from './scroll'

interface SeenRow {
  element: Pick<WeakRef<Element>, 'deref'>
  /** its height on the screen */
  top: number
}

/** Where somebody reads: the offset, and rows in sight, as those above may be measured anew. The first that is still there counts. */
export interface Place {
  top: number
  /** how far the columns around the page were moved */
  left?: number
  /** those of the page that were chosen */
  tabs?: string
  rows: readonly SeenRow[]
}

/** of a list or a thread, by which it can be found again */
const row = '[data-row]'

export const shownTabs = (): string => Array.from(document.querySelectorAll('main [role="tab"]'), tab => tab.ariaSelected).join()

export function currentPlace(scroller = pageScroller()): Place {
  const seen = scroller.scrollTop ? rowsInSight(scroller) : []
  return { top: scroller.scrollTop, rows: seen.map(element => ({ element: new WeakRef(element), top: element.getBoundingClientRect().top })) }
}

/** Where on the screen a share of what this scrolls is in sight: it may be a column below another one. */
export function heightInSight(scroller: Element, share: number): number {
  return Math.max(0, scroller.getBoundingClientRect().top) + scroller.clientHeight * share
}

/** Those of a list, also under a window. Asks for points instead of rows: to measure a row far off, the browser would have to draw it. */
export function rowsInSight(scroller: Element, list = scroller): Element[] {
  const { left, width } = scroller.getBoundingClientRect()
  const rows = new Set<Element>()
  for (const share of [0.3, 0.45, 0.6, 0.75]) {
    const found = document.elementsFromPoint(left + width / 2, heightInSight(scroller, share)).map(element => element.closest(row)).find(found => list.contains(found))
    if (found)
      rows.add(found)
  }
  return [...rows]
}

/** A slow server may need so long for what somebody has read. */
const patience = 10_000
/** By then all that comes in above has come. */
const rest = 1000

let stopRestoring = () => {}

/** Goes to a place as soon as it's there, and stays until all around it is drawn or the reader goes on. */
export async function restorePlace({ top, left, tabs, rows }: Place, scroller?: Element): Promise<void> {
  stopRestoring()
  const reader = new AbortController()
  stopRestoring = () => reader.abort()
  for (const event of ['wheel', 'touchstart', 'pointerdown', 'keydown'])
    window.addEventListener(event, stopRestoring, { signal: reader.signal, passive: true, capture: true })

  const go = () => {
    // After a reload the layout is still to come.
    const page = scroller ?? pageScroller()
    // A page that is made anew may open at another tab.
    const isOpen = tabs === undefined || tabs === shownTabs()
    // What was deleted meanwhile may be hidden only.
    const seen = rows.find(({ element }) => element.deref()?.getClientRects().length)
    const goal = seen ? page.scrollTop + seen.element.deref()!.getBoundingClientRect().top - seen.top : isOpen ? top : 0
    const isThere = isOpen && Math.abs(goal - page.scrollTop) < 1 && (left === undefined || Math.abs(left - (pageRow()?.scrollLeft ?? 0)) < 1)
    if (!isThere) {
      page.scrollTo({ top: goal, behavior: 'instant' })
      pageRow()?.scrollTo({ left, behavior: 'instant' })
    }
    return isThere
  }
  go()
  // The page that is on its way in from the cache is there with the next drawing.
  await nextTick()
  go()
  // The top needs no waiting, and what the page does there isn't to be undone.
  if (!top && !left)
    return reader.abort()
  const began = performance.now()
  let moved = began
  for (let frames = 0; !reader.signal.aborted && frames < 5 && performance.now() - began < patience; frames++) {
    if (!go())
      moved = performance.now()
    if (performance.now() - moved < rest)
      frames = 0
    await new Promise(requestAnimationFrame)
  }
  reader.abort()
}

/** Each tab of a page keeps a place of its own: it opens at its top, and later where it was left. */
export function useTabPlaces(tab: Readonly<Ref<unknown>>): void {
  const page = getCurrentInstance()!
  const places = new Map<unknown, Place>()
  watch(tab, (next, before) => {
    const scroller = getScrollContainer(page.vnode.el instanceof HTMLElement ? page.vnode.el : null) ?? undefined
    places.set(before, currentPlace(scroller))
    void restorePlace(places.get(next) ?? { top: 0, rows: [] }, scroller)
  })
}
