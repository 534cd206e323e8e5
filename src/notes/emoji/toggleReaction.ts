import type { Note } from '@/core/api/records/note'
import { $i } from '@/core/account/account'
import { apiRequest } from '@/core/api/request'
import { showNoteError } from '../card/live/showNoteError'

/** Custom emoji of other instances can't be given from here; the own ones are listed as `:name@.:`. */
export function canToggleReaction(reaction: string): boolean {
  return $i !== null && !/@\w/.test(reaction)
}

interface ReactionChange {
  pressed: string
  /** the own reaction once it's done */
  outcome: Promise<string | null>
}

/** By note, while the server hasn't answered. */
const changes = new Map<string, ReactionChange>()

/**
 * Takes the own reaction back, or puts this one in its place. Whoever presses the same twice means it once; another one
 * follows when the server has answered.
 * Counts don't change here: they follow the server's event, on every device alike (`useNoteCapture`).
 */
export async function toggleReaction({ id: noteId, myReaction = null }: Note, reaction: string): Promise<void> {
  const earlier = changes.get(noteId)
  if (earlier?.pressed === reaction)
    return
  const change = { pressed: reaction, outcome: send(noteId, reaction, earlier?.outcome ?? myReaction) }
  changes.set(noteId, change)
  await change.outcome
  if (changes.get(noteId) === change)
    changes.delete(noteId)
}

async function send(noteId: string, reaction: string, earlier: Promise<string | null> | string | null): Promise<string | null> {
  let own = await earlier
  const isTakenBack = own === reaction
  try {
    if (own !== null) {
      await apiRequest('notes/reactions/delete', { noteId })
      own = null
    }
    if (!isTakenBack) {
      await apiRequest('notes/reactions/create', { noteId, reaction })
      own = reaction
    }
  }
  catch (error) {
    showNoteError(noteId, error)
  }
  return own
}
