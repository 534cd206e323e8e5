type Callback = (isSeen: boolean) => void

/** Tells when half of an element is in view and when it no longer is. One observer serves all elements. */
class HalfInView {
  private readonly callbacks = new Map<Element, Callback>()
  private readonly observer: IntersectionObserver

  constructor(rootMargin?: string) {
    this.observer = new IntersectionObserver((entries) => {
      for (const { target, intersectionRatio } of entries)
        this.callbacks.get(target)?.(intersectionRatio >= 0.5)
    }, { threshold: 0.5, rootMargin })
  }

  watch(element: Element, callback: Callback): () => void {
    this.callbacks.set(element, callback)
    this.observer.observe(element)
    return () => {
      this.callbacks.delete(element)
      this.observer.unobserve(element)
    }
  }
}

export const halfInView = new HalfInView()
/** The lowest tenth of the window doesn't count: nobody reads there yet. */
export const halfInReadingView = new HalfInView('0px 0px -10% 0px')
