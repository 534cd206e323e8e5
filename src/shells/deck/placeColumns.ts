import type { Deck, DeckColumn } from '@/settings/deckStore'

/** A column as it stands in the row. */
export interface PlacedColumn {
  column: DeckColumn
  isStacked: boolean
  style: { gridColumn: number, top: string, height: string }
}

export const headerHeight = 42
const gap = 5
const leastFlexible = 350
// Beyond them nobody would reach a column's menu to change its width again.
const leastWidth = 100
const mostWidth = 5000

/** Alone in its slot a column couldn't be opened again. */
export function isExpanded({ type, active }: DeckColumn, isStacked: boolean): boolean {
  return !isStacked || type === 'main' || active !== false
}

/**
 * Where each column stands. All of them are children of one grid, whose columns are the stacks: so moving one
 * leaves the others as they are, with all that is in them.
 */
export function placeColumns({ columns, layout }: Deck, isShown: (column: DeckColumn) => boolean, roomOfWindow = Infinity) {
  const stacks = layout
    .map(stack => stack.flatMap(id => columns.find(column => column.id === id && isShown(column)) ?? []))
    .filter(stack => stack.length > 0)
  const widths = stacks.map((stack) => {
    const isFlexible = stack.some(({ flexible }) => flexible)
    const wanted = isFlexible ? leastFlexible : Math.min(Math.max(leastWidth, ...stack.map(({ width }) => width || 330)), mostWidth)
    return { isFlexible, least: Math.min(wanted, roomOfWindow) }
  })
  return {
    places: stacks.flatMap(placeStack),
    tracks: widths.map(({ isFlexible, least }) => isFlexible ? `minmax(${least}px, 1fr)` : `${least}px`).join(' '),
    /** in pixels, with the gaps */
    leastWidth: widths.reduce((sum, { least }) => sum + least + gap, 0),
  }
}

function placeStack(stack: DeckColumn[], slot: number): PlacedColumn[] {
  const isStacked = stack.length > 1
  const expanded = stack.map(column => isExpanded(column, isStacked))
  const countExpanded = (until?: number) => expanded.slice(0, until).filter(Boolean).length
  // What headers and gaps leave is shared by those that are open.
  const headers = (stack.length - countExpanded()) * headerHeight + (stack.length - 1) * gap
  const share = `(100% - ${headers}px) / ${countExpanded() || 1}`
  return stack.map((column, at) => ({
    column,
    isStacked,
    style: {
      gridColumn: slot + 1,
      top: `calc(${share} * ${countExpanded(at)} + ${(at - countExpanded(at)) * headerHeight + at * gap}px)`,
      height: expanded[at] ? `calc(${share})` : `${headerHeight}px`,
    },
  }))
}
