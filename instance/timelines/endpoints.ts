/*
 * Answers the requests for timelines, featured notes and mentions. Most go through list, which
 * takes the rule of the named timeline, lets notesPage fetch what the caller may see, and marks
 * recommended notes. A few add a step: a promoted note, a look ahead for more, or a check of who
 * owns the list or antenna. Some reads also write, as antennas and mentions are marked read on the
 * way.
 */
import type { Answers, Context } from '../endpoint'
import type { Paging } from '@/core/api/endpoints/paging'
import type { TimelineEndpoints } from '@/core/api/endpoints/timelines'
import type { Note } from '@/core/api/records/note'
import { markAntennaRead, ownAntenna } from '../antennas/antennas'
import { member, visitor } from '../endpoint'
import { fail } from '../errors'
import { markNotesRead } from '../notes/notes'
import { noteFor } from '../notes/noteView'
import { oneOf, optional, paged, text, time } from '../parameters'
import { notesPage, timelines as rules } from './timelines'

type Source = keyof typeof rules

/** a page from a moment backwards */
const dated = { ...paged, untilDate: optional(time) }

export const endpoints: Answers<TimelineEndpoints> = {
  'notes/timeline': member(dated, (params, world) => {
    const notes = list('homeTimeline')(params, world)
    // Only the newest page gets a promotion; going further by id or offset gives the plain notes.
    // An offset of 0 counts as the newest page.
    return params.untilId || params.sinceId || params.offset ? notes : withPromotion(world, notes)
  }),
  'notes/local-timeline': visitor(dated, list('localTimeline')),
  'pruffs/recommended-timeline': member(dated, list('hybridTimeline')),
  'notes/global-timeline': visitor(dated, list('globalTimeline')),
  'channels/timeline': visitor({ ...dated, channelId: text }, list('channel')),

  'notes/recommended-timeline': visitor(dated, (paging, world) => {
    const { limit = 10 } = paging
    // One note more than asked shows whether there are others: for a limit of 10, 11 are fetched,
    // and an eleventh makes hasMore true but isn't sent.
    const found = list('recommendedTimeline')({ ...paging, limit: limit + 1 }, world)
    return { notes: found.slice(0, limit), hasMore: found.length > limit }
  }),

  'notes/user-list-timeline': member({ ...dated, listId: text }, (params, world) =>
    world.db.lists.get(params.listId)?.ownerId === world.me.id ? list('userList')(params, world) : fail('INVALID_PARAM', { param: 'listId' })),
  'antennas/notes': member({ ...dated, antennaId: text }, (params, world) => {
    // ownAntenna is asked before anything is marked, so only the caller's own antenna gets that
    // far.
    markAntennaRead(world, world.me, ownAntenna(world.db, world.me, params.antennaId).id)
    return list('antenna')(params, world)
  }),

  // What people reacted to and echoed lately, the liveliest first.
  'notes/featured': visitor(paged, ({ limit = 10, offset = 0 }, { me, ...world }) => {
    const isFeatured = rules.globalTimeline(world, me)
    // 3 reactions, 2 renotes and 1 reply give 3 + 4 + 1 = 8. The note must be in the database,
    // which holds for those that notesPage returns.
    const weight = (id: string) => {
      const { reactions, renoteCount, repliesCount } = world.db.notes.get(id)!
      return reactions.length + 2 * renoteCount + repliesCount
    }
    // Ranking needs all candidates at once, so up to 100 notes are fetched first and the caller's
    // limit and offset are applied after sorting. Notes that nobody has answered weigh 0 and drop
    // out.
    return notesPage(world, me, { limit: 100 }, note => isFeatured(note) && note.replyId === null && weight(note.id) > 0)
      .sort((a, b) => weight(b.id) - weight(a.id))
      .slice(offset, offset + limit)
  }),

  'notes/mentions': member({ ...paged, visibility: optional(oneOf(['specified'])) }, ({ visibility, ...paging }, { me, ...world }) => {
    const found = notesPage(world, me, paging, note =>
      note.userId !== me.id
      && (note.mentionedUserIds.includes(me.id) || note.visibleUserIds.includes(me.id))
      && (!visibility || note.visibility === visibility))
    const shown = new Set(found.map(({ id }) => id))
    // Only the mentions on this page are marked, so older ones stay unread until they are fetched.
    // It happens before noteFor builds the answer.
    markNotesRead(world, ({ userId, noteId }) => userId === me.id && shown.has(noteId))
    return found.map(({ id }) => noteFor(world, id, me)!)
  }),
}

/**
 * The rule is made anew for each request, since it depends on the caller and on the ids in params.
 * The returned function has the form that member and visitor take.
 */
function list(source: Source) {
  return (params: Paging & { untilDate?: number, listId?: string, antennaId?: string, channelId?: string }, { me, ...world }: Context) =>
    notesPage(world, me, params, rules[source](world, me, params)).map(note => withMark(world, note))
}

/** Says of a note that it's recommended, and how. */
function withMark({ db }: Pick<Context, 'db'>, note: Note): Note {
  // The mark goes on a copy, so the note that came in isn't changed.
  switch (db.notes.get(note.id)?.recommendedAs) {
    case 'featured':
      return { ...note, _featuredId_: note.id }
    case 'exploration':
      return { ...note, source: 'exploration' }
    default:
      return note
  }
}

const placeOfPromotion = 3

/** Puts a promoted note that `me` hasn't put away among the newest. */
function withPromotion({ me, ...world }: Context, notes: Note[]): Note[] {
  // Takes the first promotion in stored order that is still running and that the caller hasn't
  // read; without an account there is none.
  const promotion = world.db.promotions.find(({ expiresAt, readBy }) => expiresAt > Date.now() && me !== null && !readBy.includes(me.id))
  const note = promotion && noteFor(world, promotion.noteId, me)
  // The page keeps its length: of 10 notes the first 3 stay, the promoted one comes fourth and the
  // last falls off. With 3 notes or fewer the cut removes the promotion itself.
  return note && !note.deletedAt ? notes.toSpliced(placeOfPromotion, 0, { ...note, _prId_: promotion.id }).slice(0, notes.length) : notes
}
