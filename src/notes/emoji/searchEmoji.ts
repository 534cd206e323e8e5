const most = 8

/**
 * Finds emoji by what people type, the closest first: the very name, then names and keywords that begin with it,
 * then those that hold it. Of several words each must occur.
 */
export function searchEmoji<Emoji extends { name: string }>(
  emojis: readonly Emoji[],
  text: string,
  keywordsOf: (emoji: Emoji) => readonly string[],
): Emoji[] {
  const query = text.replaceAll(':', '').toLowerCase()
  if (!query)
    return []
  const found = new Set<Emoji>()
  const hasKeyword = (emoji: Emoji, matches: (keyword: string) => boolean) =>
    keywordsOf(emoji).some(keyword => matches(keyword.toLowerCase()))
  const addWhere = (matches: (name: string, emoji: Emoji) => boolean) => {
    for (const emoji of emojis) {
      if (found.size === most)
        return
      if (matches(emoji.name.toLowerCase(), emoji))
        found.add(emoji)
    }
  }

  addWhere(name => name === query)
  const words = query.split(/\s/)
  if (words.length > 1) {
    addWhere(name => words.every(word => name.includes(word)))
    addWhere((name, emoji) => words.every(word => name.includes(word) || hasKeyword(emoji, keyword => keyword.includes(word))))
  }
  else {
    addWhere(name => name.startsWith(query))
    addWhere((_, emoji) => hasKeyword(emoji, keyword => keyword.startsWith(query)))
    addWhere(name => name.includes(query))
    addWhere((_, emoji) => hasKeyword(emoji, keyword => keyword.includes(query)))
  }
  return [...found]
}
