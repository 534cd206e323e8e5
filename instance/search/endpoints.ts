/*
 * Finds people and public notes in the database of the instance. The note endpoints each hand
 * notesPage a condition, which starts with isFindable and adds their own, and leave the paging to
 * it. The list of people filters, sorts by followers and cuts to the limit by itself.
 */
import type { Answers } from '../endpoint'
import type { StoredNote } from '../notes/records'
import type { SearchEndpoints } from '@/core/api/endpoints/search'
import { visitor } from '../endpoint'
import { oneOf, optional, paged, text, wholeFrom } from '../parameters'
import { notesPage } from '../timelines/timelines'
import { userDetailed } from '../users/profiles'

/**
 * Knows nothing of who asks, so people don't find their own non-public notes this way either.
 */
const isFindable = ({ visibility, deletedAt }: StoredNote) => visibility === 'public' && !deletedAt

export const endpoints: Answers<SearchEndpoints> = {
  'users': visitor({ limit: optional(wholeFrom(1, 100)), sort: optional(oneOf(['+follower'])), state: optional(oneOf(['alive'])), origin: optional(oneOf(['local'])) }, ({ limit = 10, origin }, { me, ...world }) =>
    world.db.people
      .filter(person => !person.isSuspended && person.isExplorable && (!origin || person.host === null))
      .map(person => userDetailed(world, person, me))
      .sort((a, b) => b.followersCount - a.followersCount)
      .slice(0, limit)),

  'notes/search': visitor({ ...paged, query: optional(text), channelId: optional(text) }, ({ query = '', channelId, ...paging }, { me, ...world }) => {
    // "Foo  bar" becomes foo and bar, which must both occur, in any order and even inside longer
    // words. A blank query gives no words, and since `every` holds for an empty list, the length
    // is checked too.
    const words = query.toLowerCase().split(/\s+/).filter(Boolean)
    return notesPage(world, me, paging, note => isFindable(note)
      && (!channelId || note.channelId === channelId)
      && words.length > 0
      && words.every(word => `${note.cw ?? ''} ${note.text ?? ''}`.toLowerCase().includes(word)))
  }),

  'notes/search-by-tag': visitor({ ...paged, tag: text }, ({ tag, ...paging }, { me, ...world }) => {
    const wanted = tag.toLowerCase()
    return notesPage(world, me, paging, note => isFindable(note) && note.tags.includes(wanted))
  }),

  'notes/polls/recommendation': visitor(paged, (paging, { me, ...world }) =>
    notesPage(world, me, paging, note => isFindable(note)
      && note.poll !== null
      && note.userId !== me?.id
      && !(note.poll.expiresAt && Date.parse(note.poll.expiresAt) < Date.now())
      && !note.poll.choices.some(({ voterIds }) => me && voterIds.includes(me.id)))),
}
