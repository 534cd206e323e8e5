import { globalEvents } from '../events'

/** The element itself or its nearest ancestor that scrolls; null when the window does. */
export function getScrollContainer(element: HTMLElement | null): HTMLElement | null {
  if (!element || element === document.documentElement)
    return null
  const { overflowY } = getComputedStyle(element)
  return overflowY === 'scroll' || overflowY === 'auto' ? element : getScrollContainer(element.parentElement)
}

export function getScrollPosition(element: HTMLElement | null): number {
  return getScrollContainer(element)?.scrollTop ?? window.scrollY
}

export function isTopVisible(element: HTMLElement): boolean {
  return getScrollPosition(element) <= element.offsetTop
}

/** Calls back once, at the first scrolling that brings the element's top into view; gives a function that stops waiting. */
export function onScrollTop(element: HTMLElement, callback: () => void): () => void {
  const container = getScrollContainer(element) ?? window
  const stop = () => container.removeEventListener('scroll', onScroll)
  function onScroll(): void {
    if (!element.isConnected || !isTopVisible(element))
      return
    stop()
    callback()
  }
  container.addEventListener('scroll', onScroll, { passive: true })
  return stop
}

export function scrollInContainer(element: HTMLElement, options: ScrollToOptions): void {
  (getScrollContainer(element) ?? window).scroll(options)
}

/** What leads to the top leads to the newest: lists hear of it that have left some out above. */
export function scrollToTop(element: HTMLElement, options: ScrollToOptions = {}): void {
  globalEvents.emit('ledToTop', getScrollContainer(element))
  scrollInContainer(element, { top: 0, ...options })
}
