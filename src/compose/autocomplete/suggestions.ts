import type { UserLite } from '@/core/api/records/user'
import { mentionOf } from '../noteContent'

/** What can be suggested while a text is typed, and the value that is chosen of each kind. */
interface SuggestionValues {
  user: Pick<UserLite, 'username' | 'host'>
  hashtag: string
  /** a Unicode emoji, or a custom emoji's name between colons */
  emoji: string
  /** a markup function */
  ofmTag: string
}

export type SuggestionType = keyof SuggestionValues

export type Suggestion = { [T in SuggestionType]: { type: T, value: SuggestionValues[T] } }[SuggestionType]

export interface SuggestionQuery {
  type: SuggestionType
  /** null: nothing typed after the sign yet */
  query: string | null
}

const signs: Record<SuggestionType, string> = { user: '@', hashtag: '#', emoji: ':', ofmTag: '$' }

/** Finds what is being typed at the end of a text, if suggestions may help with it. */
export function findQuery(textBeforeCaret: string): SuggestionQuery | null {
  const line = textBeforeCaret.slice(textBeforeCaret.lastIndexOf('\n') + 1)
  const afterLast = (type: SuggestionType) => {
    const index = line.lastIndexOf(signs[type])
    return index < 0 ? null : line.slice(index + 1)
  }
  const word = (type: SuggestionType) => {
    const text = afterLast(type)
    return text === null || /\s/.test(text) ? null : text
  }

  const username = afterLast('user')
  if (username !== null && /^\w*$/.test(username))
    return { type: 'user', query: username || null }
  const hashtag = word('hashtag')
  if (hashtag !== null)
    return { type: 'hashtag', query: hashtag }
  // A colon that ends a complete emoji code begins no other.
  const emoji = line.split(/:[\w+-]+:/).at(-1)!.includes(':') ? word('emoji') : null
  if (emoji !== null)
    return { type: 'emoji', query: emoji }
  const ofmTag = word('ofmTag')
  return ofmTag === null ? null : { type: 'ofmTag', query: ofmTag.replace('[', '') }
}

interface Completion {
  /** where the replaced text begins */
  start: number
  text: string
  /** of the caret, in the inserted text */
  caret: number
}

/** What a chosen suggestion puts in the place of what was typed before the caret. */
export function completionOf(suggestion: Suggestion, textBeforeCaret: string): Completion {
  const start = textBeforeCaret.lastIndexOf(signs[suggestion.type])
  const text = textOf(suggestion)
  return { start, text, caret: suggestion.type === 'ofmTag' ? text.length - 1 : text.length }
}

function textOf({ type, value }: Suggestion): string {
  switch (type) {
    case 'user': return `${mentionOf(value)} `
    case 'hashtag': return `#${value} `
    case 'emoji': return value
    case 'ofmTag': return `$[${value} ]`
  }
}
