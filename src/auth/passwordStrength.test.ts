/*
 * Pins the lengths where the rating changes: 16 equal letters score 0.288 and stay low, 17 reach
 * 0.306, and 39 pass 0.7.
 */
import { expect, it } from 'vitest'
import { passwordStrength } from './passwordStrength'

it.each([
  ['', undefined],
  ['a'.repeat(16), 'low'],
  ['a'.repeat(17), 'medium'],
  ['a'.repeat(38), 'medium'],
  ['a'.repeat(39), 'high'],
  ['abcde12', 'low'],
  ['abcde123', 'medium'],
  ['aB1!aB1!a', 'medium'],
  ['aB1!aB1!aB', 'high'],
  // Only some signs count.
  ['aB1?aB1?aB', 'medium'],
])('rates %j as %s', (password, strength) => {
  expect(passwordStrength(password)).toBe(strength)
})
