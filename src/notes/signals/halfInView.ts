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

    // Rows so far off that the browser leaves them out can't be seen: watched, it would cost time with every frame.
    document.addEventListener('contentvisibilityautostatechange', (event) => {
      const { target, skipped } = event as ContentVisibilityAutoStateChangeEvent
      for (const row of (target as Element).children) {
        if (!this.cards.has(row))
          continue
        if (skipped) {
          this.observer.unobserve(row)
          this.update(row, false)
        }
        else {
          this.observer.observe(row)
        }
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
