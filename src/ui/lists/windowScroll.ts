/**
 * Where the window was scrolled to when it last told. A page that is put aside can't ask the window any more:
 * by then that may already stand where the next page begins.
 */
let position = 0

window.addEventListener('scroll', () => position = window.scrollY, { passive: true })

export function lastWindowScroll(): number {
  return position
}
