import { v4 as uuid } from 'uuid'
import { askSelect } from '@/core/popups/dialogs'
import { i18n } from '@/locales/i18n'
import { columnTypes } from './columnTypes'
import { addDeckColumn } from './deck'
import { changeDeck } from './profile'

/** Asks what a new column shows, and adds it at the right end. Tells whether there is one. */
export async function addColumn(): Promise<boolean> {
  const titles = i18n.ts._deck._columns
  const { result: type } = await askSelect({
    title: i18n.ts._deck.addColumn,
    items: columnTypes.map(value => ({ value, text: titles[value] })),
  })
  if (!type)
    return false
  const column = { type, id: uuid(), name: titles[type], width: 330 }
  changeDeck(deck => addDeckColumn(deck, column))
  return true
}
