/*
 * Types the calls that add, remove and list the reactions to a note; removing takes the note's id
 * without a reaction.
 */
import type { NoteReaction } from '../records/note'
import type { Paging } from './paging'

export interface ReactionEndpoints {
  'notes/reactions/create': { params: { noteId: string, reaction: string }, result: void }
  'notes/reactions/delete': { params: { noteId: string }, result: void }
  'notes/reactions': { params: { noteId: string, type?: string, _cacheKey_?: number | string } & Paging, result: NoteReaction[] }
}
