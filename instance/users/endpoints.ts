/*
 * Answers requests about people: showing and searching them, suggesting some, and paging through
 * their notes, reactions and follows. Most answers take the caller out of the context as me, which
 * is null for a visitor who is not signed in, and hand it on to the views, so that what comes back
 * depends on who asks. Rows are filtered and ordered first, and turned into views afterwards.
 * Follows and reactions have privacy settings of their own, which are checked before a row is
 * read.
 */
import type { Database } from '../database'
import type { Answers } from '../endpoint'
import type { Person } from './records'
import type { UserEndpoints } from '@/core/api/endpoints/users'
import { formatAcct } from '@/core/text/acct'
import { member, visitor } from '../endpoint'
import { fail } from '../errors'
import { isBlocking, isFollowing } from '../following/relations'
import { timeOfId } from '../ids'
import { noteFor } from '../notes/noteView'
import { page } from '../paging'
import { listOf, optional, orNull, paged, text, whole, wholeFrom, yesOrNo } from '../parameters'
import { notesPage } from '../timelines/timelines'
import { findPerson, nowPlaying, userLite } from './people'
import { userDetailed } from './profiles'
import { statsOf } from './stats'

export { tables } from './records'

export const endpoints: Answers<UserEndpoints> = {
  'users/show': visitor([{ userId: text }, { userIds: listOf(text), limit: optional(whole) }, { username: text, host: optional(orNull(text)) }], (params, { me, ...world }) => {
    const { db } = world
    // Asking for several people skips unknown ids and answers repeated ones once, in the order of
    // the request, whereas asking for one unknown person below is an error.
    if ('userIds' in params)
      return [...new Set(params.userIds)].flatMap(id => db.people.get(id) ?? []).map(person => userDetailed(world, person, me))
    const person = 'userId' in params ? db.people.get(params.userId) : findPerson(db, params.username, params.host)
    return userDetailed(world, person ?? fail('NO_SUCH_USER'), me)
  }),

  'users/search-by-username-and-host': visitor({ username: optional(text), host: optional(orNull(text)), limit: optional(whole), detail: optional(yesOrNo) }, ({ username = '', host, limit = 10 }, world) => {
    const [name, place] = [username.toLowerCase(), host?.toLowerCase()]
    return world.db.people
      .filter(person => !person.isSuspended
        && person.username.toLowerCase().startsWith(name)
        && (!place || (person.host ?? new URL(world.url).host).startsWith(place)))
      .sort((a, b) => b.lastActiveAt.localeCompare(a.lastActiveAt))
      .slice(0, limit)
      .map(person => userLite(world, person))
  }),

  'users/search': visitor({ query: text, limit: optional(wholeFrom(1, 100)) }, ({ query, limit = 10 }, { me, ...world }) => {
    const wanted = query.trim().replace(/^@/, '').toLowerCase()
    // Who writes a username means somebody whose name begins so.
    const isMeant = ({ username }: Person) => Number(username.toLowerCase().startsWith(wanted))
    // Matches anywhere in the name or handle, then puts those whose username begins with the query
    // first, as isMeant gives 1 or 0. Within both groups the last active come first; ISO times
    // sort correctly as text.
    return world.db.people
      .filter(person => !person.isSuspended && [person.name ?? '', formatAcct(person)].some(text => text.toLowerCase().includes(wanted)))
      .sort((a, b) => isMeant(b) - isMeant(a) || b.lastActiveAt.localeCompare(a.lastActiveAt))
      .slice(0, limit)
      .map(person => userDetailed(world, person, me))
  }),

  'users/recommendation': member(paged, ({ limit = 10, offset = 0 }, { me, ...world }) => {
    const { db } = world
    // Leaves out the caller, those already followed and those who block the caller. The views are
    // built before sorting because followersCount is worked out there, so this costs a full view
    // for everybody who passes the filter, however small the page.
    return db.people
      .filter(person => person.id !== me.id && !person.isSuspended && person.isExplorable && !isFollowing(db, me.id, person.id) && !isBlocking(db, person.id, me.id))
      .map(person => userDetailed(world, person, me))
      .sort((a, b) => b.followersCount - a.followersCount)
      .slice(offset, offset + limit)
  }),

  'users/notes': visitor({ ...paged, userId: text, includeReplies: optional(yesOrNo), withFiles: optional(yesOrNo), fileType: optional(listOf(text)), excludeNsfw: optional(yesOrNo) }, ({ userId, includeReplies = true, withFiles, fileType, excludeNsfw, ...paging }, { me, ...world }) => {
    const { db } = world
    if (!db.people.get(userId))
      fail('NO_SUCH_USER')
    return notesPage(world, me, paging, (note) => {
      // Decides by the note alone first, so that files are looked up only for notes of this
      // person.
      if (note.userId !== userId || (!includeReplies && note.replyId))
        return false
      const files = note.fileIds.flatMap(id => db.files.get(id) ?? [])
      // Each filter counts only when it was asked for. Files that no longer exist do not count for
      // withFiles, fileType needs one file of a listed type, and excludeNsfw drops notes with a
      // content warning, even an empty one, as well as those with a sensitive file.
      return (!withFiles || files.length > 0)
        && (!fileType || files.some(({ type }) => fileType.includes(type)))
        && !(excludeNsfw && (note.cw !== null || files.some(({ isSensitive }) => isSensitive)))
    })
  }),

  'users/reactions': visitor({ ...paged, userId: text }, ({ userId, ...paging }, { me, ...world }) => {
    const { db } = world
    const person = db.people.get(userId) ?? fail('NO_SUCH_USER')
    // Hidden reactions stay open to their owner. For a visitor me?.id is undefined, which equals
    // no person's id.
    if (!person.publicReactions && person.id !== me?.id)
      fail('ACCESS_DENIED')
    // Reactions are kept inside their notes, so all notes are searched and each find takes its
    // note's id along. The greatest id comes first.
    const theirs = [...db.notes]
      .flatMap(note => note.reactions.filter(reaction => reaction.userId === userId).map(reaction => ({ ...reaction, noteId: note.id })))
      .sort((a, b) => b.id < a.id ? -1 : 1)
    // The page is cut before notes the caller may not see are dropped, so it can hold fewer
    // entries than the limit. Its ids are those of the reactions, not of the notes.
    return page(theirs, paging).flatMap(({ id, reaction, noteId }) => {
      const note = noteFor(world, noteId, me)
      return note ? [{ id, type: reaction, note, createdAt: timeOfId(id) }] : []
    })
  }),

  'users/following': visitor({ ...paged, userId: text }, ({ userId, ...paging }, { me, ...world }) => {
    requireOpenFollows(world.db, userId, me)
    // Paging goes by the id of the follow, not of the person, so clients have to continue from
    // that id. The lookup relies on both ends of a follow being in the people table.
    return page(world.db.follows, paging, ({ fromId }) => fromId === userId).map(({ id, toId }) =>
      ({ id, followee: userDetailed(world, world.db.people.get(toId)!, me) }))
  }),
  'users/followers': visitor({ ...paged, userId: text }, ({ userId, ...paging }, { me, ...world }) => {
    requireOpenFollows(world.db, userId, me)
    return page(world.db.follows, paging, ({ toId }) => toId === userId).map(({ id, fromId }) =>
      ({ id, follower: userDetailed(world, world.db.people.get(fromId)!, me) }))
  }),

  'users/stats': visitor({ userId: optional(text) }, ({ userId }, { me, db }) => userId === undefined
    ? { ...statsOf(db, me ?? fail('SIGN_IN_REQUIRED')), inviteSignups: db.acceptedInvitations.filter(({ inviterId }) => inviterId === me?.id).length }
    : statsOf(db, db.people.get(userId) ?? fail('NO_SUCH_USER'))),

  'music/now-playing': visitor({ userId: text }, ({ userId }, world) => nowPlaying(world, userId)),
}

/** Everybody decides who sees whom they follow, and who follows them. */
function requireOpenFollows(db: Database, userId: string, me: Person | null) {
  const { id, ffVisibility } = db.people.get(userId) ?? fail('NO_SUCH_USER')
  // The owner gets through whatever the setting. With 'followers' the caller must be signed in and
  // follow this person; a setting other than these two leaves it to the owner alone.
  const isOpen = ffVisibility === 'public' || id === me?.id || (ffVisibility === 'followers' && me !== null && isFollowing(db, me.id, id))
  if (!isOpen)
    fail('ACCESS_DENIED')
}
