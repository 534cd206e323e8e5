import type { Note } from '../records/note'
import type { Paging } from './paging'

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
  'notes/timeline': { params: Paging & Until, result: Note[] }
  'notes/local-timeline': { params: Paging & Until, result: Note[] }
  'notes/recommended-timeline': { params: Paging & Until, result: NotesAnswer }
  /** the timeline that people know as "Social" */
  'pruffs/recommended-timeline': { params: Paging & Until, result: Note[] }
  'notes/global-timeline': { params: Paging & Until, result: Note[] }
  'notes/featured': { params: Paging, result: Note[] }
  'notes/mentions': { params: Paging & { visibility?: 'specified' }, result: Note[] }
  'notes/user-list-timeline': { params: Paging & Until & { listId: string }, result: Note[] }
  'antennas/notes': { params: Paging & Until & { antennaId: string }, result: Note[] }
  'channels/timeline': { params: Paging & Until & { channelId: string }, result: Note[] }
}
