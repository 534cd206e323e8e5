/*
 * Runs `pathFor` over a table of typed texts and the paths they should open.
 */
import { expect, it } from 'vitest'
import { pathFor } from './quickSearch'

// A space after the name makes it a plain search; a lone sign does too.
it.each([
  ['@amy', '/@amy'],
  ['@amy@far.example', '/@amy@far.example'],
  ['@amy and bob', '/search?q=%40amy%20and%20bob'],
  ['@', '/search?q=%40'],
  ['#bread & butter', '/tags/bread%20%26%20butter'],
  ['#', '/search?q=%23'],
  ['2026-12-24', '/search?q=2026-12-24'],
  ['http://far.example/1', '/search?q=http%3A%2F%2Ffar.example%2F1'],
  ['', '/search?q='],
])('a quick search for "%s" opens %s', (text, path) => {
  expect(pathFor(text)).toBe(path)
})
