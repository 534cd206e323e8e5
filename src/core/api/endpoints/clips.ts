import type { Clip } from '../records/collections'
import type { Note } from '../records/note'
import type { None, Page } from './paging'

export interface ClipEndpoints {
  'clips/list': { params: None | Page, result: Clip[] }
  'clips/create': { params: { name: string, description?: string | null, isPublic?: boolean }, result: Clip }
  'clips/add-note': { params: { clipId: string, noteId: string }, result: void }
  'clips/remove-note': { params: { clipId: string, noteId: string }, result: void }
  'clips/notes': { params: Page & { clipId: string }, result: Note[] }
  /** the public clips that hold a note */
  'notes/clips': { params: Page & { noteId: string }, result: Clip[] }
}
