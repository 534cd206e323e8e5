/*
 * Checks which emoji a query finds and in which order, with a small list whose names and keywords
 * overlap.
 */
import { expect, it } from 'vitest'
import { searchEmoji } from './searchEmoji'

const emojis = [
  { name: 'big_cat_face', words: ['animal'] },
  { name: 'cat', words: ['pet'] },
  { name: 'cat_face', words: [] },
  { name: 'dog', words: ['catcher', 'face of a friend'] },
  { name: 'BlobCat', words: ['Kitty'] },
]
const search = (text: string) => searchEmoji(emojis, text, ({ words }) => words).map(({ name }) => name)

// For `cat` the name itself leads, `cat_face` begins with it, `dog` follows by its keyword
// `catcher`, and names that merely contain it come last.
it.each([
  ['cat', ['cat', 'cat_face', 'dog', 'big_cat_face', 'BlobCat']],
  [':CAT:', ['cat', 'cat_face', 'dog', 'big_cat_face', 'BlobCat']],
  ['face cat', ['big_cat_face', 'cat_face', 'dog']],
  ['face　cat', ['big_cat_face', 'cat_face', 'dog']],
  ['friend', ['dog']],
  ['kit', ['BlobCat']],
  [':', []],
])('finds for %j the closest first', (text, names) => {
  expect(search(text)).toEqual(names)
})

it('gives at most eight', () => {
  const many = Array.from({ length: 20 }, (_, index) => ({ name: `a${index}` }))
  expect(searchEmoji(many, 'a', () => [])).toHaveLength(8)
})
