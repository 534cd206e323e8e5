import type { Note } from '../records/note'
import type { UserDetailed } from '../records/user'
import type { NoteVisibility } from '../vocabularies'
import type { Paging } from './paging'

/** A poll as it is written: milliseconds, `expiresAt` since 1970 and `expiredAfter` from now. */
export interface PollBody {
  choices: string[]
  multiple: boolean
  expiresAt?: number | null
  expiredAfter?: number | null
}

/** What `notes/create` takes; other screens than the post form send only some of the fields. */
export interface NoteDraftBody {
  text?: string | null
  fileIds?: string[]
  replyId?: string
  renoteId?: string
  channelId?: string
  poll?: PollBody | null
  pruffoFor?: string | null
  cw?: string | null
  localOnly?: boolean
  visibility?: NoteVisibility
  visibleUserIds?: string[]
}

interface OfNote {
  noteId: string
}

export interface NoteEndpoints {
  'notes/show': { params: OfNote, result: Note }
  /** replies and quotes down to `depth` levels, one flat list, upper levels first */
  'notes/children': { params: OfNote & Paging & { depth?: number }, result: Note[] }
  /** the notes above this one, nearest first, without itself */
  'notes/conversation': { params: OfNote & Paging, result: Note[] }
  'notes/renotes': { params: OfNote & Paging, result: Note[] }
  'notes/state': { params: OfNote, result: { isFavorited: boolean, isWatching: boolean, isMutedThread: boolean } }
  'notes/translate': { params: OfNote & { targetLang: string }, result: { sourceLang: string, text: string } }

  'notes/create': { params: NoteDraftBody, result: { createdNote: Note } }
  'notes/delete': { params: OfNote, result: void }
  /** deletes the caller's echoes of the note */
  'notes/unrenote': { params: OfNote, result: void }
  'notes/polls/vote': { params: OfNote & { choice: number }, result: void }

  'notes/favorites/create': { params: OfNote, result: void }
  'notes/favorites/delete': { params: OfNote, result: void }
  'i/favorites': { params: Paging, result: { id: string, createdAt: string, note: Note }[] }
  'notes/watching/create': { params: OfNote, result: void }
  'notes/watching/delete': { params: OfNote, result: void }
  'notes/thread-muting/create': { params: OfNote, result: void }
  'notes/thread-muting/delete': { params: OfNote, result: void }
  'i/pin': { params: OfNote, result: void }
  'i/unpin': { params: OfNote, result: void }

  'promo/read': { params: OfNote, result: void }
  /** for moderators; `expiresAt` in milliseconds since 1970 */
  'admin/promo/create': { params: OfNote & { expiresAt: number }, result: void }
  /** finds the note or person behind an address of any instance */
  'ap/show': {
    params: { uri: string }
    result: { type: 'Note', object: Note } | { type: 'User', object: UserDetailed }
  }
}
