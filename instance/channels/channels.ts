/*
 * Stores channels with their follows and roles, and builds from them what a reader is shown.
 * Follows and roles are rows of their own that point to a channel and a person by id, so the lists
 * and counts in a view are worked out anew at each call of channelFor. The two require functions
 * turn an id into the stored channel or refuse, and the one for writing also checks that the
 * channel is open to the author.
 */
import type { Database } from '../database'
import type { Person } from '../users/records'
import type { World } from '../world'
import type { Channel } from '@/core/api/records/channel'
import { fileFor } from '../drive/fileView'
import { fail } from '../errors'
import { noteFor } from '../notes/noteView'
import { Table } from '../table'
import { userLite } from '../users/people'

export interface StoredChannel extends Pick<Channel, 'id' | 'name' | 'description' | 'bannerId' | 'isArchived'> {
  ownerId: string
  pinnedNoteIds: string[]
}

interface OfChannel {
  id: string
  channelId: string
  userId: string
}

export function tables() {
  return {
    channels: new Table<StoredChannel>(),
    channelFollows: new Table<OfChannel>(),
    channelRoles: new Table<OfChannel & { role: 'admin' | 'moderator' | 'banned' }>(),
  }
}

/**
 * An id without a person behind it is dropped. Callers look for somebody in the result with
 * includes, which compares objects and not ids, so they must pass the very object that the table
 * of people gives.
 */
export function peopleWithRole({ db }: Pick<World, 'db'>, channelId: string, role: 'admin' | 'moderator' | 'banned'): Person[] {
  return db.channelRoles
    .filter(given => given.channelId === channelId && given.role === role)
    .flatMap(({ userId }) => db.people.get(userId) ?? [])
}

/**
 * For a visitor `me?.id` is undefined, which equals no stored userId, so the answer is false.
 */
export function isFollowingChannel(db: Database, channelId: string, me: Person | null): boolean {
  return db.channelFollows.find(follow => follow.channelId === channelId && follow.userId === me?.id) !== undefined
}

export function notesOfChannel(db: Database, channelId: string) {
  return db.notes.filter(note => note.channelId === channelId && !note.deletedAt)
}

/** A channel as `me` sees it. */
export function channelFor(world: World, channel: StoredChannel, me: Person | null): Channel {
  const { db } = world
  const { id, name, description, bannerId, isArchived, ownerId, pinnedNoteIds } = channel
  // The view takes lastNotedAt from the last of these, which relies on the table keeping notes in
  // the order they were written.
  const notes = notesOfChannel(db, id)
  // If the file can't be found, the view gives null for both bannerId and bannerUrl, though the
  // channel keeps its id.
  const banner = db.files.get(bannerId)
  // Followers and authors together, each counted once: two followers, one of whom wrote three
  // notes, make 2.
  const participants = new Set([...db.channelFollows.filter(({ channelId }) => channelId === id), ...notes].map(({ userId }) => userId))
  return {
    id,
    name,
    description,
    bannerId: banner ? bannerId : null,
    bannerUrl: banner ? fileFor(world, banner).url : null,
    userId: ownerId,
    admins: peopleWithRole(world, id, 'admin').map(person => userLite(world, person)),
    usersCount: participants.size,
    notesCount: notes.length,
    lastNotedAt: notes.at(-1)?.createdAt ?? null,
    isFollowing: isFollowingChannel(db, id, me),
    isArchived,
    pinnedNotes: pinnedNoteIds.flatMap((noteId) => {
      // A pinned note that `me` can't see, or that was deleted, is left out of the view; its id
      // stays in the channel.
      const note = noteFor(world, noteId, me)
      return note && !note.deletedAt ? [note] : []
    }),
  }
}

export function requireChannel(db: Database, channelId: string): StoredChannel {
  return db.channels.get(channelId) ?? fail('INVALID_PARAM', { param: 'channelId' })
}

/** The channel that somebody wants to write in. */
export function requireOpenChannel(db: Database, channelId: string, author: Person): StoredChannel {
  const channel = requireChannel(db, channelId)
  // Checked before the ban, so somebody banned from an archived channel hears CHANNEL_ARCHIVED.
  if (channel.isArchived)
    fail('CHANNEL_ARCHIVED')
  if (peopleWithRole({ db }, channelId, 'banned').includes(author))
    fail('BANNED_FROM_CHANNEL')
  return channel
}
