import type { Handlers } from '../handlers'
import type { NoteEndpoints } from '@/core/api/endpoints/notes'
import { fail } from '../errors'
import { newId } from '../ids'
import { page } from '../paging'
import { notesPage } from '../timelines/timelines'
import { userDetailed } from '../users/profiles'
import { createNote, deleteNote, vote } from './notes'
import { isListed, isPureRenote, noteFor, requireNote } from './noteView'

const mostPinned = 5

export const notes: Handlers<NoteEndpoints> = {
  'notes/show': ({ noteId }, world) => noteFor(world, requireNote(world, noteId, world.me).id, world.me)!,

  'notes/children': ({ noteId, depth = 1, ...paging }, { me, ...world }) => {
    const { db } = world
    const found: string[] = []
    let parents = new Set([requireNote(world, noteId, me).id])
    for (let level = 0; level < depth && parents.size; level++) {
      const children = db.notes.filter(note => isListed(db, note, me) && !isPureRenote(note)
        && (parents.has(note.replyId ?? '') || parents.has(note.renoteId ?? '')))
      parents = new Set(children.map(({ id }) => id))
      found.push(...parents)
    }
    const { limit = 10, offset = 0 } = paging
    return found.slice(offset, offset + limit).flatMap(id => noteFor(world, id, me) ?? [])
  },

  'notes/conversation': ({ noteId, limit = 10, offset = 0 }, { me, ...world }) => {
    const { db } = world
    const above: string[] = []
    let next = db.notes.get(requireNote(world, noteId, me).replyId)
    while (next && isListed(db, next, me)) {
      above.push(next.id)
      next = db.notes.get(next.replyId)
    }
    return above.slice(offset, offset + limit).flatMap(id => noteFor(world, id, me) ?? [])
  },

  'notes/renotes': ({ noteId, ...paging }, { me, ...world }) => {
    const { id } = requireNote(world, noteId, me)
    return notesPage(world, me, paging, note => note.renoteId === id && isPureRenote(note))
  },

  'notes/state': ({ noteId }, { me, ...world }) => {
    const { db } = world
    const note = requireNote(world, noteId, me)
    const isMine = (record: { userId: string, noteId: string }) => record.userId === me.id && record.noteId === note.id
    return {
      isFavorited: db.favorites.find(isMine) !== undefined,
      isWatching: db.watchedNotes.find(isMine) !== undefined,
      isMutedThread: db.mutedThreads.find(({ userId, threadId }) => userId === me.id && threadId === note.threadId) !== undefined,
    }
  },

  // There is no translator here: what people see is that something came back.
  'notes/translate': ({ noteId, targetLang }, { me, ...world }) => {
    const { text } = requireNote(world, noteId, me)
    return { sourceLang: 'en', text: `[${targetLang}] ${text ?? ''}` }
  },

  'notes/create': (draft, { me, ...world }) => ({ createdNote: noteFor(world, createNote(world, me, draft).id, me)! }),

  'notes/delete': ({ noteId }, { me, ...world }) => {
    const note = requireNote(world, noteId, me)
    if (note.userId !== me.id && !me.isAdmin && !me.isModerator)
      fail('ACCESS_DENIED')
    deleteNote(world, note)
  },

  'notes/unrenote': ({ noteId }, { me, ...world }) => {
    const { id } = requireNote(world, noteId, me)
    world.db.notes
      .filter(note => note.userId === me.id && note.renoteId === id && !note.deletedAt && isPureRenote(note))
      .forEach(note => deleteNote(world, note))
  },

  'notes/polls/vote': ({ noteId, choice }, { me, ...world }) => vote(world, me, requireNote(world, noteId, me), choice),

  'notes/favorites/create': ({ noteId }, { me, ...world }) => {
    const { id } = requireNote(world, noteId, me)
    if (world.db.favorites.find(favorite => favorite.userId === me.id && favorite.noteId === id))
      fail('ALREADY_DONE')
    world.db.favorites.add({ id: newId(), userId: me.id, noteId: id })
  },
  'notes/favorites/delete': ({ noteId }, { me, db }) => {
    if (!db.favorites.deleteWhere(favorite => favorite.userId === me.id && favorite.noteId === noteId))
      fail('NOT_DONE_YET')
  },
  'i/favorites': (paging, { me, ...world }) =>
    page(world.db.favorites, paging, favorite => favorite.userId === me.id).flatMap(({ id, noteId }) => {
      const note = noteFor(world, noteId, me)
      return note && !note.deletedAt ? [{ id, createdAt: timeOfId(id), note }] : []
    }),

  'notes/watching/create': ({ noteId }, { me, ...world }) => {
    const { id } = requireNote(world, noteId, me)
    world.db.watchedNotes.add({ id: newId(), userId: me.id, noteId: id })
  },
  'notes/watching/delete': ({ noteId }, { me, db }) => {
    db.watchedNotes.deleteWhere(watched => watched.userId === me.id && watched.noteId === noteId)
  },
  'notes/thread-muting/create': ({ noteId }, { me, ...world }) => {
    const { threadId } = requireNote(world, noteId, me)
    world.db.mutedThreads.add({ id: newId(), userId: me.id, threadId })
  },
  'notes/thread-muting/delete': ({ noteId }, { me, ...world }) => {
    const { threadId } = requireNote(world, noteId, me)
    world.db.mutedThreads.deleteWhere(muted => muted.userId === me.id && muted.threadId === threadId)
  },

  'i/pin': ({ noteId }, { me, ...world }) => {
    const note = requireNote(world, noteId, me)
    if (note.userId !== me.id || me.pinnedNoteIds.length >= mostPinned)
      fail('ACCESS_DENIED')
    if (me.pinnedNoteIds.includes(noteId))
      fail('ALREADY_DONE')
    me.pinnedNoteIds = [noteId, ...me.pinnedNoteIds]
    world.stream.tell(me.id, 'main', 'meUpdated', { pinnedNoteIds: me.pinnedNoteIds })
  },
  'i/unpin': ({ noteId }, { me, ...world }) => {
    me.pinnedNoteIds = me.pinnedNoteIds.filter(id => id !== noteId)
    world.stream.tell(me.id, 'main', 'meUpdated', { pinnedNoteIds: me.pinnedNoteIds })
  },

  'promo/read': ({ noteId }, { me, db }) => {
    if (me)
      db.promotions.filter(promotion => promotion.noteId === noteId).forEach(({ readBy }) => readBy.push(me.id))
  },
  'admin/promo/create': ({ noteId, expiresAt }, { me, ...world }) => {
    const { id } = requireNote(world, noteId, me)
    if (world.db.promotions.find(promotion => promotion.noteId === id && promotion.expiresAt > Date.now()))
      fail('ALREADY_DONE')
    world.db.promotions.add({ id: newId(), noteId: id, expiresAt, readBy: [] })
  },

  'ap/show': ({ uri }, { me, ...world }) => {
    const { db, url } = world
    const path = uri.startsWith(`${url}/`) ? uri.slice(url.length) : null
    const note = db.notes.find(note => note.url === uri || path === `/pruffs/${note.id}` || path === `/notes/${note.id}`)
    if (note)
      return { type: 'Note', object: noteFor(world, requireNote(world, note.id, me).id, me)! }
    const person = db.people.find(({ username, host }) =>
      host === null ? path === `/@${username}` : uri === `https://${host}/@${username}`) ?? fail('NO_SUCH_NOTE')
    return { type: 'User', object: userDetailed(world, person, me) }
  },
}

function timeOfId(id: string): string {
  return new Date(Number.parseInt(id.slice(0, 8), 36)).toISOString()
}
