/*
 * Checks sharedText row by row: title, text and url, with some of them left empty, and then the
 * exact text expected.
 */
import { expect, it } from 'vitest'
import { sharedText } from './shareRequest'

it.each([
  ['T', 'T.\nmore', 'https://a.example', '[ T ]\nmorehttps://a.example'],
  ['T', 'T', '', '[ T ]'],
  ['', 'text', 'https://a.example', 'text\nhttps://a.example'],
  ['', '', 'https://a.example', 'https://a.example'],
  ['T', 'text', '', '[ T ]\ntext'],
])('shares %j, %j and %j', (title, text, url, shared) => {
  expect(sharedText(title, text, url)).toBe(shared)
})
