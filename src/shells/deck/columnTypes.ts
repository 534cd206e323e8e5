import type { ColumnType, DeckColumn } from '@/settings/deckStore'
import { i18n } from '@/locales/i18n'

/** In the order in which they are offered. */
export const columnTypes: readonly ColumnType[] = ['main', 'widgets', 'notifications', 'tl', 'antenna', 'list', 'mentions', 'direct']

/** Those that a column of the type `tl` can show, in their order. */
export const columnTimelines = ['home', 'local', 'recommended', 'social', 'global'] as const

export const columnTitle = ({ name, type }: Pick<DeckColumn, 'name' | 'type'>): string => name || i18n.ts._deck._columns[type]
