import type { Note } from '../records/note'
import type { UserDetailed } from '../records/user'
import type { Paging } from './paging'

export interface SearchEndpoints {
  /** the people of the instance */
  'users': { params: { limit?: number, sort?: '+follower', state?: 'alive', origin?: 'local' }, result: UserDetailed[] }
  'notes/search': { params: Paging & { query?: string, channelId?: string }, result: Note[] }
  'notes/search-by-tag': { params: Paging & { tag: string }, result: Note[] }
  /** open polls that somebody may still like to vote in */
  'notes/polls/recommendation': { params: Paging, result: Note[] }
}
