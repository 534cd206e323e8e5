import type { NotificationType } from '@/core/api/vocabularies'
import type { WidgetInstance } from '@/core/stores/preferences'
import type { PreferenceDefinition } from '@/core/stores/PreferenceStore'
import { PreferenceStore } from '@/core/stores/PreferenceStore'

export type ColumnType = 'main' | 'widgets' | 'notifications' | 'tl' | 'antenna' | 'list' | 'mentions' | 'direct'

/** One column of the deck, with the choices that its type knows. */
export interface DeckColumn {
  id: string
  type: ColumnType
  name: string | null
  /** in pixels, unless the column is flexible */
  width: number | null
  /** takes a share of the free width */
  flexible?: boolean
  /** false: among others in its stack, only its header is shown */
  active?: boolean
  tl?: 'home' | 'local' | 'recommended' | 'social' | 'global'
  antennaId?: string
  listId?: string
  includingTypes?: NotificationType[] | null
  widgets?: WidgetInstance[]
}

export interface Deck {
  columns: DeckColumn[]
  /** stacks of column ids, from left to right and from top to bottom */
  layout: string[][]
}

/** What this device knows of a deck, as far as the account's registry is concerned. */
export interface DeckCopy {
  profile: string
  /** Something here is unsaved: what this device and the server had before. */
  common?: Deck
}

const deviceAccount = <T>(byDefault: T): PreferenceDefinition<T> => ({ where: 'deviceAccount', default: byDefault })

export const deckStore = new PreferenceStore('deck', {
  profile: deviceAccount<string>('default'),
  columns: deviceAccount<DeckColumn[]>([]),
  layout: deviceAccount<string[][]>([]),
  /** whose columns these are; null where earlier versions stored them */
  copy: deviceAccount<DeckCopy | null>(null),
  columnAlign: deviceAccount<'left' | 'center'>('left'),
  /** false: not on the start page */
  alwaysShowMainColumn: deviceAccount<boolean>(true),
  /** links open in windows */
  navWindow: deviceAccount<boolean>(true),
})
