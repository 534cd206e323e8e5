import type { Note } from '@/core/api/records/note'
import type { UserLite } from '@/core/api/records/user'
import { shallowReactive } from 'vue'

// The points at which plugins extend the client. Entries stay until the page reloads. Plugins start after the first
// screen, so whatever is shown follows these lists.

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

/** Rewrites a note before it is shown. A plugin that fails gives it back as it was. */
export interface NoteViewInterruptor {
  handler: (note: Note) => Promise<Note>
}

/** Rewrites what is sent to `notes/create`. A plugin that fails gives it back as it was. */
export interface NotePostInterruptor {
  handler: <Body extends object>(body: Body) => Promise<Body>
}

export const postFormActions: PostFormAction[] = shallowReactive([])
export const userActions: UserAction[] = shallowReactive([])
export const noteActions: NoteAction[] = shallowReactive([])
export const noteViewInterruptors: NoteViewInterruptor[] = shallowReactive([])
export const notePostInterruptors: NotePostInterruptor[] = shallowReactive([])
