/*
 * Measures how long a live note takes in a deck of twelve columns against a deck of one. Each
 * column shows a list with a single person in it, so a note from one of them concerns one column.
 * The two decks run one after the other, each in a browser profile of its own, and have the first
 * list in common.
 */
import type { Bench, Measure } from './bench'
import type { Deck } from '@/settings/deckStore'
import { timeOfNotes } from './bench'
import { timeOfLiveNote } from './list'

const columns = 12

/** What the other columns have to do with a note that concerns only one of them. */
export const wideDeck: Measure = async (bench) => {
  const { instance } = bench
  const lists = []
  for (let person = 1; person <= columns; person++) {
    const { id } = await instance.act('reader', 'users/lists/create', { name: `Person ${person}` })
    const { id: userId } = await instance.act('reader', 'users/show', { username: `person${person}` })
    await instance.act('reader', 'users/lists/push', { listId: id, userId })
    lists.push(id)
  }
  const alone = await timeInDeck(bench, lists.slice(0, 1))
  const amongOthers = await timeInDeck(bench, lists)
  return [{ what: `A live note in one of ${columns} columns ÷ in one alone`, client: amongOthers, yardstick: alone, unit: 'ms', most: 2 }]
}

async function timeInDeck(bench: Bench, lists: string[]): Promise<number> {
  const value: Deck = {
    columns: lists.map(listId => ({ id: listId, type: 'list', name: null, width: 330, listId })),
    layout: lists.map(id => [id]),
  }
  // The layout is stored before the page opens, so that it starts with these columns; the second
  // deck overwrites the first under the same key.
  await bench.instance.act('reader', 'i/registry/set', { scope: ['client', 'deck', 'profiles'], key: 'default', value })
  const opened = await bench.open('/', { stored: { ui: 'deck' } })
  await timeOfNotes(opened, 10)
  await opened.page.waitForTimeout(2000)
  const time = await timeOfLiveNote(bench, opened)
  await opened.close()
  return time
}
