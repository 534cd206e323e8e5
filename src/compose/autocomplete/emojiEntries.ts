/** A word that finds an emoji. */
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

/** An entry for each name and each other word, shortest first. */
export function entriesOf(emojis: readonly (EmojiEntry & { aliases: readonly string[] })[]): EmojiEntry[] {
  return emojis
    .flatMap(({ aliases, ...entry }) => [entry, ...aliases.map(name => ({ ...entry, name, aliasOf: entry.name }))])
    .sort((a, b) => a.name.length - b.name.length)
}

/** Names that begin with the query come first, then other words that do, then all that hold it. Each emoji comes once. */
export function searchEntries(entries: readonly EmojiEntry[], query: string): EmojiEntry[] {
  const names: EmojiEntry[] = []
  const aliases: EmojiEntry[] = []
  const others: EmojiEntry[] = []
  for (const entry of entries) {
    const index = entry.name.indexOf(query)
    if (index >= 0)
      (index > 0 ? others : entry.aliasOf ? aliases : names).push(entry)
  }
  const found = new Map<string, EmojiEntry>()
  for (const entry of [...names, ...aliases, ...others]) {
    if (found.size >= most)
      break
    if (!found.has(entry.emoji))
      found.set(entry.emoji, entry)
  }
  return [...found.values()]
}
