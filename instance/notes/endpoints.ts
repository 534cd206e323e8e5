/*
 * Answers requests about single notes: reading them and what surrounds them, writing and deleting,
 * and the marks people put on them, such as favourites, pins and muted threads. Handlers usually
 * pass the note id and the caller through requireNote first, then work on the tables, and noteFor
 * builds the notes that are sent back. Taking away a favourite, a watch or a pin skips
 * requireNote, since the person's own mark is enough to go by.
 */
import type { Answers } from '../endpoint'
import type { Forms } from '../parameters'
import type { NoteDraftBody, NoteEndpoints } from '@/core/api/endpoints/notes'
import { noteVisibilities } from '@/core/api/vocabularies'
import { member, moderator, visitor } from '../endpoint'
import { fail } from '../errors'
import { newId, timeOfId } from '../ids'
import { page } from '../paging'
import { listOf, oneOf, optional, orNull, paged, recordOf, text, time, whole, yesOrNo } from '../parameters'
import { notesPage } from '../timelines/timelines'
import { userDetailed } from '../users/profiles'
import { createNote, deleteNote, vote } from './notes'
import { isListed, isPureRenote, noteFor, requireNote } from './noteView'

/**
 * Each field may be left out, but a poll that is given needs its choices and multiple.
 */
const draftOfNote: Forms<NoteDraftBody> = {
  text: optional(orNull(text)),
  cw: optional(orNull(text)),
  fileIds: optional(listOf(text)),
  poll: optional(orNull(recordOf({ choices: listOf(text), multiple: yesOrNo, expiresAt: optional(orNull(time)), expiredAfter: optional(orNull(time)) }))),
  replyId: optional(text),
  renoteId: optional(text),
  channelId: optional(text),
  visibility: optional(oneOf(noteVisibilities)),
  visibleUserIds: optional(listOf(text)),
  localOnly: optional(yesOrNo),
  pruffoFor: optional(orNull(text)),
}

const mostPinned = 5

export { tables } from './records'

export const endpoints: Answers<NoteEndpoints> = {
  'notes/show': visitor({ noteId: text }, ({ noteId }, world) => noteFor(world, requireNote(world, noteId, world.me).id, world.me)!),

  'notes/children': visitor({ ...paged, noteId: text, depth: optional(whole) }, ({ noteId, depth = 1, ...paging }, { me, ...world }) => {
    const { db } = world
    const found: string[] = []
    // Goes down level by level. If B and C reply to A and D replies to B, depth 1 finds B and C,
    // and depth 2 adds D. A level without children ends the loop early.
    let parents = new Set([requireNote(world, noteId, me).id])
    for (let level = 0; level < depth && parents.size; level++) {
      // A quote counts as a child, a pure renote does not. What hangs only below a note that is
      // not listed for the caller is not reached, since that note never becomes a parent.
      const children = db.notes.filter(note => isListed(db, note, me) && !isPureRenote(note)
        && (parents.has(note.replyId ?? '') || parents.has(note.renoteId ?? '')))
      parents = new Set(children.map(({ id }) => id))
      found.push(...parents)
    }
    const { limit = 10, offset = 0 } = paging
    // The page is cut before the notes are built, so one that noteFor gives nothing for makes the
    // page shorter.
    return found.slice(offset, offset + limit).flatMap(id => noteFor(world, id, me) ?? [])
  }),

  'notes/conversation': visitor({ ...paged, noteId: text }, ({ noteId, limit = 10, offset = 0 }, { me, ...world }) => {
    const { db } = world
    const above: string[] = []
    let next = db.notes.get(requireNote(world, noteId, me).replyId)
    // The walk ends at the first note that is not listed for the caller, even if older ones above
    // it would be. The nearest comes first.
    while (next && isListed(db, next, me)) {
      above.push(next.id)
      next = db.notes.get(next.replyId)
    }
    return above.slice(offset, offset + limit).flatMap(id => noteFor(world, id, me) ?? [])
  }),

  'notes/renotes': visitor({ ...paged, noteId: text }, ({ noteId, ...paging }, { me, ...world }) => {
    const { id } = requireNote(world, noteId, me)
    // Quotes also carry this renoteId, so isPureRenote is needed to leave them out.
    return notesPage(world, me, paging, note => note.renoteId === id && isPureRenote(note))
  }),

  'notes/state': member({ noteId: text }, ({ noteId }, { me, ...world }) => {
    const { db } = world
    const note = requireNote(world, noteId, me)
    const isMine = (record: { userId: string, noteId: string }) => record.userId === me.id && record.noteId === note.id
    return {
      isFavorited: db.favorites.find(isMine) !== undefined,
      isWatching: db.watchedNotes.find(isMine) !== undefined,
      isMutedThread: db.mutedThreads.find(({ userId, threadId }) => userId === me.id && threadId === note.threadId) !== undefined,
    }
  }),

  // There is no translator here: what people see is that something came back.
  'notes/translate': member({ noteId: text, targetLang: text }, ({ noteId, targetLang }, { me, ...world }) => {
    // This text hides the parameter form of the same name inside the handler. A note without text
    // gives only the bracketed language, such as '[fr] '.
    const { text } = requireNote(world, noteId, me)
    return { sourceLang: 'en', text: `[${targetLang}] ${text ?? ''}` }
  }),

  'notes/create': member(draftOfNote, (draft, { me, ...world }) => ({ createdNote: noteFor(world, createNote(world, me, draft).id, me)! })),

  'notes/delete': member({ noteId: text }, ({ noteId }, { me, ...world }) => {
    const note = requireNote(world, noteId, me)
    if (note.userId !== me.id && !me.isAdmin && !me.isModerator)
      fail('ACCESS_DENIED')
    deleteNote(world, note)
  }),

  'notes/unrenote': member({ noteId: text }, ({ noteId }, { me, ...world }) => {
    const { id } = requireNote(world, noteId, me)
    // Quotes of the note stay; only the caller's pure renotes that are not yet deleted go.
    world.db.notes
      .filter(note => note.userId === me.id && note.renoteId === id && !note.deletedAt && isPureRenote(note))
      .forEach(note => deleteNote(world, note))
  }),

  'notes/polls/vote': member({ noteId: text, choice: whole }, ({ noteId, choice }, { me, ...world }) => vote(world, me, requireNote(world, noteId, me), choice)),

  'notes/favorites/create': member({ noteId: text }, ({ noteId }, { me, ...world }) => {
    const { id } = requireNote(world, noteId, me)
    if (world.db.favorites.find(favorite => favorite.userId === me.id && favorite.noteId === id))
      fail('ALREADY_DONE')
    world.db.favorites.add({ id: newId(), userId: me.id, noteId: id })
  }),
  'notes/favorites/delete': member({ noteId: text }, ({ noteId }, { me, db }) => {
    // Without a favourite to remove this fails, while ending a watch that does not exist passes
    // quietly.
    if (!db.favorites.deleteWhere(favorite => favorite.userId === me.id && favorite.noteId === noteId))
      fail('NOT_DONE_YET')
  }),
  'i/favorites': member(paged, (paging, { me, ...world }) =>
    page(world.db.favorites, paging, favorite => favorite.userId === me.id).flatMap(({ id, noteId }) => {
      // Favourites can outlast their note. Those are dropped after paging, so a page can hold
      // fewer than its limit.
      const note = noteFor(world, noteId, me)
      return note && !note.deletedAt ? [{ id, createdAt: timeOfId(id), note }] : []
    })),

  'notes/watching/create': member({ noteId: text }, ({ noteId }, { me, ...world }) => {
    const { id } = requireNote(world, noteId, me)
    world.db.watchedNotes.add({ id: newId(), userId: me.id, noteId: id })
  }),
  'notes/watching/delete': member({ noteId: text }, ({ noteId }, { me, db }) => {
    db.watchedNotes.deleteWhere(watched => watched.userId === me.id && watched.noteId === noteId)
  }),
  'notes/thread-muting/create': member({ noteId: text }, ({ noteId }, { me, ...world }) => {
    // Stored by thread, not by note, so muting from one reply covers the whole thread, and it can
    // be undone from another.
    const { threadId } = requireNote(world, noteId, me)
    world.db.mutedThreads.add({ id: newId(), userId: me.id, threadId })
  }),
  'notes/thread-muting/delete': member({ noteId: text }, ({ noteId }, { me, ...world }) => {
    const { threadId } = requireNote(world, noteId, me)
    world.db.mutedThreads.deleteWhere(muted => muted.userId === me.id && muted.threadId === threadId)
  }),

  'i/pin': member({ noteId: text }, ({ noteId }, { me, ...world }) => {
    const note = requireNote(world, noteId, me)
    // A sixth pin is refused, and this comes before the check for a repeat: pinning again with
    // five pins gives ACCESS_DENIED, not ALREADY_DONE.
    if (note.userId !== me.id || me.pinnedNoteIds.length >= mostPinned)
      fail('ACCESS_DENIED')
    if (me.pinnedNoteIds.includes(noteId))
      fail('ALREADY_DONE')
    me.pinnedNoteIds = [noteId, ...me.pinnedNoteIds]
    world.stream.tell(me.id, 'main', 'meUpdated', { pinnedNoteIds: me.pinnedNoteIds })
  }),
  'i/unpin': member({ noteId: text }, ({ noteId }, { me, ...world }) => {
    me.pinnedNoteIds = me.pinnedNoteIds.filter(id => id !== noteId)
    world.stream.tell(me.id, 'main', 'meUpdated', { pinnedNoteIds: me.pinnedNoteIds })
  }),

  'promo/read': visitor({ noteId: text }, ({ noteId }, { me, db }) => {
    if (me)
      db.promotions.filter(promotion => promotion.noteId === noteId).forEach(({ readBy }) => readBy.push(me.id))
  }),
  'admin/promo/create': moderator({ noteId: text, expiresAt: time }, ({ noteId, expiresAt }, { me, ...world }) => {
    const { id } = requireNote(world, noteId, me)
    // Only a promotion that still runs stands in the way; after its end the note can be promoted
    // again.
    if (world.db.promotions.find(promotion => promotion.noteId === id && promotion.expiresAt > Date.now()))
      fail('ALREADY_DONE')
    world.db.promotions.add({ id: newId(), noteId: id, expiresAt, readBy: [] })
  }),

  'ap/show': visitor({ uri: text }, ({ uri }, { me, ...world }) => {
    const { db, url } = world
    // For an address on this instance the slash stays: the instance url followed by /notes/abc
    // gives '/notes/abc'. Other uris give null, which matches no path.
    const path = uri.startsWith(`${url}/`) ? uri.slice(url.length) : null
    const note = db.notes.find(note => note.url === uri || path === `/pruffs/${note.id}` || path === `/notes/${note.id}`)
    if (note)
      return { type: 'Note', object: noteFor(world, requireNote(world, note.id, me).id, me)! }
    // Local people are matched by path and remote ones by the whole address; with no match for
    // note or person the answer is NO_SUCH_NOTE.
    const person = db.people.find(({ username, host }) =>
      host === null ? path === `/@${username}` : uri === `https://${host}/@${username}`) ?? fail('NO_SUCH_NOTE')
    return { type: 'User', object: userDetailed(world, person, me) }
  }),
}
