/*
 * Holds the project's own blurhash decoder against the `blurhash` package, and checks that
 * malformed text gives undefined rather than an error.
 */
import { decode } from 'blurhash'
import { expect, it } from 'vitest'
import { averageColor } from './blurhashColor'
import { blurhashPixels } from './blurhashPixels'

/** as many waves as fit */
const many = `|E${'HV6nWB2yk8pyo0adR*.7kCMdnj'.repeat(7).slice(0, 164)}`

it.each(['LEHV6nWB2yk8pyo0adR*.7kCMdnj', 'L00000fQfQfQfQfQfQfQfQfQfQfQ', '00OZZy', many])('%s has the colours that everybody sees in it', (hash) => {
  const pixels = blurhashPixels(hash, 32)!
  // Compares all bytes, alpha included. A difference of 1 is allowed because light is rounded to a
  // table of 4096 steps.
  const distances = decode(hash, 32, 32).map((value, index) => Math.abs(value - pixels[index]!))
  expect(Math.max(...distances)).toBeLessThanOrEqual(1)
})

// The first character fixes the length: L is 21, so 4 columns and 3 rows, and 4 + 2 * 12 = 28
// characters. Six are too few and 29 too many.
it.each(['', '0', 'LEHV6n', '<img>', 'LEHV6nWB2yk8pyo0adR*.7kCMdnj!'])('%s is no blurhash', (hash) => {
  expect(blurhashPixels(hash, 32)).toBeUndefined()
})

it('gives a colour for what is still to come', () => {
  expect(averageColor('LEHV6nWB2yk8pyo0adR*.7kCMdnj')).toMatch(/^#[0-9a-f]{6}$/)
  // Characters 2 to 5 hold the colour; the space among them is no digit, which makes the number
  // NaN.
  expect(averageColor('<img onerror=x>')).toBeUndefined()
})
