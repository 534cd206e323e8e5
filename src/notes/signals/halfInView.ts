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

    // What lies so far off that the browser leaves it out can't be seen: watched, it would cost time with every frame.
    document.addEventListener('contentvisibilityautostatechange', (event) => {
      const { target, skipped } = event as ContentVisibilityAutoStateChangeEvent
      const callback = this.callbacks.get(target as Element)
      if (callback && skipped) {
        this.observer.unobserve(target as Element)
        callback(false)
      }
      else if (callback) {
        this.observer.observe(target as Element)
      }
    })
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
