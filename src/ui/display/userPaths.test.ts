/*
 * Checks that emoji codes vanish from display names, and that the username steps in when nothing
 * else is left.
 */
import { expect, it } from 'vitest'
import { userDisplayName } from './userPaths'

it.each([
  ['Mira :otter:', 'Mira'],
  [':otter: Mira :party: Lund 🌧️', 'Mira Lund 🌧️'],
  ['Open 10:30:45', 'Open 10:30:45'],
  [':otter:', 'mira'],
  [null, 'mira'],
])('calls somebody with the name %j %j where only a text can stand', (name, text) => {
  expect(userDisplayName({ name, username: 'mira' })).toBe(text)
})
