/*
 * Checks where samples land in a server graph and which rate fills its height.
 */
import { expect, it } from 'vitest'
import { fullRate, mostSamples, pointsOf } from './graphs'

it('a graph has the newest sample at its right edge, and all of them in view', () => {
  const points = pointsOf(Array.from({ length: mostSamples }, (_, index) => index / 50))
  expect([points[0]![0], points.at(-1)![0]]).toEqual([1, 50])
  // The newest level is 49 / 50 = 0.98, and 0.02 of height 30 remains above it.
  expect(points.at(-1)![1]).toBeCloseTo(0.6)
})

it('a burst rescales the traffic, little traffic doesn\'t', () => {
  expect([fullRate([10, 500]), fullRate([10, 200_000])]).toEqual([65_536, 200_000])
})
