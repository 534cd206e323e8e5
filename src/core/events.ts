import { EventEmitter } from 'eventemitter3'
import { onScopeDispose } from 'vue'

/** News for the whole app. */
interface News {
  /** A theme has been applied: whoever keeps colours reads them again. */
  themeChanged: () => void
  /** A page has come back from the page cache. */
  pageReturned: () => void
  /** Somebody is on the way to the top of what scrolls: an element, or the window. */
  ledToTop: (scroller: HTMLElement | null) => void
  /** A list shows what stood there before a reload, as it was then. */
  listKept: () => void
  /** Nobody has told whether something that people did has got there: what they see is asked for again. */
  answerLost: () => void
  /** The account signs out or another one signs in: what works for it ends at once. */
  accountLeft: () => void
  /** The account has muted somebody, by their id. */
  personMuted: (id: string) => void
  /** An account has been stored on this device, or taken away. */
  storedAccountsChanged: () => void
}
export const globalEvents = new EventEmitter<News>()

/** Listens for as long as the component lives. */
export function onNews<N extends keyof News>(name: N, react: EventEmitter.EventListener<News, N>): void {
  globalEvents.on(name, react)
  onScopeDispose(() => globalEvents.off(name, react))
}

/** What the deck's columns tell each other. */
export const deckEvents = new EventEmitter<{
  'column.dragStart': () => void
  'column.dragEnd': () => void
}>()
