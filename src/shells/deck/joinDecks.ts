import type { Deck } from '@/settings/deckStore'
import { canonicalJson } from '@/core/canonicalJson'
import { mendDeck } from './mendDeck'

export const isSame = (a: unknown, b: unknown) => canonicalJson(a) === canonicalJson(b)

/** How a deck places the columns that another one has, too. */
function sharedLayout({ columns, layout }: Deck, other: Deck): string[][] {
  return mendDeck({ columns: columns.filter(({ id }) => other.columns.some(column => column.id === id)), layout }).layout
}

/**
 * Two devices began with the same deck, and each has changed its own. A column is as it was changed, here if both did
 * that, and so is the order. Gives `here` itself when nothing comes from there.
 */
export function joinDecks(common: Deck, here: Deck, there: Deck): Deck {
  const [before, mine, theirs] = [common, here, there].map(({ columns }) => new Map(columns.map(column => [column.id, column])))
  const columns = [...new Set([...theirs!.keys(), ...mine!.keys()])]
    .map(id => (isSame(before!.get(id), mine!.get(id)) ? theirs : mine)!.get(id))

  const isOrderOurs = isSame(common.layout, there.layout) || !isSame(sharedLayout(common, here), sharedLayout(here, common))
  const joined = mendDeck({ columns, layout: (isOrderOurs ? here : there).layout })
  return isSame(joined, here) ? here : joined
}
