import type { Ref } from 'vue'
import { getCurrentInstance, nextTick, watch } from 'vue'
import { pageScroller } from './pageScroll'
import { getScrollContainer } from './scroll'

/** Where somebody reads: the offset, and a row in sight with its height on the screen, as the rows above it may be measured anew. */
export interface Place {
  top: number
  row?: Pick<WeakRef<Element>, 'deref'>
  rowTop: number
}

const row = '[role="presentation"] > .row'

export function currentPlace(scroller = pageScroller()): Place {
  const seen = scroller.scrollTop ? rowInSight(scroller) : undefined
  return { top: scroller.scrollTop, row: seen && new WeakRef(seen), rowTop: seen?.getBoundingClientRect().top ?? 0 }
}

/** Asks for points instead of rows: to measure a row far off, the browser would have to draw it. */
export function rowInSight(scroller: Element): Element | undefined {
  const { left, width } = scroller.getBoundingClientRect()
  for (const share of [0.3, 0.45, 0.6, 0.75]) {
    for (const element of document.elementsFromPoint(left + width / 2, window.innerHeight * share)) {
      const found = element.closest(row)
      if (found)
        return found
    }
  }
}

let stopRestoring = () => {}

/** Goes to a place as soon as it's there, and stays until the rows around it are drawn or the reader goes on. */
export async function restorePlace({ top, row, rowTop }: Place, scroller = pageScroller()): Promise<void> {
  stopRestoring()
  const reader = new AbortController()
  stopRestoring = () => reader.abort()
  for (const event of ['wheel', 'touchstart', 'pointerdown', 'keydown'])
    window.addEventListener(event, stopRestoring, { signal: reader.signal, passive: true, capture: true })

  const go = () => {
    const seen = row?.deref()
    const goal = seen?.isConnected ? scroller.scrollTop + seen.getBoundingClientRect().top - rowTop : top
    const isThere = Math.abs(goal - scroller.scrollTop) < 1
    if (!isThere)
      scroller.scrollTo({ top: goal, behavior: 'instant' })
    return isThere
  }
  go()
  // The page that is on its way in from the cache is there with the next drawing.
  await nextTick()
  go()
  // The top needs no waiting, and what the page does there isn't to be undone.
  if (!top)
    return reader.abort()
  const began = performance.now()
  for (let frames = 0; !reader.signal.aborted && frames < 5 && performance.now() - began < 3000; frames++) {
    if (!go() || performance.now() - began < 300)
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
    void restorePlace(places.get(next) ?? { top: 0, rowTop: 0 }, scroller)
  })
}
