/*
 * Decides who may see a stored note and builds the form of it that one reader gets. canSee holds
 * the visibility rule; single lookups, nested notes and list entries all pass through it, so a
 * change there shifts what each of them shows. requireNote and isListed also turn away deleted
 * notes, while noteFor still renders them with deletedAt set. noteFor calls itself for the notes
 * that are quoted and answered, and its level count ends that recursion.
 */
import type { Database } from '../database'
import type { Person } from '../users/records'
import type { World } from '../world'
import type { StoredNote, StoredPoll } from './records'
import type { Note, Poll, ReactionMap } from '@/core/api/records/note'
import { fileFor } from '../drive/fileView'
import { emojiOfReaction, emojisIn } from '../emojis/emojis'
import { fail } from '../errors'
import { isBlocking, isFollowing } from '../following/relations'
import { userLite } from '../users/people'

export function canSee(db: Database, note: StoredNote, me: Person | null): boolean {
  if (note.userId === me?.id)
    return true
  // Asked before the visibility is looked at, so a block outweighs a mention, a place among the
  // addressed and even a public note.
  if (me && isBlocking(db, note.userId, me.id))
    return false
  switch (note.visibility) {
    case 'public':
    case 'home':
      return true
    case 'followers':
      // Somebody mentioned may read a followers-only note without following its author.
      return me !== null && (note.mentionedUserIds.includes(me.id) || isFollowing(db, me.id, note.userId))
    case 'specified':
      // Only visibleUserIds counts here. A mention in the text alone doesn't open a direct note.
      return me !== null && note.visibleUserIds.includes(me.id)
  }
}

/** An echo shows another note and has nothing of its own. */
export function isPureRenote(note: StoredNote): boolean {
  // deleteNote empties text, files and poll but keeps renoteId, so a deleted quote passes this
  // test too. Callers that care must look at deletedAt as well.
  return note.renoteId !== null && note.text === null && note.fileIds.length === 0 && !note.poll
}

/** The note that somebody may see, or a refusal: what is hidden from them doesn't exist for them. */
export function requireNote({ db }: Pick<World, 'db'>, noteId: string, me: Person | null): StoredNote {
  const note = db.notes.get(noteId)
  return note && !note.deletedAt && canSee(db, note, me) ? note : fail('NO_SUCH_NOTE')
}

/** A note as `me` sees it, with the notes that it quotes and answers; null when `me` may not see it. */
export function noteFor(world: World, noteId: string | null, me: Person | null, levels = 2): Note | null {
  const { db } = world
  const note = db.notes.get(noteId)
  const author = db.people.get(note?.userId)
  if (!note || !author || !canSee(db, note, me))
    return null
  const emojiKeys = [...new Set(note.reactions.map(({ reaction }) => reaction))]
  const channel = db.channels.get(note.channelId)
  // With the default of 2, a quoted note is rendered at 1 and the one it quotes at 0, where
  // nesting stops. An answered note starts at 0, so it brings neither its own quote nor its own
  // parent. A nested note that `me` may not see comes out as null, while below the last level the
  // key is absent; the ids are given either way.
  return {
    id: note.id,
    createdAt: note.createdAt,
    userId: note.userId,
    user: userLite(world, author),
    text: note.text,
    cw: note.cw,
    visibility: note.visibility,
    localOnly: note.localOnly,
    ...(note.visibility === 'specified' ? { visibleUserIds: note.visibleUserIds } : {}),
    renoteId: note.renoteId,
    replyId: note.replyId,
    ...(levels > 0 && note.renoteId ? { renote: noteFor(world, note.renoteId, me, levels - 1) } : {}),
    ...(levels > 0 && note.replyId ? { reply: noteFor(world, note.replyId, me, 0) } : {}),
    fileIds: note.fileIds,
    files: note.fileIds.flatMap(id => db.files.get(id) ?? []).map(file => fileFor(world, file)),
    poll: note.poll && pollFor(note.poll, me),
    reactions: countReactions(note),
    myReaction: note.reactions.find(({ userId }) => userId === me?.id)?.reaction ?? null,
    emojis: [
      ...emojisIn(world, [note.text, note.cw, ...note.poll?.choices.map(choice => choice.text) ?? []], author.host),
      ...emojiKeys.flatMap(reaction => emojiOfReaction(world, reaction) ?? []),
    ],
    repliesCount: note.repliesCount,
    renoteCount: note.renoteCount,
    channelId: note.channelId,
    channel: channel ? { id: channel.id, name: channel.name } : null,
    pruffoFor: note.pruffoFor,
    ...(note.url ? { url: note.url, uri: note.url } : {}),
    ...(note.deletedAt ? { deletedAt: note.deletedAt } : {}),
  }
}

/** Lists leave out what `me` may not see, and echoes of it. */
export function isListed(db: Database, note: StoredNote, me: Person | null): boolean {
  if (note.deletedAt || !canSee(db, note, me))
    return false
  // A quote stays listed even if the note it quotes is hidden, because it has content of its own.
  if (!isPureRenote(note))
    return true
  const renoted = db.notes.get(note.renoteId)
  return renoted !== undefined && !renoted.deletedAt && canSee(db, renoted, me)
}

/**
 * Voter ids are reduced to a number and to whether `me` is among them, so who voted for what isn't
 * passed on.
 */
function pollFor({ multiple, expiresAt, choices }: StoredPoll, me: Person | null): Poll {
  return {
    multiple,
    expiresAt,
    choices: choices.map(({ text, voterIds }) => ({
      text,
      votes: voterIds.length,
      isVoted: me !== null && voterIds.includes(me.id),
    })),
  }
}

function countReactions({ reactions }: StoredNote): ReactionMap {
  const counts: ReactionMap = {}
  // Reactions a, b, a give { a: 2, b: 1 }.
  for (const { reaction } of reactions)
    counts[reaction] = (counts[reaction] ?? 0) + 1
  return counts
}
