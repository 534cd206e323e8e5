import type { ServerStats } from '@/core/api/streamChannels'
import { expect, it } from 'vitest'
import { addSample, fullRate, pointsOf, takeLog } from './graphs'

const sample = (cpu: number): ServerStats => ({ cpu, mem: { active: 0 }, net: { rx: 0, tx: 0 } })

it('a graph holds the last 50 samples, the newest at its right edge', () => {
  const history = Array.from({ length: 60 }, (_, index) => sample(index / 60)).reduce(addSample, [] as ServerStats[])
  const points = pointsOf(history.map(({ cpu }) => cpu))
  expect(points).toHaveLength(50)
  expect([points[0]![0], points.at(-1)![0]]).toEqual([1, 50])
  expect(points.at(-1)![1]).toBeCloseTo(0.5)
})

it('a log replaces the history, unless it was asked for by somebody who wanted less', () => {
  const history = [sample(0.1), sample(0.2)]
  expect(takeLog(history, [sample(0.3)])).toBe(history)
  expect(takeLog(history, [sample(0.3), sample(0.2), sample(0.1)]).map(({ cpu }) => cpu)).toEqual([0.1, 0.2, 0.3])
})

it('a burst rescales the traffic, little traffic doesn\'t', () => {
  expect([fullRate([10, 500]), fullRate([10, 200_000])]).toEqual([65_536, 200_000])
})
