/*
 * Checks which outside addresses may become links, pictures or callbacks, and in which form. Each
 * function gives undefined for what it refuses.
 */
import { expect, it } from 'vitest'
import { ownPath, safeCallback, safeHref, safeWebAddress } from './links'

// Browsers drop tabs and line breaks within an address and read two leading slashes as another
// host. So an own path keeps just one slash of all that it begins with: `//evil.example/x` becomes
// `/evil.example/x`.
it.each([
  ['https://example.com/a?b#c', 'https://example.com/a?b#c'],
  [' HTTP://Example.com ', 'http://example.com/'],
  ['mailto:amy@example.com', 'mailto:amy@example.com'],
  ['/@amy', '/@amy'],
  ['//evil.example/x', '/evil.example/x'],
  ['/\\evil.example/x', '/evil.example/x'],
  ['/\t/evil.example', '/evil.example'],
  ['javascript:alert(1)', undefined],
  ['java\nscript:alert(1)', undefined],
  ['data:text/html,<script>', undefined],
  ['example.com', undefined],
  ['', undefined],
  [null, undefined],
  [5 as never, undefined],
])('lets %j pass as %j', (address, href) => {
  expect(safeHref(address)).toBe(href)
})

// The mail address and the own path would both pass `safeHref`; only the further check for http
// and https refuses them.
it('takes only web addresses for pages and pictures', () => {
  expect(safeWebAddress('https://example.com/a.png')).toBe('https://example.com/a.png')
  expect(safeWebAddress('mailto:amy@example.com')).toBeUndefined()
  expect(safeWebAddress('/a.png')).toBeUndefined()
})

// Resolved with its three slashes, the path would lead to evil.example in spite of the base.
it('keeps own paths on the own host', () => {
  expect(new URL(ownPath('///evil.example'), 'https://own.example').host).toBe('own.example')
})

// Here a list of refused protocols decides, not one of allowed ones, so that an app's own scheme
// passes. Paths fail because they are parsed without a base.
it.each([
  ['https://app.example/return?a=b', 'https://app.example/return?a=b'],
  ['otter-app://return', 'otter-app://return'],
  ['javascript:alert(1)', undefined],
  [' \tJava\nScript:alert(1)', undefined],
  ['data:text/html,<script>', undefined],
  ['vbscript:x', undefined],
  ['blob:https://own.example/1', undefined],
  ['/settings', undefined],
  ['//app.example', undefined],
  ['', undefined],
  [null, undefined],
])('sends the browser from %j to %j', (address, callback) => {
  expect(safeCallback(address)).toBe(callback)
})
