import type { CustomEmoji } from '@/core/api/records/instance'
import { $instance } from '@/core/instance/instanceMeta'
import { emojilist } from '@/notes/emoji/emojiTable'
import { unicodeEmojiUrl } from '@/ui/emoji/emojiImage'

export interface EmojiEntry {
  /** what is searched: the emoji's name, or another word for it */
  name: string
  /** the name that belongs to that word */
  aliasOf?: string
  /** what is inserted */
  emoji: string
  url?: string
  isCustomEmoji?: true
}

const most = 30

function withAliases(entry: EmojiEntry, aliases: readonly string[]): EmojiEntry[] {
  return [entry, ...aliases.map(name => ({ ...entry, name, aliasOf: entry.name }))]
}

const byLength = (a: EmojiEntry, b: EmojiEntry) => a.name.length - b.name.length

let unicodeEntries: EmojiEntry[] | undefined
let customEntries: EmojiEntry[] = []
let listedEmojis: readonly CustomEmoji[] | undefined

/** The instance's emoji, then those of Unicode; built when first searched, and anew when the instance's change. */
function database(): readonly EmojiEntry[][] {
  unicodeEntries ??= emojilist
    .filter(({ category }) => category !== 'flags')
    .flatMap(({ char, name, keywords }) => withAliases({ name, emoji: char, url: unicodeEmojiUrl(char) }, keywords))
    .sort(byLength)
  if (listedEmojis !== $instance.emojis) {
    listedEmojis = $instance.emojis
    customEntries = (listedEmojis ?? [])
      .flatMap(({ name, url, aliases }) => withAliases({ name, emoji: `:${name}:`, url, isCustomEmoji: true }, aliases))
      .sort(byLength)
  }
  return [customEntries, unicodeEntries]
}

/** Names that begin with the query come first, then other words that do, then all that hold it. */
export function searchEmojiEntries(query: string): EmojiEntry[] {
  const found = new Map<string, EmojiEntry>()
  const addWhere = (matches: (entry: EmojiEntry) => boolean) => {
    for (const entries of database()) {
      for (const entry of entries) {
        if (found.size >= most)
          return
        if (matches(entry) && !found.has(entry.emoji))
          found.set(entry.emoji, entry)
      }
    }
  }
  addWhere(entry => !entry.aliasOf && entry.name.startsWith(query))
  addWhere(entry => entry.name.startsWith(query))
  addWhere(entry => entry.name.includes(query))
  return [...found.values()]
}

export function findEmojiEntry(emoji: string): EmojiEntry | undefined {
  return database().flatMap(entries => entries.find(entry => entry.emoji === emoji) ?? [])[0]
}
