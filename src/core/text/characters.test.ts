import { expect, it } from 'vitest'
import { countCharacters } from './characters'

it.each([
  ['', 0],
  ['Hello\nyou', 9],
  ['👩‍👩‍👧‍👦 ok', 4],
  ['e\u0301', 1],
  ['🇨🇭🇫🇷', 2],
])('counts %j as %i', (text, count) => {
  expect(countCharacters(text)).toBe(count)
})
