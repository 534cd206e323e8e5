/*
 * Checks that text is counted by what readers see as one character, also where long text is
 * segmented in pieces.
 */
import { expect, it } from 'vitest'
import { countCharacters } from './characters'

// The 3,000 accents belong to one "a", so no whole character fits the first piece: it must double
// from 500 to 4,000 code units before anything is counted.
it.each([
  ['', 0],
  ['Hello\nyou', 9],
  ['👩‍👩‍👧‍👦 ok', 4],
  ['e\u0301', 1],
  ['🇨🇭🇫🇷', 2],
  [`a${'\u0301'.repeat(3000)}b`, 2],
])('counts %j as %i', (text, count) => {
  expect(countCharacters(text)).toBe(count)
})

it.each(['👩‍👩‍👧‍👦', '👋🏽', '🇨🇭', 'é'])('counts 30,000 times %s', (character) => {
  // Wherever a piece of it ends.
  for (const before of ['', 'a', 'ab', 'abc'])
    expect(countCharacters(before + character.repeat(30_000))).toBe(before.length + 30_000)
})
