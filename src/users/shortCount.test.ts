/*
 * Checks unit and rounding of shortened counts on both sides of one thousand.
 */
import { expect, it } from 'vitest'
import { shortCount } from './shortCount'

it.each([[999, '999'], [1234, '1.2K'], [999_999, '1000.0K'], [2_500_000, '2.5M']])('shortens %i to %s', (count, text) => {
  expect(shortCount(count)).toBe(text)
})
