import type { Note } from '../records/note'
import type { Page } from './paging'

/** The other form that a paged list may take. */
export interface NotesAnswer {
  notes: Note[]
  hasMore: boolean
}

/** A point in time (milliseconds since 1970) from which a timeline is read backwards. */
interface Until {
  untilDate?: number
}

export interface TimelineEndpoints {
  'notes/timeline': { params: Page & Until, result: Note[] }
  'notes/local-timeline': { params: Page & Until, result: Note[] }
  'notes/recommended-timeline': { params: Page & Until, result: NotesAnswer }
  /** the timeline that people know as "Social" */
  'pruffs/recommended-timeline': { params: Page & Until, result: Note[] }
  'notes/global-timeline': { params: Page & Until, result: Note[] }
  'notes/featured': { params: Page, result: Note[] }
  'notes/mentions': { params: Page & { visibility?: 'specified' }, result: Note[] }
  'notes/user-list-timeline': { params: Page & Until & { listId: string }, result: Note[] }
  'antennas/notes': { params: Page & Until & { antennaId: string }, result: Note[] }
  'channels/timeline': { params: Page & Until & { channelId: string }, result: Note[] }
}
