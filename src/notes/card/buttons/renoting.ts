import type { Note } from '@/core/api/records/note'
import { $i } from '@/core/account/account'

/** Whether the note may be passed on: a narrower one only by its author. */
export function canRenote(note: Note): boolean {
  return note.visibility === 'public' || note.visibility === 'home' || note.userId === $i?.id
}
