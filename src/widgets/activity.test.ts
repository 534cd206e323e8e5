/*
 * Checks the activity heat map and the chart's drag logic as plain functions, without mounting a
 * widget.
 */
import { expect, it } from 'vitest'
import { dragView, heatMap } from './activity'

const day = (total: number) => ({ notes: total, replies: 0, renotes: 0, total })

it('places today in the last column and goes back by calendar days', () => {
  // A Tuesday, two days after Europe's clocks went forward.
  const cells = heatMap([4, 1, 0, 2].map(day), new Date(2026, 2, 31, 0, 30))
  expect(cells.map(({ x, y, date, level }) => [x, y, date, level])).toEqual([
    [20, 2, '2026/3/31', 1],
    [20, 1, '2026/3/30', 0.5],
    [20, 0, '2026/3/29', 0],
    [19, 6, '2026/3/28', 1],
  ])
  // The peak is 4, so half of it, 2, already gives level 1 and full saturation.
  expect(cells[0]!.color).toBe('hsl(170, 100%, 15%)')
  expect(cells[3]!.color).toBe('hsl(275, 100%, 15%)')
  expect(heatMap([day(0)], new Date())[0]!.level).toBe(0)
})

it('keeps the chart between its edges', () => {
  const start = { zoom: 1, offset: 0 }
  // 147 days span only 146 steps, so the right edge holds the offset at 1, not 0.
  expect(dragView(start, 50, 100, 147)).toEqual({ zoom: 1, offset: 1 })
  // Zoom 2 spans 292, and 147 - 292 leaves -145 as the lowest offset.
  expect(dragView(start, -1000, -20, 147)).toEqual({ zoom: 2, offset: -145 })
  expect(dragView({ zoom: 2, offset: -100 }, 30, 0, 147)).toEqual({ zoom: 2, offset: -70 })
})
