/*
 * Checks order, merging and limit of the emoji search, with custom emoji put into $instance beside
 * the real Unicode table.
 */
import { afterEach, expect, it } from 'vitest'
import { $instance } from '@/core/instance/instanceMeta'
import { findEmojiEntry, searchEmojiEntries } from './emojiDatabase'

const custom = (name: string, aliases: string[] = []) => ({ id: name, name, url: `https://a.example/${name}.png`, category: null, aliases })

afterEach(() => $instance.emojis = [])

it('finds names before other words, shorter before longer, and each emoji once', () => {
  $instance.emojis = [custom('zebra_wave', ['zoo']), custom('zebra'), custom('horse', ['zebra_cousin'])]
  // Shorter before longer holds within the custom emoji and within the Unicode ones: the longer
  // zebra_wave still precedes 🦓, because custom entries are listed first. The horse begins with
  // the query only through an alias, so it follows the names.
  expect(searchEmojiEntries('zebra').slice(0, 3).map(({ emoji }) => emoji)).toEqual([':zebra:', ':zebra_wave:', '🦓'])
  expect(searchEmojiEntries('zebra_').map(({ emoji, aliasOf }) => [emoji, aliasOf])).toEqual([[':zebra_wave:', undefined], [':horse:', 'horse']])
})

it('follows the instance\'s emoji, and lists no more than fit', () => {
  expect(findEmojiEntry(':new:')).toBeUndefined()
  $instance.emojis = [custom('new')]
  expect(findEmojiEntry(':new:')).toMatchObject({ name: 'new', isCustomEmoji: true })
  expect(searchEmojiEntries('a')).toHaveLength(30)
})
