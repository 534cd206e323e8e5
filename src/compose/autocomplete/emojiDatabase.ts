/*
 * Joins the instance's custom emoji and the Unicode table into one list, from which both exports
 * answer. The Unicode entries are made once, when the module loads; only the custom ones are made
 * again later.
 */
import type { EmojiEntry } from './emojiEntries'
import type { CustomEmoji } from '@/core/api/records/instance'
import { $instance } from '@/core/instance/instanceMeta'
import { emojilist } from '@/notes/emoji/emojiTable'
import { unicodeEmojiUrl } from '@/ui/emoji/emojiImage'
import { entriesOf, searchEntries } from './emojiEntries'

const unicodeEntries = entriesOf(emojilist
  .filter(({ category }) => category !== 'flags')
  .map(({ char, name, keywords }) => ({ name, emoji: char, url: unicodeEmojiUrl(char), aliases: keywords })))

let listedEmojis: readonly CustomEmoji[] | undefined
let allEntries: readonly EmojiEntry[] = unicodeEntries

/** The instance's emoji, then those of Unicode; built anew when the instance's change. */
function database(): readonly EmojiEntry[] {
  // Compared by identity: the list is rebuilt when another array is assigned, not when the same
  // one is changed in place.
  if (listedEmojis !== $instance.emojis) {
    listedEmojis = $instance.emojis
    const customEmojis = (listedEmojis ?? []).map(({ name, url, aliases }) =>
      ({ name, emoji: `:${name}:`, url, isCustomEmoji: true as const, aliases }))
    // The two sorted parts are joined without sorting again, which keeps custom emoji ahead of
    // Unicode ones among equally good matches.
    allEntries = [...entriesOf(customEmojis), ...unicodeEntries]
  }
  return allEntries
}

export const searchEmojiEntries = (query: string) => searchEntries(database(), query)

export const findEmojiEntry = (emoji: string) => database().find(entry => entry.emoji === emoji)
