/**
 * Where the window was scrolled to when it last told. A page that is put aside can't ask the window any more:
 * by then that may already stand where the next page begins.
 */
let position = 0

// At once, the browser would have to lay the page out in the midst of the start.
requestAnimationFrame(() => position = window.scrollY)
window.addEventListener('scroll', () => position = window.scrollY, { passive: true })

export function lastWindowScroll(): number {
  return position
}
