/*
 * Checks the card counts for four windows, and that shuffling keeps every item.
 */
import { expect, it } from 'vitest'
import { shuffled } from '@/core/lists'
import { cardCount } from './wall'

// Only the second count comes from the size alone, 21 × 35 × 1.2; the others hit a limit.
it.each([
  [1920, 1080, false, 250],
  [3840, 2160, false, 882],
  [390, 844, true, 30],
  [1200, 1900, true, 80],
])('fills a window of %i by %i (light: %s) with %i cards', (width, height, isLight, count) => {
  expect(cardCount(width, height, isLight)).toBe(count)
})

it('shuffles without losing anything', () => {
  const items = Array.from({ length: 50 }, (_, index) => index)
  const result = shuffled(items)
  expect(result).not.toEqual(items)
  expect(result.toSorted((a, b) => a - b)).toEqual(items)
})
