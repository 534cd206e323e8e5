/*
 * Checks the emoji table as a whole: the order of its categories, the place of single emoji, and
 * whether characters and names suit the code that reads them.
 */
import { expect, it } from 'vitest'
import { unicodeEmojiAt } from '@/ui/emoji/emojiText'
import { emojilist, unicodeEmojiCategories } from './emojiTable'

// The categories are collected in the order of their first entry, so this fails when the table's
// rows are sorted differently.
it('lists the categories in the order of the picker', () => {
  expect(unicodeEmojiCategories).toEqual(['face', 'people', 'animals_and_nature', 'food_and_drink', 'activity', 'travel_and_places', 'objects', 'symbols', 'flags'])
  expect(emojilist[0]).toMatchObject({ category: 'face', char: '😀', name: 'grinning' })
})

it.each([['❤️', 'symbols'], ['☀️', 'animals_and_nature'], ['⭐', 'animals_and_nature'], ['🚀', 'travel_and_places']])('puts %s among %s', (char, category) => {
  expect(emojilist.find(emoji => emoji.char === char)?.category).toBe(category)
})

// The second expectation names sequences with a variation selector or a joiner, since a table
// lacking them would pass the first.
it('offers only emoji that are drawn as one when they are read back from a text', () => {
  expect(emojilist.filter(({ char }) => unicodeEmojiAt(char, 0) !== char)).toEqual([])
  expect(emojilist.map(({ char }) => char)).toEqual(expect.arrayContaining(['\u2764\uFE0F', '\u263A\uFE0F', '👍', '😮‍💨', '⭐']))
})

it('gives each emoji one short name of its own', () => {
  expect(new Set(emojilist.map(({ name }) => name)).size).toBe(emojilist.length)
  expect(emojilist.find(({ char }) => char === '👍')?.name).toBe('+1')
})
