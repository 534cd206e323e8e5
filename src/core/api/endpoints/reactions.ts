import type { NoteReaction } from '../records/note'
import type { Page } from './paging'

export interface ReactionEndpoints {
  'notes/reactions/create': { params: { noteId: string, reaction: string }, result: void }
  'notes/reactions/delete': { params: { noteId: string }, result: void }
  'notes/reactions': { params: { noteId: string, type?: string, _cacheKey_?: number | string } & Page, result: NoteReaction[] }
}
