/*
 * Checks that trees can be written back as markup, that mentions are found at any depth and that
 * plain texts yield only emoji.
 */
import { expect, it } from 'vitest'
import { extractMentions, ofmApi } from './ofmApi'

it.each([
  'a **b** $[spin.x,speed=5s 🍮] ?[c](https://d.example) <https://e.example> :f: `g`',
  'a\n> b\n> c\nd',
  '```js\na\n```\n\\[\nb\n\\]\n<center>\n@c\n</center>',
  '<plain>\n**a**\n</plain>\nb search',
])('writes the tree of %j back as it was', (text) => {
  // Holds only for the spelling that `toString` chooses: `<b>a</b>` would come back as `**a**`.
  expect(ofmApi.toString(ofmApi.parse(text))).toBe(text)
})

it('finds mentions wherever they stand, in the order of the text', () => {
  const tree = ofmApi.parse('@a **@b@c.example** $[x2 @a]\n> @d')
  // The second stands in bold, the third in a function, the last in a quote.
  expect(extractMentions(tree).map(({ acct }) => acct)).toEqual(['@a', '@b@c.example', '@a', '@d'])
})

it('finds only emoji in a plain text', () => {
  expect(ofmApi.toString(ofmApi.parseSimple('**a** 🍮 :b:'))).toBe('**a** 🍮 :b:')
  expect(ofmApi.parseSimple('*a* 🍮:b:').map(({ type }) => type)).toEqual(['text', 'unicodeEmoji', 'emojiCode'])
})
