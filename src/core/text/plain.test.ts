/*
 * Sends text through `plain` and the real markup parser, to see that it comes out as one plain
 * node.
 */
import { expect, it } from 'vitest'
import { PLAIN, TEXT } from '@/notes/markup/parser/nodes'
import { parse } from '@/notes/markup/parser/parse'
import { plain } from './plain'

// Where no second value is given, the text must come back unchanged. Only a closing tag in it
// gains a word joiner.
it.each([
  ['**bold** @amy $[tada x] [here](https://example.com)'],
  ['two\nlines of <plain>'],
  ['a</plain>**b**', 'a<\u2060/plain>**b**'],
])('keeps markup from being read in %j', (text, shown = text) => {
  expect(parse(`Delete ${plain(text)}?`)).toEqual([TEXT('Delete '), PLAIN(shown), TEXT('?')])
})

it('shows no tags around nothing', () => {
  expect(parse(`Delete ${plain('')}?`)).toEqual([TEXT('Delete ?')])
})
