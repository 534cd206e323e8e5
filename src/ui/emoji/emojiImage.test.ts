/*
 * Checks which file name a Unicode emoji leads to, and which list a custom emoji is looked up in.
 */
import { expect, it } from 'vitest'
import { $instance } from '@/core/instance/instanceMeta'
import { findCustomEmoji, unicodeEmojiUrl } from './emojiImage'

// `fe0f` is dropped from the name unless a joiner (`200d`) is present, hence the two different
// hearts.
it.each([
  ['\u2764\uFE0F', '2764'],
  ['\u2764\uFE0F\u200D🔥', '2764-fe0f-200d-1f525'],
  ['1\uFE0F\u20E3', '31-20e3'],
  ['🇯🇵', '1f1ef-1f1f5'],
])('names the picture of %s', (emoji, name) => {
  expect(unicodeEmojiUrl(emoji)).toMatch(new RegExp(`/twemoji/${name}\\.svg$`))
})

it('searches the list that came with a text, even an empty one, and only without it the own instance', () => {
  const party = { id: '1', name: 'party', url: 'https://own.example/party.png', category: null, aliases: [] }
  $instance.emojis = [party]
  expect(findCustomEmoji('party')).toBe(party)
  // An empty list still counts as a list, so the instance's `party` stays out of reach.
  expect(findCustomEmoji('party', [])).toBeUndefined()
  expect(findCustomEmoji('party@.', [{ ...party, name: 'party@.' }])?.url).toBe(party.url)
})
