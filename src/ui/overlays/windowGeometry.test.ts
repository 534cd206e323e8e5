/*
 * Checks the arithmetic of dragging a window's edges and of keeping a window in view, starting
 * from one box whose right edge is at 500 and bottom at 400.
 */
import type { Edge } from './windowGeometry'
import { expect, it } from 'vitest'
import { keepInside, resizeBox } from './windowGeometry'

const viewport = { width: 1000, height: 800 }
const box = { left: 100, top: 100, width: 400, height: 300 }

// A dragged top leaves the bottom in place: 100 + 280 would be 380, but 400 less the minimum
// height of 50 stops it at 350.
it.each<[string, Edge[], number, number, object]>([
  ['the top edge up', ['top'], 0, -50, { top: 50, height: 350 }],
  ['the top edge down, never below its least height', ['top'], 0, 280, { top: 350, height: 50 }],
  ['the top edge beyond the window', ['top'], 0, -150, { top: 0, height: 400 }],
  ['the left edge in, never below its least width', ['left'], 300, 0, { left: 250, width: 250 }],
  ['the right edge beyond the window', ['right'], 600, 0, { width: 900 }],
  ['the right edge in', ['right'], -300, 0, { width: 250 }],
  ['the bottom edge beyond the window', ['bottom'], 0, 900, { height: 700 }],
  ['a corner', ['top', 'left'], -10, -20, { left: 90, width: 410, top: 80, height: 320 }],
])('drags %s', (_, edges, dx, dy, changes) => {
  expect(resizeBox(box, edges, dx, dy, viewport)).toEqual({ ...box, ...changes })
})

// A window wider than the viewport gets a negative left, 1000 - 1200 = -200, which keeps its right
// edge in view; one that is too high keeps its top at 0.
it.each([
  [{}, { left: 100, top: 100 }],
  [{ left: -20, top: -20 }, { left: 0, top: 0 }],
  [{ left: 900, top: 700 }, { left: 600, top: 500 }],
  [{ width: 1200 }, { left: -200, top: 100 }],
  [{ height: 900 }, { left: 100, top: 0 }],
])('keeps a window with %j in view', (changes, place) => {
  expect(keepInside({ ...box, ...changes }, viewport)).toEqual(place)
})
