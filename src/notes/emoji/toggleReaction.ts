import type { Note } from '@/core/api/records/note'
import { $i } from '@/core/account/account'
import { apiRequest } from '@/core/api/request'
import { showError } from '@/core/popups/dialogs'

/** Custom emoji of other instances can't be given from here; the own ones are listed as `:name@.:`. */
export function canToggleReaction(reaction: string): boolean {
  return $i !== null && !/@\w/.test(reaction)
}

/** Notes whose reaction is changing: a second press would only be refused. */
const changing = new Set<string>()

/**
 * Takes the own reaction back, or puts this one in its place.
 * Counts don't change here: they follow the server's event, on every device alike.
 */
export async function toggleReaction({ id: noteId, myReaction }: Note, reaction: string): Promise<void> {
  if (changing.has(noteId))
    return
  changing.add(noteId)
  try {
    if (myReaction != null)
      await apiRequest('notes/reactions/delete', { noteId })
    if (myReaction !== reaction)
      await apiRequest('notes/reactions/create', { noteId, reaction })
  }
  catch (error) {
    showError(error)
  }
  changing.delete(noteId)
}
