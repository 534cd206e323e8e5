/*
 * Runs two tables of samples: one for turning an outside address into a quoted CSS value or
 * nothing, one for telling whether a style value would load more than the instance's own files.
 */
import { expect, it } from 'vitest'
import { asksBeyondOwnFiles, cssUrl } from './cssUrl'

// The URL parser itself encodes the space and the quotes. The backslash after `#` is left to the
// replacement in `cssUrl`.
it.each([
  ['https://example.com/a b.png', 'url("https://example.com/a%20b.png")'],
  ['https://example.com/?q=")}*{color:red', 'url("https://example.com/?q=%22)}*{color:red")'],
  ['https://example.com/#a\\"', 'url("https://example.com/#a%5C%22")'],
  ['javascript:alert(1)', undefined],
  [null, undefined],
])('quotes %j', (address, value) => {
  expect(cssUrl(address)).toBe(value)
})

// Own addresses are judged after parsing, which drops the tab and resolves `..`. A `%` or `?` that
// remains then fails the pattern for file paths. What isn't removed as own still has its `url(`
// and counts.
it.each([
  ['0 0 8px #0003', false],
  ['url("data:image/png;base64,AA==") center / cover', false],
  ['linear-gradient(red, blue), URL( /files/a.png )', false],
  ['url(https://evil.example/a.png)', true],
  ['url("/a.png") url(//evil.example)', true],
  ['url("/\t/evil.example")', true],
  ['url(/api/disconnect/github)', true],
  ['url("/files/..//%61pi/disconnect/github")', true],
  ['url("/files/..%2fproxy/a.png")', true],
  ['url("/proxy/a.png?url=https://evil.example/a.png")', true],
  ['url("/files/a.png?url=evil.example")', true],
  ['url(/avatar/@spy@evil.example)', true],
  ['\\75rl(https://evil.example)', true],
  ['image-set("https://evil.example" 1x)', true],
  ['-webkit-image-set(var(--address) 1x)', true],
])('knows whether %j asks for more than own files: %s', (value, doesAsk) => {
  expect(asksBeyondOwnFiles(value)).toBe(doesAsk)
})
