/*
 * Holds the rules of messages: who takes part in a conversation, who may read a message, for whom
 * it is unread, and which open windows hear of a change. Messages lie in db.messages as plain
 * records that are changed in place, and messageFor turns one into what a certain person sees.
 * Announcing, marking and deleting build on the same few checks, canRead, belongsTo and isUnread.
 * Windows with the conversation open get events on their messaging channel, while the state of
 * unread messages goes to a person's main channel.
 */
import type { Database } from '../database'
import type { OpenChannel } from '../stream/stream'
import type { Person } from '../users/records'
import type { World } from '../world'
import type { Partner } from '@/core/api/endpoints/messaging'
import type { MessagingMessage } from '@/core/api/records/messaging'
import { groupFor, membersOf } from '../collections/groups'
import { fileFor } from '../drive/fileView'
import { fail } from '../errors'
import { userLite } from '../users/people'

/**
 * A message has either a recipientId or a groupId. With a recipient, isRead tells whether it was
 * read; in a group readerIds does, and isRead stays false.
 */
export interface StoredMessage {
  id: string
  createdAt: string
  userId: string
  recipientId?: string
  groupId?: string
  text: string | null
  /** by the one person that it's for */
  isRead: boolean
  fileId?: string
  /**
   * The message it points to may have been deleted since; messageFor then gives null as the reply.
   */
  replyId?: string
  /** in a group */
  readerIds?: string[]
  /**
   * One entry for each person and reaction, so somebody can give several different ones to a
   * message.
   */
  reactions?: { userId: string, reaction: string }[]
}

/** How long whoever has the conversation on a screen may take to read a message before they are told of it. */
const readingTime = 2000

/** The conversation that somebody means, if they may take part in it. */
export function findConversation(db: Database, me: Person, { userId, groupId }: { userId?: unknown, groupId?: unknown }): Partner {
  // A groupId takes precedence, even when a userId is given too.
  if (groupId !== undefined) {
    const group = db.groups.find(({ id }) => id === groupId) ?? fail('NO_SUCH_GROUP')
    return membersOf(group).includes(me.id) ? { groupId: group.id } : fail('ACCESS_DENIED')
  }
  const partner = db.people.find(({ id }) => id === userId) ?? fail('NO_SUCH_USER')
  return { userId: partner.id }
}

/** Tells the messages of somebody's conversation from all others. */
export function belongsTo(me: Person, { userId, groupId }: Partner) {
  // Comparing groupId first settles both kinds: for a conversation of two it is undefined, so
  // messages of groups drop out before any person is compared. The two lines after it are the two
  // directions.
  return (message: StoredMessage) => message.groupId === groupId && (groupId !== undefined
    || (message.userId === me.id && message.recipientId === userId)
    || (message.userId === userId && message.recipientId === me.id))
}

export function canRead(db: Database, message: StoredMessage, me: Person): boolean {
  // Without a group that can be found, only the writer and the recipient can read. A message whose
  // group is gone is therefore left to its writer.
  const group = db.groups.get(message.groupId)
  return (group ? membersOf(group) : [message.userId, message.recipientId]).includes(me.id)
}

export function requireMessage(db: Database, me: Person, messageId: string): StoredMessage {
  const message = db.messages.get(messageId)
  // A message that doesn't exist and one that the person may not read fail alike, so the answer
  // doesn't give away that it exists.
  return message && canRead(db, message, me) ? message : fail('NO_SUCH_MESSAGE')
}

/** Everybody that it was written for. */
function readersOf(db: Database, { userId, recipientId, groupId }: StoredMessage): string[] {
  const group = db.groups.get(groupId)
  return (group ? membersOf(group) : recipientId ? [recipientId] : []).filter(id => id !== userId)
}

function isUnread(db: Database, message: StoredMessage, me: Person): boolean {
  // In a group, whoever is no longer a member has nothing unread there. A message to oneself is
  // never unread.
  return message.groupId
    ? message.userId !== me.id && !message.readerIds?.includes(me.id) && canRead(db, message, me)
    : !message.isRead && message.recipientId === me.id && message.userId !== me.id
}

export function hasUnreadMessages(db: Database, me: Person): boolean {
  return db.messages.find(message => isUnread(db, message, me)) !== undefined
}

/** A message as somebody in its conversation sees it. */
export function messageFor(world: World, stored: StoredMessage, me: Person, withReply = true): MessagingMessage {
  const { id, createdAt, userId, recipientId, groupId, text, isRead, fileId, replyId, readerIds = [], reactions = [] } = stored
  const { db } = world
  const file = db.files.get(fileId)
  // The reply is built with withReply false, so the nesting ends after one step: a reply to a
  // reply shows no third message.
  const reply = withReply && db.messages.get(replyId)
  const recipient = db.people.get(recipientId)
  const group = db.groups.get(groupId)
  // The writer has to be in db.people still. A recipient or group that can't be found is left out,
  // and a missing file or reply becomes null.
  return {
    id,
    createdAt,
    userId,
    user: userLite(world, db.people.get(userId)!),
    ...(recipient ? { recipientId, recipient: userLite(world, recipient) } : {}),
    ...(group ? { groupId, group: groupFor(group) } : {}),
    text,
    file: file ? fileFor(world, file) : null,
    reply: reply ? messageFor(world, reply, me, false) : null,
    isRead,
    reads: readerIds,
    isEdited: false,
    reactionCounts: countsOf(stored),
    userReactions: reactions.filter(({ userId }) => userId === me.id).map(({ reaction }) => reaction),
  }
}

/**
 * Two '🎉' and one '😂' give `{ '🎉': 2, '😂': 1 }`; without reactions the record is empty.
 */
export function countsOf({ reactions = [] }: StoredMessage): Record<string, number> {
  const counts = new Map<string, number>()
  for (const { reaction } of reactions)
    counts.set(reaction, (counts.get(reaction) ?? 0) + 1)
  return Object.fromEntries(counts)
}

type Window = OpenChannel<'messaging', Person>

/** The windows in which the message's conversation is open. */
export function windowsWith({ db, stream }: World, message: StoredMessage): Window[] {
  return ([...stream.openChannels('messaging')] as Window[]).filter(window => isOpenIn(db, window, message))
}

function isOpenIn(db: Database, { me, params: { otherparty, group } }: Window, message: StoredMessage): boolean {
  // belongsTo compares only the id for a group, so canRead is what keeps out a window whose owner
  // isn't a member.
  return canRead(db, message, me) && belongsTo(me, (group ? { groupId: group } : { userId: otherparty }) as Partner)(message)
}

export function announceMessage(world: World, message: StoredMessage) {
  // The writer's own windows are among these, so their other screens show the message too.
  const windows = windowsWith(world, message)
  for (const { me, send } of windows)
    send('message', messageFor(world, message, me))
  for (const readerId of readersOf(world.db, message)) {
    const reader = world.db.people.get(readerId)
    // May run later, so it looks again: by then the message can be deleted or read. The stored
    // record itself is changed by markMessagesRead, which is why isUnread sees it here.
    const tellUnread = () => {
      if (reader && world.db.messages.get(message.id) && isUnread(world.db, message, reader))
        world.stream.tell(reader.id, 'main', 'unreadMessagingMessage', messageFor(world, message, reader))
    }
    // Whoever has the conversation open gets two seconds to read it, so no notice comes for what
    // is on their screen. The timer is unref'd and doesn't keep the process running.
    if (windows.some(({ me }) => me.id === readerId))
      setTimeout(tellUnread, readingTime).unref()
    else
      tellUnread()
  }
}

/** Marks messages as read by somebody: those who wrote them learn of it, and the reader's other windows when nothing is left. */
export function markMessagesRead(world: World, me: Person, messages: StoredMessage[]) {
  const { db, stream } = world
  // Messages that are already read, or were never for this person, drop out. Without any left it
  // returns early, so readAllMessagingMessages isn't sent again on every listing.
  const news = messages.filter(message => isUnread(db, message, me))
  if (!news.length)
    return
  for (const message of news) {
    if (message.groupId)
      message.readerIds = [...message.readerIds ?? [], me.id]
    else
      message.isRead = true
  }
  for (const window of [...stream.openChannels('messaging')] as Window[]) {
    // Only conversations of two hear of reading, and not the reader's own windows. Messages in
    // groups are marked without a 'read' event.
    const ids = news.filter(message => !message.groupId && isOpenIn(db, window, message)).map(({ id }) => id)
    if (ids.length && window.me.id !== me.id)
      window.send('read', ids)
  }
  if (!hasUnreadMessages(db, me))
    stream.tell(me.id, 'main', 'readAllMessagingMessages', undefined)
}

export function deleteMessage(world: World, message: StoredMessage) {
  const { db, stream } = world
  const windows = windowsWith(world, message)
  const unreadBy = readersOf(db, message).flatMap(id => db.people.get(id) ?? []).filter(reader => isUnread(db, message, reader))
  // Has to come before the check below, which would otherwise still find this message unread.
  db.messages.delete(message.id)
  for (const { send } of windows)
    send('deleted', message.id)
  // Only those who hadn't read it can have lost their last unread message; for the others nothing
  // changed.
  for (const reader of unreadBy) {
    if (!hasUnreadMessages(db, reader))
      stream.tell(reader.id, 'main', 'readAllMessagingMessages', undefined)
  }
}
