/**
 * What scrolls the page of the app's own router: the window, unless the layout puts the page into an element
 * that scrolls by itself.
 */
let element: HTMLElement | null = null
let lastTop = 0

export const pageScrollTop = (): number => element?.scrollTop ?? window.scrollY

const noteTop = () => void (lastTop = pageScrollTop())
window.addEventListener('scroll', noteTop, { passive: true })

export function setPageScroller(next: HTMLElement | null): void {
  element?.removeEventListener('scroll', noteTop)
  element = next
  element?.addEventListener('scroll', noteTop, { passive: true })
  noteTop()
}

export const pageScroller = (): Element => element ?? document.scrollingElement!

export const scrollPage = (options: ScrollToOptions): void => (element ?? window).scroll(options)

/**
 * Where the page was scrolled to when that was last told. A page that is put aside can't ask any more:
 * by then the next one may already stand there.
 */
export const lastPageScrollTop = (): number => lastTop
