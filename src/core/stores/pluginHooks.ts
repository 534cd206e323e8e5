import type { Note } from '../api/records/note'
import type { UserLite } from '../api/records/user'

// The points at which plugins extend the client. Entries stay until the page reloads.

export interface PostFormAction {
  title: string
  handler: (form: { text: string }, update: (name: string, value: unknown) => void) => void
}

export interface UserAction {
  title: string
  handler: (user: UserLite) => void
}

export interface NoteAction {
  title: string
  handler: (note: Note) => void
}

/** Rewrites a note before it is shown. */
export interface NoteViewInterruptor {
  handler: (note: Note) => Promise<Note>
}

/** Rewrites what is sent to `notes/create`. */
export interface NotePostInterruptor {
  handler: (body: Record<string, unknown>) => Promise<Record<string, unknown>>
}

export const postFormActions: PostFormAction[] = []
export const userActions: UserAction[] = []
export const noteActions: NoteAction[] = []
export const noteViewInterruptors: NoteViewInterruptor[] = []
export const notePostInterruptors: NotePostInterruptor[] = []
