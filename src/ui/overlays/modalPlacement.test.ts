/*
 * Checks placePopup against a table whose rows replace some fields of one usual input. The whole
 * result is compared, so position, height limit and transform origin are held together. Plain
 * numbers suffice as input, without elements or layout.
 */
import type { PlacementInput } from './modalPlacement'
import { expect, it } from 'vitest'
import { placePopup } from './modalPlacement'

/**
 * Unchanged, this centres the popup at 400 + (100 - 200) / 2 = 350 and starts it at 300 + 40 =
 * 340, which leaves 800 - 16 - 340 = 444 px as maxHeight.
 */
const usual: PlacementInput = {
  anchorRect: { left: 400, top: 300, width: 100, height: 40 },
  content: { width: 200, height: 200 },
  window: { width: 1000, height: 800 },
  scroll: null,
  anchor: { x: 'center', y: 'bottom' },
  noOverlap: true,
}
/**
 * Rows are merged shallowly, so an override has to carry the whole rect, size included.
 */
const anchorAt = (left: number, top: number) => ({ anchorRect: { ...usual.anchorRect, left, top } })

// A centred popup that doesn't fit flips when the room below is under a third of that above: 244
// against 484 stays, 44 against 684 goes up to 700 - 200 = 500.
it.each<[string, Partial<PlacementInput>, ReturnType<typeof placePopup>]>([
  ['under its anchor', {}, { left: 350, top: 340, maxHeight: 444, transformOrigin: 'center top' }],
  ['on a scrolled page', { scroll: { x: 0, y: 1000 } }, { left: 350, top: 1340, maxHeight: 444, transformOrigin: 'center top' }],
  ['under an anchor with little room, to scroll', { ...anchorAt(400, 500), content: { width: 200, height: 400 } }, { left: 350, top: 540, maxHeight: 244, transformOrigin: 'center top' }],
  ['above an anchor at the bottom', anchorAt(400, 700), { left: 350, top: 500, maxHeight: 684, transformOrigin: 'center bottom' }],
  ['above an anchor at the bottom of a scrolled page', { ...anchorAt(400, 700), scroll: { x: 0, y: 50 } }, { left: 350, top: 550, maxHeight: 684, transformOrigin: 'center bottom' }],
  ['over its anchor when it may', { ...anchorAt(400, 700), noOverlap: false }, { left: 350, top: 584, maxHeight: undefined, transformOrigin: 'center center' }],
  ['beside its anchor', { ...anchorAt(400, 700), anchor: { x: 'right', y: 'center' } }, { left: 500, top: 584, maxHeight: undefined, transformOrigin: 'left center' }],
  ['within the right edge', anchorAt(950, 300), { left: 800, top: 340, maxHeight: 444, transformOrigin: 'center top' }],
  ['one pixel short of the right edge on a page', { ...anchorAt(950, 300), scroll: { x: 0, y: 0 } }, { left: 799, top: 340, maxHeight: 444, transformOrigin: 'center top' }],
  ['within the left edge', anchorAt(0, 300), { left: 0, top: 340, maxHeight: 444, transformOrigin: 'center top' }],
  ['within the top', { ...anchorAt(400, 20), anchor: { x: 'right', y: 'center' } }, { left: 500, top: 16, maxHeight: 864, transformOrigin: 'left center' }],
])('places a popup %s', (_, input, placement) => {
  expect(placePopup({ ...usual, ...input })).toEqual(placement)
})
