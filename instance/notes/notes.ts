/*
 * Carries out what people do to notes: writing, deleting, reacting, voting and having seen them.
 * createNote runs its checks before it stores anything, then raises the counts on the parent notes
 * and tells timelines, antennas and people. deleteNote undoes those counts, so the two must change
 * together. The other functions take a stored note rather than an id and do no visibility check of
 * their own. notifyAbout adds the unread marks that markNotesRead later clears.
 */
import type { Database } from '../database'
import type { Person } from '../users/records'
import type { World } from '../world'
import type { StoredNote } from './records'
import type { NoteDraftBody, PollBody } from '@/core/api/endpoints/notes'
import { tellAntennas } from '../antennas/antennas'
import { requireOpenChannel } from '../channels/channels'
import { now } from '../clock'
import { emojiOfReaction, storedReaction } from '../emojis/emojis'
import { fail } from '../errors'
import { isIgnoring } from '../following/relations'
import { newId } from '../ids'
import { notify, withdrawNotifications } from '../notifications/notifications'
import { announceNote } from '../timelines/timelines'
import { findPerson } from '../users/people'
import { canSee, isPureRenote, noteFor, requireNote } from './noteView'

/**
 * Inclusive: 16 files pass and 17 are refused.
 */
const mostFiles = 16
const mostChoices = 10

export function createNote(world: World, author: Person, draft: NoteDraftBody): StoredNote {
  const { db } = world
  const { text = null, cw = null, fileIds = [], poll, visibility = 'public' } = draft
  const { renoted, replied } = checkDraft(world, author, draft)
  // The author of the answered note joins the addressed, so a direct answer reaches them even if
  // the draft doesn't list them. It matters only for 'specified' notes, as visibleUserIds stays
  // empty for the others.
  const addressed = [...draft.visibleUserIds ?? [], ...replied && replied.userId !== author.id ? [replied.userId] : []]

  // Made before the record, because a note that answers nothing uses its own id as threadId. An
  // answer copies its parent's threadId, so a whole conversation shares the id of its first note.
  const id = newId()
  // storedPoll can still refuse the draft, but it runs while the argument is being built, so a
  // poll with a past end leaves no note and no raised count behind.
  const note = db.notes.add({
    id,
    threadId: replied?.threadId ?? id,
    createdAt: now().toISOString(),
    userId: author.id,
    text,
    cw,
    visibility,
    localOnly: draft.localOnly ?? false,
    renoteId: renoted?.id ?? null,
    replyId: replied?.id ?? null,
    channelId: draft.channelId ?? null,
    fileIds,
    visibleUserIds: visibility === 'specified' ? [...new Set(addressed)].filter(id => db.people.get(id)) : [],
    mentionedUserIds: peopleMentionedIn(db, text).map(person => person.id),
    tags: tagsIn(text),
    poll: poll ? storedPoll(poll) : null,
    reactions: [],
    repliesCount: 0,
    renoteCount: 0,
    pruffoFor: draft.pruffoFor ?? null,
    url: null,
    deletedAt: null,
  })
  if (replied)
    replied.repliesCount++
  if (renoted)
    renoted.renoteCount++
  author.lastActiveAt = note.createdAt

  // The note has to be in the table by now: notifyAbout renders it through noteFor, which looks it
  // up by id.
  announceNote(world, note)
  tellAntennas(world, note)
  notifyAbout(world, author, note, { replied, renoted })
  return note
}

/** Refuses what can't become a note; gives the notes that it passes on and answers. */
function checkDraft(world: World, author: Person, { text, cw, fileIds = [], poll, ...draft }: NoteDraftBody) {
  const { db, meta } = world
  // Spreading counts code points, not UTF-16 units, so one simple emoji counts as 1 although its
  // length is 2. Text, warning and each choice are measured separately, not added up.
  if ([text, cw, ...poll?.choices ?? []].some(part => [...part ?? ''].length > meta.maxNoteTextLength))
    fail('NOTE_TOO_LONG')
  if (fileIds.length > mostFiles)
    fail('TOO_MANY_FILES')
  // An unknown file gives undefined, which differs from the author's id, so it is refused in the
  // same way as somebody else's file.
  if (fileIds.some(id => db.files.get(id)?.userId !== author.id))
    fail('NO_SUCH_FILE')
  // Blank choices don't count: 'Yes' and a lone space make one choice, which is too few.
  if (poll && poll.choices.filter(choice => choice.trim()).length < 2)
    fail('TOO_FEW_CHOICES')
  // Counted before blank choices are dropped, so eleven are refused even if two of them are blank.
  if (poll && poll.choices.length > mostChoices)
    fail('INVALID_PARAM', { param: 'poll' })

  const renoted = draft.renoteId ? requireNote(world, draft.renoteId, author) : null
  if (renoted && !canRenote(renoted, author))
    fail('CANNOT_RENOTE')
  const replied = draft.replyId ? requireNote(world, draft.replyId, author) : null
  if (replied && isPureRenote(replied))
    fail('CANNOT_REPLY')
  if (draft.channelId)
    requireOpenChannel(db, draft.channelId, author)
  // A warning alone isn't enough, and neither is answering something. Text must have more than
  // white space, unless there is a renoted note, a file or a poll.
  if (!text?.trim() && !renoted && !fileIds.length && !poll)
    fail('EMPTY_NOTE')
  return { renoted, replied }
}

/**
 * Authors may pass on their own notes whatever the visibility. Somebody else's followers-only or
 * direct note is refused even to a person who can read it.
 */
function canRenote(note: StoredNote, me: Person): boolean {
  return note.userId === me.id || note.visibility === 'public' || note.visibility === 'home'
}

function storedPoll(poll: PollBody): StoredNote['poll'] {
  // Dropping blanks moves the positions: 'A', '', 'B' is stored with B at 1, and vote counts by
  // these stored positions.
  const choices = poll.choices.filter(choice => choice.trim()).map(text => ({ text, voterIds: [] }))
  return { multiple: poll.multiple ?? false, expiresAt: endOfPoll(poll), choices }
}

function endOfPoll({ expiresAt, expiredAfter }: PollBody): string | null {
  // expiresAt wins when both are given. expiredAfter is in milliseconds, so 3600000 ends the poll
  // in an hour, and 0 means no end. An expiresAt of 0 isn't skipped: it counts as a moment in the
  // past and is refused.
  const end = expiresAt ?? (expiredAfter ? now().getTime() + expiredAfter : null)
  if (end !== null && end <= now().getTime())
    fail('POLL_IN_THE_PAST')
  return end === null ? null : new Date(end).toISOString()
}

function peopleMentionedIn(db: Database, text: string | null): Person[] {
  const names = (text ?? '').matchAll(/(?<![\w/])@(\w+)(?:@([\w.-]+\w))?/g)
  return [...new Set([...names].flatMap(([, username, host]) => findPerson(db, username!, host) ?? []))]
}

function tagsIn(text: string | null): string[] {
  // The lookbehind passes over character references such as '&#39;' and fragments after a slash.
  // Lowercasing comes before the Set, so '#Tea #tea' gives one tag.
  return [...new Set([...(text ?? '').matchAll(/(?<![\w/&])#([\p{L}\p{N}_]+)/gu)].map(match => match[1]!.toLowerCase()))]
}

/** Each person hears of a note once, by what concerns them most. */
function notifyAbout(world: World, author: Person, note: StoredNote, { replied, renoted }: Record<'replied' | 'renoted', StoredNote | null>) {
  const { db } = world
  // Starts with the author, so that answering or mentioning oneself tells nobody.
  const told = new Set([author.id])
  const tell = (userId: string, type: 'reply' | 'quote' | 'renote' | 'mention') => {
    const person = db.people.get(userId)
    if (!person || person.host !== null || told.has(userId) || !canSee(db, note, person))
      return
    told.add(userId)
    const isThreadMuted = db.mutedThreads.find(muted => muted.userId === userId && muted.threadId === note.threadId)
    if (!isThreadMuted)
      notify(world, person, { type, userId: author.id, noteId: note.id })
  }
  // The order of these calls is the order of importance: whoever is answered and also mentioned
  // gets 'reply' only, because `told` stops the later call.
  if (replied)
    tell(replied.userId, 'reply')
  if (renoted)
    tell(renoted.userId, isPureRenote(note) ? 'renote' : 'quote')
  const addressed = [...note.mentionedUserIds, ...note.visibleUserIds]
  addressed.forEach(id => tell(id, 'mention'))

  // Separate from the notifications above: `told` and muted threads don't count here, so a person
  // who was told of a reply still gets an unread mark if mentioned. The Set keeps somebody who is
  // both mentioned and addressed from getting two.
  for (const userId of new Set(addressed)) {
    const person = db.people.get(userId)
    if (!person || person.host !== null || userId === author.id || !canSee(db, note, person) || isIgnoring(db, userId, author.id))
      continue
    const isDirect = note.visibility === 'specified'
    db.unreadNotes.add({ id: newId(), userId, noteId: note.id, isDirect })
    // Rendered anew for each person, since nested notes and own votes depend on who looks. The
    // canSee check above is what lets the result be taken as not null.
    world.stream.tell(userId, 'main', 'mention', noteFor(world, note.id, person)!)
    world.stream.tell(userId, 'main', isDirect ? 'unreadSpecifiedNote' : 'unreadMention', note.id)
  }
}

/** Takes a note off every screen. Those that quote or answer it keep an empty one in its place. */
export function deleteNote(world: World, note: StoredNote) {
  const { db, stream } = world
  // First, while it is still known whom the note was for.
  stream.updateNote(note.id, { type: 'deleted' })
  // Expects a note that isn't deleted yet, as a second run would lower the parents' counts again.
  // The record stays in the table, and renoteId and replyId are kept because the steps below need
  // them.
  note.deletedAt = now().toISOString()
  Object.assign(note, { text: null, cw: null, fileIds: [], poll: null, reactions: [], tags: [], mentionedUserIds: [] })
  const replied = db.notes.get(note.replyId)
  if (replied)
    replied.repliesCount--
  const renoted = db.notes.get(note.renoteId)
  if (renoted)
    renoted.renoteCount--
  const author = db.people.get(note.userId)!
  author.pinnedNoteIds = author.pinnedNoteIds.filter(id => id !== note.id)
  withdrawNotifications(world, ({ noteId }) => noteId === note.id)
  markNotesRead(world, unread => unread.noteId === note.id)
  db.favorites.deleteWhere(({ noteId }) => noteId === note.id)
  // Pure echoes go too, since they would have nothing left to show; quotes stay. Echoes already
  // deleted are skipped, so their counts aren't lowered twice.
  db.notes.filter(other => other.renoteId === note.id && !other.deletedAt && isPureRenote(other))
    .forEach(echo => deleteNote(world, echo))
}

export function react(world: World, me: Person, note: StoredNote, given: string) {
  // A reaction already on the note is taken as it stands, so others can join it without
  // storedReaction having to accept it.
  const existing = note.reactions.find(({ reaction }) => reaction === given)?.reaction
  const reaction = existing ?? storedReaction(world, given) ?? fail('NO_SUCH_REACTION')
  const before = note.reactions.find(({ userId }) => userId === me.id)
  if (before?.reaction === reaction)
    fail('ALREADY_REACTED')
  // The new reaction has been accepted by now, so a refusal never costs the old one. Removing
  // first keeps one reaction per person, and the stream hears 'unreacted' before 'reacted'.
  if (before)
    unreact(world, me, note)
  note.reactions.push({ id: newId(), userId: me.id, reaction })
  const emoji = emojiOfReaction(world, reaction)
  world.stream.updateNote(note.id, { type: 'reacted', body: { reaction, ...(emoji ? { emoji } : {}), userId: me.id } })
  notify(world, world.db.people.get(note.userId)!, { type: 'reaction', userId: me.id, noteId: note.id, reaction })
}

export function unreact(world: World, me: Person, note: StoredNote) {
  const mine = note.reactions.find(({ userId }) => userId === me.id) ?? fail('NOT_REACTED')
  // Puts a new array in place, so an array taken from the note earlier no longer follows it. react
  // reads note.reactions afresh after calling this.
  note.reactions = note.reactions.filter(reaction => reaction !== mine)
  world.stream.updateNote(note.id, { type: 'unreacted', body: { reaction: mine.reaction, userId: me.id } })
}

export function vote(world: World, me: Person, note: StoredNote, choice: number) {
  const { poll } = note
  if (!poll)
    fail('NO_POLL')
  // The end itself is already too late: a vote at exactly expiresAt is refused.
  if (poll.expiresAt && Date.parse(poll.expiresAt) <= now().getTime())
    fail('POLL_ENDED')
  const chosen = poll.choices[choice] ?? fail('NO_SUCH_CHOICE')
  // With one answer allowed, a vote on any choice blocks another. With several, only the same
  // choice does: after voting for 0, voting for 2 passes, and voting for 0 again fails.
  const hasVoted = (poll.multiple ? [chosen] : poll.choices).some(({ voterIds }) => voterIds.includes(me.id))
  if (hasVoted)
    fail('ALREADY_VOTED')
  chosen.voterIds.push(me.id)
  world.stream.updateNote(note.id, { type: 'pollVoted', body: { choice, userId: me.id } })
  notify(world, world.db.people.get(note.userId)!, { type: 'pollVote', userId: me.id, noteId: note.id })
}

/** Mentions and direct notes that have been seen; the account hears when none is left. */
export function markNotesRead({ db, stream }: World, seen: (unread: { userId: string, noteId: string }) => boolean) {
  const read = db.unreadNotes.filter(seen)
  // Deleted before `left` is worked out below, otherwise the marks just read would still count as
  // unread.
  read.forEach(({ id }) => db.unreadNotes.delete(id))
  for (const userId of new Set(read.map(unread => unread.userId))) {
    const left = db.unreadNotes.filter(unread => unread.userId === userId)
    // Sent only if this call removed the last mark of its kind. With two mentions and one direct
    // note unread, reading one mention sends nothing, and reading the second sends
    // readAllUnreadMentions while the direct note stays open.
    if (!left.some(({ isDirect }) => !isDirect) && read.some(unread => unread.userId === userId && !unread.isDirect))
      stream.tell(userId, 'main', 'readAllUnreadMentions', undefined)
    if (!left.some(({ isDirect }) => isDirect) && read.some(unread => unread.userId === userId && unread.isDirect))
      stream.tell(userId, 'main', 'readAllUnreadSpecifiedNotes', undefined)
  }
}
