/*
 * Checks that histories stay within their limit and when a log may replace one.
 */
import { expect, it } from 'vitest'
import { addSample, takeLog } from './statsHistory'

it('keeps the last samples', () => {
  expect([1, 2, 3].reduce((history, sample) => addSample(history, sample, 2), [] as readonly number[])).toEqual([2, 3])
})

it('a log replaces the history, unless it was asked for by somebody who wanted less', () => {
  const history = [1, 2]
  // One sample against two: the very same array comes back.
  expect(takeLog(history, [3], 50)).toBe(history)
  expect(takeLog(history, [3, 2, 1], 50)).toEqual([1, 2, 3])
})
