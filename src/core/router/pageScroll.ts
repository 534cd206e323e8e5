/**
 * What scrolls the page of the app's own router: the window, unless the layout puts the page into an element
 * that scrolls by itself.
 */
let element: HTMLElement | undefined
/** Such elements, the latest last: a layout may show the page more than once. */
const elements = new Set<HTMLElement>()
let lastTop = 0

export const pageScroller = (): HTMLElement => element ?? document.scrollingElement as HTMLElement

const noteTop = () => void (lastTop = pageScroller().scrollTop)
window.addEventListener('scroll', noteTop, { passive: true })

function followLatest(): void {
  element?.removeEventListener('scroll', noteTop)
  element = [...elements].at(-1)
  element?.addEventListener('scroll', noteTop, { passive: true })
  noteTop()
}

/** Gives the function that takes it back. */
export function addPageScroller(added: HTMLElement): () => void {
  elements.add(added)
  followLatest()
  return () => {
    elements.delete(added)
    followLatest()
  }
}

/** Where the layout shows the page among other columns, what moves them sideways. */
let row: HTMLElement | undefined
export const pageRow = (): HTMLElement | undefined => row
export const setPageRow = (element: HTMLElement): void => void (row = element)

/**
 * Where the page was scrolled to when that was last told. A page that is put aside can't ask any more:
 * by then the next one may already stand there.
 */
export const lastPageScrollTop = (): number => lastTop
