/**
 * Keeps a column in sight while the page scrolls, also one that is taller than the window: scrolling down it sticks
 * with its end, scrolling up with its beginning.
 */
export class StickySidebar {
  private readonly el: HTMLElement
  private readonly spacer = document.createElement('div')
  private readonly offsetTop: number
  private lastScrollTop = 0
  private isTop = false
  private isBottom = false

  /** The container's first child is what moves. The container gets an element of ours: nobody else may sort its children. */
  constructor(container: HTMLElement, private readonly marginTop = 0, private readonly globalHeaderHeight = 0) {
    this.el = container.children[0] as HTMLElement
    this.el.style.position = 'sticky'
    container.prepend(this.spacer)
    // The page may have been scrolled before there was a column.
    this.offsetTop = container.getBoundingClientRect().top + window.scrollY
  }

  /** To be called on every scroll event, with the window's scroll offset. */
  reposition(scrollTop: number): void {
    const { el, spacer, marginTop, globalHeaderHeight, lastScrollTop } = this
    const hidden = globalHeaderHeight + el.clientHeight + marginTop - window.innerHeight

    if (scrollTop > lastScrollTop) {
      const overflow = Math.max(0, hidden)
      el.style.bottom = ''
      el.style.top = `${marginTop + globalHeaderHeight - overflow}px`
      this.isBottom = scrollTop + window.innerHeight >= el.offsetTop + el.clientHeight
      if (this.isTop) {
        this.isTop = false
        spacer.style.marginTop = `${Math.max(0, globalHeaderHeight + lastScrollTop + marginTop - this.offsetTop)}px`
      }
    }
    else {
      el.style.top = ''
      el.style.bottom = `${-hidden}px`
      this.isTop = scrollTop + marginTop + globalHeaderHeight <= el.offsetTop
      if (this.isBottom) {
        this.isBottom = false
        spacer.style.marginTop = `${globalHeaderHeight + lastScrollTop + marginTop - this.offsetTop - hidden}px`
      }
      // A page that gets shorter while people are at its top mustn't be kept long by the column.
      if (scrollTop <= 0)
        spacer.style.marginTop = ''
    }
    this.lastScrollTop = Math.max(0, scrollTop)
  }
}
