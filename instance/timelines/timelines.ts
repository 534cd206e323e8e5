import type { Database } from '../database'
import type { StoredNote } from '../notes/records'
import type { Person } from '../users/records'
import type { World } from '../world'
import type { Paging } from '@/core/api/endpoints/paging'
import type { Note } from '@/core/api/records/note'
import type { ChannelEvents, ChannelName } from '@/core/api/streamChannels'
import { setFlagsFromString } from 'node:v8'
import { checkWordMute } from '@/notes/card/wordMute'
import { caughtBy } from '../antennas/antennas'
import { isMuting } from '../following/relations'
import { isListed, noteFor } from '../notes/noteView'
import { page } from '../paging'

// People mute words by patterns of their own. One that tries without end must not stop everybody.
setFlagsFromString('--enable-experimental-regexp-engine-on-excessive-backtracks')

type IsWanted = (note: StoredNote) => boolean
type Given = { [name in 'antennaId' | 'channelId' | 'listId']?: string }
type TimelineChannel = { [C in ChannelName]: ChannelEvents<C> extends { note: Note } ? C : never }[ChannelName]

/** What everybody may read, unless its author is silenced, or the instance has no such timeline. The staff keeps all of them. */
function publicNotes({ db, meta }: World, me: Person | null, switchedOff: 'disableLocalTimeline' | 'disableRecommendedTimeline' | 'disableGlobalTimeline', isWanted: IsWanted): IsWanted {
  if (meta[switchedOff] && !me?.isAdmin && !me?.isModerator)
    return () => false
  return note => note.visibility === 'public' && !note.channelId && !db.people.get(note.userId)?.isSilenced && isWanted(note)
}

/** What each timeline shows. Lists and live notes go by the same rules. */
export const timelines: Record<TimelineChannel, (world: World, me: Person | null, given?: Given) => IsWanted> = {
  homeTimeline: ({ db }, me) => {
    const shown = new Set([me?.id, ...db.follows.filter(({ fromId }) => fromId === me?.id).map(({ toId }) => toId)])
    return note => shown.has(note.userId) && !note.channelId
  },
  localTimeline: (world, me) => publicNotes(world, me, 'disableLocalTimeline', note => world.db.people.get(note.userId)?.host === null),
  recommendedTimeline: (world, me) => publicNotes(world, me, 'disableRecommendedTimeline', note => !note.replyId),
  hybridTimeline: (world, me) => {
    const isHome = timelines.homeTimeline(world, me)
    const isLocal = timelines.localTimeline(world, me)
    return note => isHome(note) || isLocal(note)
  },
  globalTimeline: (world, me) => publicNotes(world, me, 'disableGlobalTimeline', () => true),
  antenna: ({ db }, me, given) => {
    const antenna = db.antennas.get(given?.antennaId)
    return antenna && antenna.ownerId === me?.id ? caughtBy(db, antenna) : () => false
  },
  channel: (_world, _me, given) => note => note.channelId !== null && note.channelId === given?.channelId,
  userList: ({ db }, me, given) => {
    const list = db.lists.get(given?.listId)
    return note => list !== undefined && list.ownerId === me?.id && list.userIds.includes(note.userId) && !note.channelId
  },
}

/** Muting an instance also hides echoes of its notes and replies to its people. */
function isOfMutedInstance({ people, notes }: Database, { userId, renoteId, replyId }: StoredNote, me: Person | null): boolean {
  const muted = me?.mutedInstances ?? []
  return muted.length > 0 && [userId, notes.get(renoteId)?.userId, notes.get(replyId)?.userId]
    .some(id => muted.includes(people.get(id)?.host ?? ''))
}

/** A page of the notes that `isWanted` and `me` may see, as `me` sees them. */
export function notesPage(world: World, me: Person | null, paging: Paging & { untilDate?: number }, isWanted: IsWanted): Note[] {
  const { db } = world
  const { untilDate } = paging
  const until = untilDate ? new Date(untilDate).toISOString() : null
  const muted = new Set(db.mutes.filter(({ fromId }) => fromId === me?.id).map(({ toId }) => toId).filter(id => isMuting(db, me!.id, id)))
  return page(db.notes, paging, note =>
    isWanted(note) && !muted.has(note.userId) && !checkWordMute(note, me, me?.mutedWords ?? []) && !isOfMutedInstance(db, note, me) && (until === null || note.createdAt <= until) && isListed(db, note, me))
    .flatMap(note => noteFor(world, note.id, me) ?? [])
}

/** Shows a new note on every open timeline that lists it, its author's too. */
export function announceNote(world: World, note: StoredNote) {
  const { db, stream } = world
  for (const { channel, params, me, send } of stream.openChannels(...Object.keys(timelines) as TimelineChannel[])) {
    if (me && (isMuting(db, me.id, note.userId) || checkWordMute(note, me, me.mutedWords) || isOfMutedInstance(db, note, me)))
      continue
    if (timelines[channel](world, me, params as Given)(note) && isListed(db, note, me))
      send('note', noteFor(world, note.id, me)!)
  }
}
