import { nextTick } from 'vue'

/**
 * Keeps the keyboard's place when the page around it changes. A page from the cache gets back what had the focus
 * on it; on a new page one begins at its top instead of at the window's.
 */
export function makePageFocus(): (leftPage: string, shownPage: string) => Promise<void> {
  const places = new Map<string, WeakRef<HTMLElement>>()
  return async (leftPage, shownPage) => {
    const focused = document.activeElement as HTMLElement | null
    const frame = focused?.closest<HTMLElement>('main, [role="document"]')
    // A page within the page that changes may stay the same.
    if (!focused || !frame || leftPage === shownPage)
      return
    places.set(leftPage, new WeakRef(focused))
    await nextTick()
    // What stands beside the page stays, unless it gives way to the page.
    if (focused.isConnected && focused.checkVisibility?.() !== false && focused !== frame)
      return
    const place = places.get(shownPage)?.deref()
    ;(place?.isConnected ? place : frame).focus({ preventScroll: true })
  }
}
