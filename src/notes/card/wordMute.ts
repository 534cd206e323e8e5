import type { MuteRule } from '@/core/api/records/account'
import type { Note } from '@/core/api/records/note'

/** Whether the reader muted words that stand in the note's warning or text. Nobody mutes themselves. */
export function checkWordMute(
  note: Pick<Note, 'userId' | 'cw' | 'text'>,
  account: { id: string } | null | undefined,
  mutedWords: readonly MuteRule[],
): boolean {
  if (!mutedWords.length || note.userId === account?.id)
    return false
  const subject = `${note.cw ?? ''}\n${note.text ?? ''}`.trim()
  return subject !== '' && mutedWords.some(entry => matches(subject, entry))
}

function matches(subject: string, entry: MuteRule): boolean {
  if (typeof entry === 'string')
    return patternOf(entry)?.test(subject) ?? false
  const words = entry.filter(word => word !== '')
  return words.length > 0 && words.every(word => subject.includes(word))
}

// Each card asks for the same few patterns.
const patterns = new Map<string, RegExp | undefined>()

function patternOf(entry: string): RegExp | undefined {
  if (!patterns.has(entry))
    patterns.set(entry, compile(entry))
  const pattern = patterns.get(entry)
  // With the flags g and y a pattern goes on where its last match ended.
  if (pattern)
    pattern.lastIndex = 0
  return pattern
}

function compile(entry: string): RegExp | undefined {
  try {
    return expressionOf(entry)
  }
  catch {
    return undefined
  }
}

/** Reads a line such as `/cat/i`; one of words has no expression. Throws when it has the form of one and is none. */
export function expressionOf(line: string): RegExp | undefined {
  const end = line.lastIndexOf('/')
  return line.startsWith('/') && end >= 2 ? new RegExp(line.slice(1, end), line.slice(end + 1)) : undefined
}
