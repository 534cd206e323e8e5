import type { EmojiEntry } from './emojiEntries'
import type { FoundList } from './search'
import type { Suggestion } from './suggestions'
import type { UserLite } from '@/core/api/records/user'
import { shownImageUrl } from '@/core/instance/mediaProxy'
import { $store } from '@/core/stores/preferences'
import { formatAcct } from '@/core/text/acct'
import { i18n } from '@/locales/i18n'

export interface SuggestionRow {
  key: string
  /** what it puts into the text; without one it leads to a search for people */
  suggestion?: Suggestion
  user?: UserLite
  picture?: string
  /** an emoji that the system draws */
  glyph?: string
  /** in three pieces, with what was typed in the middle */
  name?: readonly [string, string, string]
  detail?: string
}

/** What was found, as it is listed. */
export function suggestionRows(list: FoundList): SuggestionRow[] {
  switch (list.type) {
    case 'user':
      return [
        ...list.items.map(user => ({ key: user.id, suggestion: { type: 'user', value: user }, user, detail: `@${formatAcct(user)}` } as const)),
        { key: 'others', name: [i18n.ts.selectUser, '', ''] },
      ]
    case 'emoji':
      return list.items.map(entry => ({
        key: entry.emoji,
        suggestion: { type: 'emoji', value: entry.emoji },
        ...$store.state.useOsNativeEmojis && !entry.isCustomEmoji ? { glyph: entry.emoji } : { picture: pictureOf(entry) },
        name: piecesOf(entry.name, list.query),
        detail: entry.aliasOf && `(${entry.aliasOf})`,
      }))
    default:
      return list.items.map(value => ({ key: value, suggestion: { type: list.type, value }, name: [value, '', ''] }))
  }
}

function pictureOf({ url, isCustomEmoji }: EmojiEntry) {
  return isCustomEmoji ? shownImageUrl(url) : url
}

function piecesOf(name: string, typed: string | null): [string, string, string] {
  if (!typed || !name.includes(typed))
    return [name, '', '']
  const start = name.indexOf(typed)
  return [name.slice(0, start), typed, name.slice(start + typed.length)]
}
