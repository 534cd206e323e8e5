import type { Note } from '../records/note'
import type { UserDetailed } from '../records/user'
import type { Page } from './paging'

export interface SearchEndpoints {
  /** the people of the instance */
  'users': { params: { limit?: number, sort?: '+follower', state?: 'alive', origin?: 'local' }, result: UserDetailed[] }
  'notes/search': { params: Page & { query?: string, channelId?: string }, result: Note[] }
  'notes/search-by-tag': { params: Page & { tag: string }, result: Note[] }
  /** open polls that somebody may still like to vote in */
  'notes/polls/recommendation': { params: Page, result: Note[] }
}
