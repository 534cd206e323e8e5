/*
 * Pins down how byte counts and plain numbers are written, including missing, zero, negative and
 * very large ones.
 */
import { expect, it } from 'vitest'
import { formatBytes, formatNumber } from './numbers'

// A fraction goes only when it is all zeros: "1.00" becomes "1", but "1.50" keeps its last digit.
it.each<[number | null, number | undefined, string]>([
  [null, undefined, '?'],
  [0, 2, '0'],
  [0.5, undefined, '1B'],
  [1023, undefined, '1023B'],
  [1536, undefined, '2KB'],
  [1536, 1, '1.5KB'],
  [-2048, undefined, '-2KB'],
  [1_048_576, 2, '1MB'],
  [1_572_864, 2, '1.50MB'],
  [2 * 1024 ** 5, undefined, '2048TB'],
])('writes %s bytes with %s decimals as %s', (count, decimals, text) => {
  expect(formatBytes(count, decimals)).toBe(text)
})

it('writes a missing number as such, and zero as zero', () => {
  expect([formatNumber(null), formatNumber(0)]).toEqual(['N/A', '0'])
})
