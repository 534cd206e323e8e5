/**
 * Keeps a column in sight while the page scrolls, also one that is taller than the window: scrolling down it sticks
 * with its end, scrolling up with its beginning.
 */
export class StickySidebar {
  private readonly el: HTMLElement
  private readonly spacer = document.createElement('div')
  /** Takes back what the spacer adds to the container's height, so that the page alone decides how long it is. */
  private readonly counterweight = document.createElement('div')
  private space = 0
  private readonly offsetTop: number
  private lastScrollTop = 0
  private isTop = false
  private isBottom = false

  /** The container's first child is what moves. The container gets an element of ours: nobody else may sort its children. */
  constructor(private readonly container: HTMLElement, private readonly marginTop = 0, private readonly globalHeaderHeight = 0) {
    this.el = container.children[0] as HTMLElement
    this.el.style.position = 'sticky'
    container.prepend(this.spacer)
    container.append(this.counterweight)
    // The page may have been scrolled before there was a column.
    this.offsetTop = container.getBoundingClientRect().top + window.scrollY
  }

  /** To be called on every scroll event, with the window's scroll offset. */
  reposition(scrollTop: number): void {
    const { el, marginTop, globalHeaderHeight, lastScrollTop } = this
    const hidden = globalHeaderHeight + el.clientHeight + marginTop - window.innerHeight

    if (scrollTop > lastScrollTop) {
      const overflow = Math.max(0, hidden)
      el.style.bottom = ''
      el.style.top = `${marginTop + globalHeaderHeight - overflow}px`
      this.isBottom = scrollTop + window.innerHeight >= el.offsetTop + el.clientHeight
      if (this.isTop) {
        this.isTop = false
        this.space = globalHeaderHeight + lastScrollTop + marginTop - this.offsetTop
      }
    }
    else {
      el.style.top = ''
      el.style.bottom = `${-hidden}px`
      this.isTop = scrollTop + marginTop + globalHeaderHeight <= el.offsetTop
      if (this.isBottom) {
        this.isBottom = false
        this.space = globalHeaderHeight + lastScrollTop + marginTop - this.offsetTop - hidden
      }
    }
    this.lastScrollTop = Math.max(0, scrollTop)
    this.fitSpace()
  }

  /** A page that gets shorter mustn't be kept long by the column. */
  private fitSpace(): void {
    const room = this.container.clientHeight - this.marginTop - this.el.clientHeight
    const space = Math.max(0, Math.min(this.space, room))
    this.space = space
    this.spacer.style.marginTop = `${space}px`
    this.counterweight.style.marginTop = `${-space}px`
  }
}
