/*
 * Turns a query into a list of one kind of suggestion. People and hashtags come from the server by
 * way of a cache in sessionStorage, emoji and markup functions from tables in the program. With
 * nothing typed yet, hashtags come from the history and emoji from those recently used, while
 * people get an empty list.
 */
import type { EmojiEntry } from './emojiEntries'
import type { SuggestionQuery, SuggestionType } from './suggestions'
import type { UserLite } from '@/core/api/records/user'
import { apiRequest } from '@/core/api/request'
import { $store } from '@/core/stores/preferences'
import { animatedOfmFunctions } from '@/notes/markup/animatedFunctions'
import { readHashtagHistory } from '../hashtagHistory'

interface Found {
  user: UserLite
  hashtag: string
  emoji: EmojiEntry
  ofmTag: string
}

/**
 * A union with one member for each kind, so that checking type also narrows items.
 */
export type FoundList = { [T in SuggestionType]: { type: T, query: string | null, items: readonly Found[T][] } }[SuggestionType]

export async function searchSuggestions({ type, query }: SuggestionQuery): Promise<FoundList> {
  switch (type) {
    case 'user':
      return { type, query, items: query ? await onceASession(`user:${query}`, () => apiRequest('users/search-by-username-and-host', { username: query, limit: 10, detail: false })) : [] }
    case 'hashtag':
      return { type, query, items: query ? await onceASession(`hashtag:${query}`, () => apiRequest('hashtags/search', { query, limit: 30 })) : readHashtagHistory() }
    case 'emoji': {
      // The table of all emoji is large.
      const { findEmojiEntry, searchEmojiEntries } = await import('./emojiDatabase')
      // Recent emoji that the database no longer holds give an empty array, which flatMap drops.
      return { type, query, items: query ? searchEmojiEntries(query) : $store.state.recentlyUsedEmojis.flatMap(emoji => findEmojiEntry(emoji) ?? []) }
    }
    case 'ofmTag':
      return { type, query, items: animatedOfmFunctions.filter(name => name.startsWith(query ?? '')) }
  }
}

const prefix = 'autocomplete:'
const mostKept = 50

/** Typing back and forth over the same letters asks the server once. */
async function onceASession<T>(query: string, ask: () => Promise<T>): Promise<T> {
  const known = sessionStorage.getItem(prefix + query)
  // An empty answer is stored as "[]", which is truthy, so it counts as known too.
  if (known)
    return JSON.parse(known)
  const answer = await ask()
  const kept = Object.keys(sessionStorage).filter(key => key.startsWith(prefix))
  // All kept answers go at once, and other keys of the tab stay untouched.
  if (kept.length >= mostKept)
    kept.forEach(key => sessionStorage.removeItem(key))
  try {
    sessionStorage.setItem(prefix + query, JSON.stringify(answer))
  }
  catch {
    // The storage is full: the next time asks again.
  }
  return answer
}
