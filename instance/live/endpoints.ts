/*
 * Keeps live streams, their moderators and their chat, and passes chat changes on to the windows
 * open at a stream. Requests name a stream by id, which requireStream looks up and ownStream also
 * ties to its owner. Stored rows are turned into client records by streamFor and messageFor, which
 * work out viewers, users and times when asked. Chat changes are stored first and sent to the
 * windows afterwards.
 */
import type { Answers } from '../endpoint'
import type { Person } from '../users/records'
import type { World } from '../world'
import type { LiveEndpoints } from '@/core/api/endpoints/live'
import type { LiveStream, StreamChatMessage, StreamModerator } from '@/core/api/records/live'
import { randomText } from '../account/credentials'
import { member, visitor } from '../endpoint'
import { fail } from '../errors'
import { newId, timeOfId } from '../ids'
import { requireNote } from '../notes/noteView'
import { page } from '../paging'
import { shortText, text, wholeFrom, yesOrNo } from '../parameters'
import { Table } from '../table'
import { findPerson, userLite } from '../users/people'
import { viewersOf, windowsAt } from './liveChannels'

interface StoredStream extends Pick<LiveStream, 'id' | 'title' | 'isActive' | 'playbackId'> {
  userId: string
  key: string
}

/**
 * Creation times aren't stored but read out of the id with timeOfId, so ids of these rows have to
 * come from newId.
 */
interface OfStream {
  id: string
  streamId: string
  userId: string
}

export function tables() {
  return {
    liveStreams: new Table<StoredStream>(),
    streamMessages: new Table<OfStream & { text: string }>(),
    streamModerators: new Table<OfStream & { assignedBy: string }>(),
  }
}

export const endpoints: Answers<LiveEndpoints> = {
  'live/create': member({ title: shortText, autoPost: yesOrNo }, ({ title }, { me, ...world }) => {
    const stream = world.db.liveStreams.add({ id: newId(), title, isActive: false, playbackId: randomText(8), userId: me.id, key: randomText() })
    return { ...streamFor(world, stream), streamKey: stream.key, streamUrl: `${world.url.replace(/^http/, 'rtmp')}/app` }
  }),
  'live/get': visitor({ userId: text }, ({ userId }, world) => {
    const theirs = world.db.liveStreams.filter(stream => stream.userId === userId)
    // An active stream wins even over later ones; with none active it is the last in the table,
    // and null for somebody who never had any.
    const latest = theirs.find(({ isActive }) => isActive) ?? theirs.at(-1)
    return latest ? streamFor(world, latest) : null
  }),
  'live/add-note': member({ noteInput: text }, ({ noteInput }, { me, ...world }) => {
    // Takes an address or a bare id: /notes/abc gives abc, and a text without a slash stays whole.
    // Splitting gives at least one part, hence the assertion.
    requireNote(world, noteInput.split('/').at(-1)!, me)
  }),

  'live/moderators/list': member({ streamId: text }, ({ streamId }, { me, ...world }) => {
    // Makes an unknown stream fail instead of looking like one without moderators.
    requireStream(world, streamId)
    return world.db.streamModerators.filter(entry => entry.streamId === streamId).map(({ id, userId, assignedBy }): StreamModerator => {
      const user = userLite(world, world.db.people.get(userId)!)
      return { id, userId, user, username: user.username, name: user.name, avatarUrl: user.avatarUrl, assignedBy, createdAt: timeOfId(id) }
    })
  }),
  'live/moderators/add': member({ streamId: text, username: text }, ({ streamId, username }, { me, ...world }) => {
    const { db } = world
    ownStream(world, me, streamId)
    const person = findPerson(db, username.replace(/^@/, '')) ?? fail('NO_SUCH_USER')
    // Being a moderator is per stream: the same person may be added to another stream, but not
    // twice to this one.
    if (db.streamModerators.find(entry => entry.streamId === streamId && entry.userId === person.id))
      fail('ALREADY_DONE')
    const { id, userId, assignedBy } = db.streamModerators.add({ id: newId(), streamId, userId: person.id, assignedBy: me.id })
    return { id, userId, assignedBy, createdAt: timeOfId(id) }
  }),
  'live/moderators/remove': member({ streamId: text, moderatorId: text }, ({ streamId, moderatorId }, { me, ...world }) => {
    ownStream(world, me, streamId)
    if (!world.db.streamModerators.delete(moderatorId))
      fail('NO_SUCH_MODERATOR')
  }),

  'live-chat/messages': visitor({ streamId: text, limit: wholeFrom(1, 100) }, ({ streamId, limit }, world) =>
    page(world.db.streamMessages, { limit }, message => message.streamId === streamId).map(message => messageFor(world, message))),
  'live-chat/create': member({ streamId: text, text: shortText }, ({ streamId, text }, { me, ...world }) => {
    requireStream(world, streamId)
    // Trimming is only for the test; the text is stored with its spaces as typed.
    if (!text.trim())
      fail('INVALID_PARAM', { param: 'text' })
    // The view is built once, after storing, and the same object goes to each window.
    const message = messageFor(world, world.db.streamMessages.add({ id: newId(), streamId, userId: me.id, text }))
    for (const { send } of windowsAt(world, 'streamChat', streamId))
      send('message', message)
  }),
  'live-chat/delete': member({ messageId: text }, ({ messageId }, { me, ...world }) => {
    const { db } = world
    // The stream's id is taken from the message before it is deleted, because the windows are
    // looked up by it afterwards.
    const { userId, streamId } = db.streamMessages.get(messageId) ?? fail('INVALID_PARAM', { param: 'messageId' })
    // Admins, moderators of the instance and the writer pass before the stream is looked up, so
    // they don't depend on its record. For others a stream that is gone fails here with
    // INVALID_PARAM; then its owner and its own moderators are allowed.
    const isAllowed = me.isAdmin || me.isModerator || userId === me.id || requireStream(world, streamId).userId === me.id
      || db.streamModerators.find(entry => entry.streamId === streamId && entry.userId === me.id)
    if (!isAllowed)
      fail('ACCESS_DENIED')
    db.streamMessages.delete(messageId)
    for (const { send } of windowsAt(world, 'streamChat', streamId))
      send('deleted', { messageId })
  }),
}

function requireStream({ db }: Pick<World, 'db'>, streamId: string): StoredStream {
  return db.liveStreams.get(streamId) ?? fail('INVALID_PARAM', { param: 'streamId' })
}

function ownStream(world: World, me: Person, streamId: string): StoredStream {
  const stream = requireStream(world, streamId)
  return stream.userId === me.id ? stream : fail('ACCESS_DENIED')
}

/**
 * Picks the fields one by one so that the key and the owner's id stay out of what is sent. Viewers
 * are asked for on each call, not stored.
 */
function streamFor(world: World, { id, title, isActive, playbackId }: StoredStream): LiveStream {
  return { id, title, isActive, playbackId, viewers: viewersOf(world, id) }
}

function messageFor(world: World, { id, userId, text }: OfStream & { text: string }): StreamChatMessage {
  // The assertion relies on the writer still being among the people for as long as the message is
  // kept.
  return { id, userId, text, user: userLite(world, world.db.people.get(userId)!), createdAt: timeOfId(id) }
}
