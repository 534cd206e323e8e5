/** What is told of a card that somebody looks at. */
export interface WatchedCard {
  noteId: string
  position: number
}

interface Views {
  begin: (card: WatchedCard) => void
  /** `isGone`: the card has left the page, not only the view. */
  end: (card: WatchedCard, milliseconds: number, isGone: boolean) => void
}

/** Tells when half of a card is in view and how long it was when it no longer is. One observer serves all cards. */
export class HalfInView {
  private readonly cards = new Map<Element, WatchedCard>()
  private readonly seenSince = new Map<Element, number>()
  private readonly observer: IntersectionObserver

  constructor(private readonly views: Views, rootMargin?: string) {
    this.observer = new IntersectionObserver((entries) => {
      for (const { target, intersectionRatio } of entries)
        this.update(target, intersectionRatio >= 0.5)
    }, { threshold: 0.5, rootMargin })

    // What lies so far off that the browser leaves it out can't be seen: watched, it would cost time with every frame.
    document.addEventListener('contentvisibilityautostatechange', (event) => {
      const { target, skipped } = event as ContentVisibilityAutoStateChangeEvent
      if (!this.cards.has(target as Element))
        return
      if (skipped) {
        this.observer.unobserve(target as Element)
        this.update(target as Element, false)
      }
      else {
        this.observer.observe(target as Element)
      }
    })
  }

  watch(element: Element, card: WatchedCard): void {
    this.cards.set(element, card)
    this.observer.observe(element)
  }

  forget(element: Element): void {
    this.observer.unobserve(element)
    this.update(element, false, true)
    this.cards.delete(element)
  }

  private update(element: Element, isSeen: boolean, isGone = false): void {
    const card = this.cards.get(element)
    const since = this.seenSince.get(element)
    if (!card || isSeen === (since !== undefined))
      return
    if (since === undefined) {
      this.seenSince.set(element, Date.now())
      this.views.begin(card)
    }
    else {
      this.seenSince.delete(element)
      this.views.end(card, Date.now() - since, isGone)
    }
  }
}
