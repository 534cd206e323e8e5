/*
 * Turns stored data of unknown shape into a deck. Columns are mended one by one and gathered by
 * id, then the layout is rebuilt from the ids that were found.
 */
import type { Deck, DeckColumn } from '@/settings/deckStore'
import { notificationTypes } from '@/core/api/vocabularies'
import { isRecord } from '@/core/isRecord'
import { columnTimelines } from './columnTypes'

const listOf = (value: unknown): unknown[] => Array.isArray(value) ? value : []
const textOf = (value: unknown) => typeof value === 'string' ? value : undefined

function mendColumn(column: unknown): DeckColumn[] {
  if (!isRecord(column) || typeof column.id !== 'string' || typeof column.type !== 'string')
    return []
  // Choices of a wrong kind fall back to nothing: a width of `'330'` becomes 330, while `'wide'`
  // and 0 become `null`.
  const mended = {
    // Another version may know more.
    ...column,
    name: textOf(column.name) ?? null,
    width: Number(column.width) || null,
    tl: columnTimelines.find(timeline => timeline === column.tl),
    antennaId: textOf(column.antennaId),
    listId: textOf(column.listId),
    includingTypes: Array.isArray(column.includingTypes) ? notificationTypes.filter(type => listOf(column.includingTypes).includes(type)) : null,
    widgets: listOf(column.widgets).filter(widget => isRecord(widget) && typeof widget.id === 'string' && isRecord(widget.data)),
  }
  return [mended as unknown as DeckColumn]
}

/** Makes a deck of whatever was stored: every column stands in one place, and every place holds columns. */
export function mendDeck(stored: unknown): Deck {
  const { columns, layout } = isRecord(stored) ? stored : {}
  // Of two columns with the same id the later one wins, at the place of the first.
  const found = new Map(listOf(columns).flatMap(mendColumn).map(column => [column.id, column]))
  // `delete` is true only the first time for a known id, so it sorts out unknown and repeated ones
  // at once. What remains gets stacks of its own.
  const homeless = new Set<unknown>(found.keys())
  const stacks = listOf(layout)
    .map(stack => listOf(stack).filter(id => homeless.delete(id)) as string[])
    .filter(stack => stack.length > 0)
  return {
    columns: [...found.values()],
    layout: [...stacks, ...[...homeless].map(id => [id as string])],
  }
}
