/*
 * Tests the functions that change, join, mend and place the columns of a deck. Decks are written
 * as short texts, in which a letter is a column and a space parts two stacks; `deckOf` reads such
 * a text and `textOf` writes it, so that most cases are a text before and a text after. The fields
 * of columns, such as `active` or `width`, don't show in the text and are compared separately.
 */
import type { DeckChange } from './deck'
import type { Deck, DeckColumn } from '@/settings/deckStore'
import { describe, expect, it } from 'vitest'
import * as operations from './deck'
import { joinDecks } from './joinDecks'
import { mendDeck } from './mendDeck'
import { placeColumns } from './placeColumns'

/** `a bcd e`: three stacks, the second one with three columns. */
function deckOf(text: string, fields: Partial<Record<string, Partial<DeckColumn>>> = {}): Deck {
  const layout = text.split(' ').map(stack => [...stack])
  // Columns are 330 wide and have no `active` unless `fields` says otherwise, so an untouched one
  // shows up as `undefined` below.
  return { layout, columns: layout.flat().map(id => ({ id, type: 'tl', name: id, width: 330, ...fields[id] })) }
}

const textOf = ({ layout }: Deck) => layout.map(stack => stack.join('')).join(' ')

describe('columns change places', () => {
  const { removeDeckColumn, swapDeckColumns, moveStackLeft, moveStackRight, moveColumnUp, moveColumnDown, stackColumnLeft, unstackColumnRight } = operations

  it.each<[string, DeckChange, string]>([
    ['the only one of a stack takes the stack along', deck => removeDeckColumn(deck, 'a'), 'bcd e'],
    ['one of a stack leaves the rest', deck => removeDeckColumn(deck, 'c'), 'a bd e'],
    ['two exchange places across stacks', deck => swapDeckColumns(deck, 'e', 'c'), 'a bed c'],
    ['the whole stack goes left', deck => moveStackLeft(deck, 'c'), 'bcd a e'],
    ['the whole stack goes right', deck => moveStackRight(deck, 'd'), 'a e bcd'],
    ['nothing is left of the first stack', deck => moveStackLeft(deck, 'a'), 'a bcd e'],
    ['nothing is right of the last stack', deck => moveStackRight(deck, 'e'), 'a bcd e'],
    ['one goes up', deck => moveColumnUp(deck, 'd'), 'a bdc e'],
    ['one goes down', deck => moveColumnDown(deck, 'b'), 'a cbd e'],
    ['nothing is above the top', deck => moveColumnUp(deck, 'b'), 'a bcd e'],
    ['nothing is below the bottom', deck => moveColumnDown(deck, 'd'), 'a bcd e'],
    ['one goes to the bottom of the stack on the left', deck => stackColumnLeft(deck, 'e'), 'a bcde'],
    ['one leaves its stack for the one on the left', deck => stackColumnLeft(deck, 'c'), 'ac bd e'],
    ['one leaves its stack to the right', deck => unstackColumnRight(deck, 'c'), 'a bd c e'],
  ])('%s', (_, change, expected) => {
    const deck = deckOf('a bcd e')
    const next = change(deck)
    expect(textOf(next)).toBe(expected)
    // The layout and the list of columns must name the same ids, each once. Both are sorted,
    // because moving a column changes the layout and not the order of the list.
    expect(next.columns.map(({ id }) => id).sort()).toEqual(next.layout.flat().sort())
    // The deck that was passed in must stay as it was.
    expect(textOf(deck)).toBe('a bcd e')
  })

  it('expands all whom a column leaves', () => {
    // Taking `c` out of `bcd` opens `b`, `c` and `d`, while `a` in the other stack is left without
    // a value.
    const { columns } = unstackColumnRight(deckOf('a bcd', { b: { active: false }, d: { active: false } }), 'c')
    expect(columns.map(({ active }) => active)).toEqual([undefined, true, true, true])
  })

  it('opens a collapsed one that is left alone, and leaves it open among others', () => {
    // Removing `c` leaves `b` alone, which opens it. Stacking it under `a` afterwards must not
    // collapse it again.
    const left = removeDeckColumn(deckOf('a bc', { b: { active: false } }), 'c')
    expect(stackColumnLeft(left, 'b').columns.map(({ active }) => active)).toEqual([undefined, true])
  })

  it('does nothing for a column that is not there, or already is', () => {
    const deck = deckOf('a bc')
    const changes: DeckChange[] = [
      ...[removeDeckColumn, moveStackLeft, moveColumnDown, stackColumnLeft, unstackColumnRight].map(operation => (deck: Deck) => operation(deck, 'x')),
      deck => swapDeckColumns(deck, 'a', 'x'),
      deck => swapDeckColumns(deck, 'a', 'a'),
      deck => stackColumnLeft(deck, 'a'),
      deck => operations.updateDeckColumn(deck, 'x', { width: 1 }),
      deck => operations.addColumnWidget(deck, 'x', { name: 'memo', id: '1', data: {} }),
      deck => operations.addDeckColumn(deck, deck.columns[0]!),
    ]
    // Compares by identity: an equal copy would fail here, too.
    expect(changes.filter(change => change(deck) !== deck)).toEqual([])
  })
})

it('keeps the widgets of a column, the newest on top', () => {
  const widget = (id: string, data = {}) => ({ name: 'memo', id, data })
  let deck = deckOf('a')
  deck = operations.addColumnWidget(deck, 'a', widget('1'))
  deck = operations.addColumnWidget(deck, 'a', widget('2'))
  deck = operations.addColumnWidget(deck, 'a', widget('3'))
  // The widget is found by its `id` alone, so different data doesn't matter. From 3, 2, 1 this
  // leaves 3, 1.
  deck = operations.removeColumnWidget(deck, 'a', widget('2', { other: true }))
  deck = operations.updateColumnWidget(deck, 'a', '1', { text: 'hello' })
  expect(deck.columns[0]!.widgets).toEqual([widget('3'), widget('1', { text: 'hello' })])
})

// Both devices begin with `a b c`. In the second case only the other one has reordered the shared
// columns, so its `c a` is taken; `b` is gone, and `x`, which has no place there, gets a stack at
// the end. In the third this device has reordered them, so its order stays and `y` comes last,
// though it was stacked under `c` there.
it.each<[string, string, string, string]>([
  ['both add one', 'a b c x', 'a b c y', 'a b c y x'],
  ['one adds, the other moves and removes', 'ax b c', 'c a', 'c a x'],
  ['one moves, the other adds', 'b a c', 'a b cy', 'b a c y'],
  ['one removes what the other has moved', 'a c', 'b a c', 'a c'],
  ['only the other one does something', 'a b c', 'ab y', 'ab y'],
  ['only this one does something', 'ax c', 'a b c', 'ax c'],
])('joins what two devices have done: %s', (_, here, there, expected) => {
  expect(textOf(joinDecks(deckOf('a b c'), deckOf(here), deckOf(there)))).toBe(expected)
})

it('keeps a column as it was changed on either device', () => {
  const wide = { width: 500 }
  // `a` was widened here and `b` there. `c` was widened here and removed there: the change wins,
  // and the column stays.
  const { columns } = joinDecks(deckOf('a b c'), deckOf('a b c', { a: wide, c: wide }), deckOf('a b', { b: wide }))
  expect(columns.map(({ id, width }) => [id, width])).toEqual([['a', 500], ['b', 500], ['c', 500]])
})

describe('what was stored becomes a deck', () => {
  it('gives every column one place, and every place a column', () => {
    const { columns } = deckOf('abcd')
    // The second and third `a`, the unknown `gone` and the `null` are dropped, and so are the
    // stacks left empty. `c` and `d` have no place in this layout and get stacks of their own at
    // the end.
    const layout = [['a', 'gone', 'a'], [], ['b', 'a'], 'damaged', [null]]
    expect(textOf(mendDeck({ columns: [...columns, null, { id: 'untyped' }, columns[0]], layout }))).toBe('a b c d')
  })

  it.each([undefined, null, 'text', [], {}, { columns: {}, layout: 1 }])('also where it is %j', (stored) => {
    expect(mendDeck(stored)).toEqual({ columns: [], layout: [] })
  })

  it('drops choices that no column could be drawn with, and keeps what it doesn\'t know', () => {
    const widget = { name: 'memo', id: '1', data: {} }
    // `constructor` would be found by a lookup in a plain object, so it shows that only listed
    // timelines pass. The last widget falls out because its `id` is a number.
    const column = { id: 'a', type: 'notifications', name: 5, width: 'wide', tl: 'constructor', includingTypes: ['follow', 'unheard'], widgets: [widget, null, { id: 2 }], later: true }
    expect(mendDeck({ columns: [column] }).columns).toEqual([expect.objectContaining({ name: null, width: null, tl: undefined, includingTypes: ['follow'], widgets: [widget], later: true })])
  })
})

describe('the row', () => {
  const place = (text: string, fields = {}, hidden = '') => placeColumns(deckOf(text, fields), ({ id }) => id !== hidden)

  it('makes a slot as wide as its widest column, or lets it grow', () => {
    // `a` is 330 wide and `b` 400, so their slot takes 400px. A width of `null` gives 330px.
    expect(place('ab c d', { b: { width: 400 }, c: { width: null }, d: { flexible: true } }).tracks).toBe('400px 330px minmax(350px, 1fr)')
  })

  it('leaves out what isn\'t shown, and opens who is then alone', () => {
    // With `a` hidden, `b` is the only one in its slot, so it gets the full height although it is
    // stored as collapsed.
    const { places, tracks } = place('m ab', { b: { active: false } }, 'a')
    expect(tracks).toBe('330px 330px')
    expect(places[1]).toMatchObject({ column: { id: 'b' }, isStacked: false, style: { gridColumn: 2, height: 'calc((100% - 0px) / 1)' } })
  })

  it('shares the height among those that are open', () => {
    const { places } = place('abc', { b: { active: false } })
    // The collapsed `b` takes 52px: 42px for itself and 5px above and below. `a` and `c` halve the
    // rest, so `c` begins 52px after the end of `a`.
    expect(places.map(({ style }) => [style.top, style.height])).toEqual([
      ['calc((100% - 52px) / 2 * 0 + 0px)', 'calc((100% - 52px) / 2)'],
      ['calc((100% - 52px) / 2 * 1 + 5px)', '42px'],
      ['calc((100% - 52px) / 2 * 1 + 52px)', 'calc((100% - 52px) / 2)'],
    ])
  })
})
