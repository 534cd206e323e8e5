import { EventEmitter } from 'eventemitter3'

/** News for the whole app. */
export const globalEvents = new EventEmitter<{
  /** A theme has been applied: whoever keeps colours reads them again. */
  themeChanged: () => void
  /** A page has come back from the page cache. */
  pageReturned: () => void
  /** The account signs out or another one signs in: what works for it ends at once. */
  accountLeft: () => void
  /** The account has muted somebody, by their id. */
  personMuted: (id: string) => void
  /** An account has been stored on this device, or taken away. */
  storedAccountsChanged: () => void
}>()

/** What the deck's columns tell each other. */
export const deckEvents = new EventEmitter<{
  'column.dragStart': () => void
  'column.dragEnd': () => void
}>()
