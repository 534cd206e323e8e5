/*
 * Holds the operations on a deck, which is a list of columns and a layout of stacks that name them
 * by id. They build new objects and leave the given deck alone. Whatever adds or removes a column
 * has to change both parts, so that each id stands in the layout once. Operations that can leave a
 * column alone in its stack also see to it that it is open, and the widget functions all go
 * through `changeWidgets` and `updateDeckColumn`.
 */
import type { WidgetInstance } from '@/core/stores/preferences'
import type { Deck, DeckColumn } from '@/settings/deckStore'

// Each function gives the next deck. It gives the same one where there is nothing to change.

export type DeckChange = (deck: Deck) => Deck

/**
 * Gives -1 for an unknown id, which callers have to catch: `with` and `toSpliced` would count it
 * from the end and change the last stack.
 */
const stackOf = ({ layout }: Deck, id: string) => layout.findIndex(stack => stack.includes(id))
const withoutEmpty = (layout: string[][]) => layout.filter(stack => stack.length > 0)

/** With two items in each other's place, as far as both are there. */
function exchange<T>(list: readonly T[], a: number, b: number): T[] {
  // `in` asks for the index, so -1 or the length gives a plain copy. That is how a move beyond
  // either end keeps the order.
  return a in list && b in list ? list.with(a, list[b]!).with(b, list[a]!) : [...list]
}

/** Who stands alone is open, and stays so when others join. */
function openLonely({ columns, layout }: Deck): Deck {
  const isLonely = ({ id }: DeckColumn) => layout.some(stack => stack.length === 1 && stack[0] === id)
  // Only `false` means collapsed; a column without a value stays as it is.
  return { columns: columns.map(column => column.active === false && isLonely(column) ? { ...column, active: true } : column), layout }
}

export function addDeckColumn(deck: Deck, column: DeckColumn): Deck {
  if (deck.columns.some(({ id }) => id === column.id))
    return deck
  return { columns: [...deck.columns, column], layout: [...deck.layout, [column.id]] }
}

export function removeDeckColumn(deck: Deck, id: string): Deck {
  if (stackOf(deck, id) < 0)
    return deck
  return openLonely({
    columns: deck.columns.filter(column => column.id !== id),
    layout: withoutEmpty(deck.layout.map(stack => stack.filter(other => other !== id))),
  })
}

export function swapDeckColumns(deck: Deck, a: string, b: string): Deck {
  if (a === b || stackOf(deck, a) < 0 || stackOf(deck, b) < 0)
    return deck
  // Both ids are replaced in one pass, which also works within a single stack. A collapsed column
  // may land alone: in `a bc`, exchanging `a` with a collapsed `b` gives `b ac`, and `b` is
  // opened.
  return openLonely({ ...deck, layout: deck.layout.map(stack => stack.map(id => id === a ? b : id === b ? a : id)) })
}

function moveStack(deck: Deck, id: string, by: 1 | -1): Deck {
  const from = stackOf(deck, id)
  return from < 0 ? deck : { ...deck, layout: exchange(deck.layout, from, from + by) }
}

export const moveStackLeft = (deck: Deck, id: string) => moveStack(deck, id, -1)
export const moveStackRight = (deck: Deck, id: string) => moveStack(deck, id, 1)

function moveColumn(deck: Deck, id: string, by: 1 | -1): Deck {
  const at = stackOf(deck, id)
  if (at < 0)
    return deck
  const stack = deck.layout[at]!
  const from = stack.indexOf(id)
  // Only the order within this stack changes, so nobody becomes lonely here.
  return { ...deck, layout: deck.layout.with(at, exchange(stack, from, from + by)) }
}

export const moveColumnUp = (deck: Deck, id: string) => moveColumn(deck, id, -1)
export const moveColumnDown = (deck: Deck, id: string) => moveColumn(deck, id, 1)

/** To the bottom of the stack on the left. */
export function stackColumnLeft(deck: Deck, id: string): Deck {
  const from = stackOf(deck, id)
  // Covers an unknown id (-1) as well as the first stack (0), which has none on its left.
  if (from < 1)
    return deck
  // For `c` in `a bcd e`, the first stack becomes `ac` and the second `bd`. A stack that held only
  // this column is left empty and has to be taken out.
  const layout = deck.layout.map((stack, at) => at === from - 1 ? [...stack, id] : stack.filter(other => other !== id))
  return openLonely({ ...deck, layout: withoutEmpty(layout) })
}

/** Out of its stack, to the right of it. */
export function unstackColumnRight(deck: Deck, id: string): Deck {
  const from = stackOf(deck, id)
  if (from < 0)
    return deck
  // For `c` in `a bcd e`, `bcd` is replaced by `bd` and `c`, which gives `a bd c e`. For a column
  // that was alone the rest is empty and dropped, so the order stays.
  const stack = deck.layout[from]!
  return {
    // Who is left alone, or with fewer, isn't a mere header any more.
    columns: deck.columns.map(column => stack.includes(column.id) ? { ...column, active: true } : column),
    layout: withoutEmpty(deck.layout.toSpliced(from, 1, stack.filter(other => other !== id), [id])),
  }
}

export function updateDeckColumn(deck: Deck, id: string, fields: Partial<DeckColumn>): Deck {
  const at = deck.columns.findIndex(column => column.id === id)
  // The check matters, as `with(-1, …)` would overwrite the last column. Fields are replaced
  // whole, not merged deeply.
  return at < 0 ? deck : { ...deck, columns: deck.columns.with(at, { ...deck.columns[at]!, ...fields }) }
}

function changeWidgets(deck: Deck, id: string, change: (widgets: WidgetInstance[]) => WidgetInstance[]): Deck {
  const column = deck.columns.find(column => column.id === id)
  // A column that has had no widgets yet counts as having an empty list.
  return column ? updateDeckColumn(deck, id, { widgets: change(column.widgets ?? []) }) : deck
}

export function addColumnWidget(deck: Deck, id: string, widget: WidgetInstance) {
  return changeWidgets(deck, id, widgets => [widget, ...widgets])
}

export function removeColumnWidget(deck: Deck, id: string, widget: WidgetInstance) {
  return changeWidgets(deck, id, widgets => widgets.filter(other => other.id !== widget.id))
}

export function setColumnWidgets(deck: Deck, id: string, widgets: WidgetInstance[]) {
  return changeWidgets(deck, id, () => widgets)
}

/**
 * The new `data` takes the place of the old, so whatever should stay has to be in it.
 */
export function updateColumnWidget(deck: Deck, id: string, widgetId: string, data: WidgetInstance['data']) {
  return changeWidgets(deck, id, widgets => widgets.map(widget => widget.id === widgetId ? { ...widget, data } : widget))
}
