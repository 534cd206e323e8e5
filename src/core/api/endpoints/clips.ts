import type { Clip } from '../records/collections'
import type { Note } from '../records/note'
import type { None, Paging } from './paging'

/** What people decide about a clip. */
export interface ClipSettings { name: string, description: string | null, isPublic: boolean }

export interface ClipEndpoints {
  'clips/list': { params: None | Paging, result: Clip[] }
  /** the public ones, and those of one's own */
  'users/clips': { params: Paging & { userId: string }, result: Clip[] }
  'clips/show': { params: { clipId: string }, result: Clip }
  'clips/create': { params: Pick<ClipSettings, 'name'> & Partial<ClipSettings>, result: Clip }
  'clips/update': { params: { clipId: string } & ClipSettings, result: void }
  'clips/delete': { params: { clipId: string }, result: void }
  'clips/add-note': { params: { clipId: string, noteId: string }, result: void }
  'clips/remove-note': { params: { clipId: string, noteId: string }, result: void }
  'clips/notes': { params: Paging & { clipId: string }, result: Note[] }
  /** the public clips that hold a note */
  'notes/clips': { params: Paging & { noteId: string }, result: Clip[] }
}
