/*
 * Builds the menu of one deck column and carries out what is chosen there. An entry hands
 * `changeDeck` a function instead of a finished deck, so the operation works on the deck passed in
 * at that time, not on one from when the menu was built.
 */
import type { MenuItem } from '@/core/popups/menuItem'
import type { Deck, DeckColumn } from '@/settings/deckStore'
import { i18n } from '@/locales/i18n'
import { askForm } from '@/ui/form/askForm'
import { columnTitle } from './columnTypes'
import * as operations from './deck'
import { changeDeck } from './profile'

/**
 * The `id` is kept apart because the form can stay open for long: the column is looked up again by
 * it afterwards, and if it has gone by then, `updateDeckColumn` changes nothing.
 */
async function configure({ id, ...column }: DeckColumn): Promise<void> {
  const { canceled, result } = await askForm(columnTitle(column), {
    name: { type: 'string', label: i18n.ts.name, default: column.name },
    width: { type: 'number', label: i18n.ts.width, default: column.width },
    flexible: { type: 'boolean', label: i18n.ts.flexible, default: column.flexible },
  })
  if (!canceled)
    changeDeck(deck => operations.updateDeckColumn(deck, id, { ...result, flexible: !!result.flexible }))
}

/** What can be done with every column, behind what its own type offers. */
export function columnMenu(column: DeckColumn, isStacked: boolean, own: MenuItem[] = []): MenuItem[] {
  const entry = (text: string, icon: string, operation: (deck: Deck, id: string) => Deck) =>
    ({ text, icon: `${icon} ph-lg`, action: () => changeDeck(deck => operation(deck, column.id)) })
  const { _deck, move, remove } = i18n.ts
  // Up, down and popping out are offered in a stack only, since they would leave the order as it
  // is for a column that stands alone. Left and right move the whole stack.
  return [
    ...own,
    ...own.length ? [null] : [],
    { text: _deck.configureColumn, icon: 'ph-gear-six-bold ph-lg', action: () => configure(column) },
    {
      type: 'parent',
      text: `${move}...`,
      icon: 'ph-arrows-out-cardinal-bold ph-lg',
      children: [
        entry(_deck.swapLeft, 'ph-caret-left-bold', operations.moveStackLeft),
        entry(_deck.swapRight, 'ph-caret-right-bold', operations.moveStackRight),
        ...isStacked
          ? [
              entry(_deck.swapUp, 'ph-caret-up-bold', operations.moveColumnUp),
              entry(_deck.swapDown, 'ph-caret-down-bold', operations.moveColumnDown),
            ]
          : [],
      ],
    },
    entry(_deck.stackLeft, 'ph-copy-bold', operations.stackColumnLeft),
    isStacked ? entry(_deck.popRight, 'ph-browser-bold', operations.unstackColumnRight) : undefined,
    null,
    { ...entry(remove, 'ph-trash-bold', operations.removeDeckColumn), danger: true },
  ]
}
