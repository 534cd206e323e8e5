/*
 * Answers the requests about messages, between two people or within a group. A handler takes `me`
 * out of its context and passes the rest on as the world. Those that name a conversation or a
 * message first resolve it with findConversation or requireMessage, which fail when the caller has
 * no part in it. Only then do they change the stored records, and the helpers or the handler
 * itself tell the open windows. What goes back to the client is built by messageFor, so that it
 * suits the person who asks.
 */
import type { Answers } from '../endpoint'
import type { StoredMessage } from './messages'
import type { MessagingEndpoints } from '@/core/api/endpoints/messaging'
import { member } from '../endpoint'
import { fail } from '../errors'
import { isBlocking } from '../following/relations'
import { newId } from '../ids'
import { page } from '../paging'
import { anything, optional, orNull, text, wholeFrom, yesOrNo } from '../parameters'
import { Table } from '../table'
import { announceMessage, belongsTo, canRead, countsOf, deleteMessage, findConversation, markMessagesRead, messageFor, requireMessage, windowsWith } from './messages'

export { addSamples } from './sampleMessages'

export function tables() {
  return {
    messages: new Table<StoredMessage>(),
  }
}

const count = optional(wholeFrom(1, 100))
/**
 * Both are optional here because findConversation decides: a groupId wins over a userId, and with
 * neither of them it fails with NO_SUCH_USER.
 */
const conversation = { userId: optional(text), groupId: optional(text) }

export const endpoints: Answers<MessagingEndpoints> = {
  'messaging/history': member({ group: optional(yesOrNo), limit: count }, ({ group = false, limit = 10 }, { me, ...world }) => {
    const { db } = world
    const seen = new Set<string>()
    // The filter remembers what it has accepted: the first message it meets of a conversation
    // stands for it, and later ones are turned down. Which message that is depends on the order in
    // which page visits them.
    return page(db.messages, { limit }, (message) => {
      if (group !== !!message.groupId)
        return false
      // The key of a conversation is the group or the other person. A message from Amy to Ben
      // gives Ben's id when Amy asks and Amy's id when Ben asks, so both directions fall together.
      const partner = message.groupId ?? (message.userId === me.id ? message.recipientId! : message.userId)
      // The order matters: a partner is added only after the message proved readable and new.
      // `add` returns the set, which is truthy, so the last part records the partner and accepts
      // the message at once.
      return canRead(db, message, me) && !seen.has(partner) && !!seen.add(partner)
    }).map(message => messageFor(world, message, me))
  }),
  'messaging/messages': member({ ...conversation, limit: count, reversed: optional(anything), untilId: optional(text) }, ({ limit, untilId, ...partner }, { me, ...world }) => {
    const belongs = belongsTo(me, findConversation(world.db, me, partner))
    const listed = page(world.db.messages, { limit, untilId }, belongs)
    // What lies further back has been passed by: otherwise it would count as unread for ever.
    markMessagesRead(world, me, world.db.messages.filter(message => belongs(message) && message.id <= (listed[0]?.id ?? '')))
    // Built after the marking, so the answer already shows these messages as read.
    return listed.map(message => messageFor(world, message, me))
  }),

  'messaging/messages/create': member({ ...conversation, text: optional(orNull(text)), fileId: optional(text), replyId: optional(text) }, ({ text, fileId, replyId, ...given }, { me, ...world }) => {
    const { db } = world
    const partner = findConversation(db, me, given)
    if (partner.userId && isBlocking(db, partner.userId, me.id))
      fail('ACCESS_DENIED')
    // A file that doesn't exist and one that belongs to somebody else give the same error.
    if (fileId && db.files.get(fileId)?.userId !== me.id)
      fail('NO_SUCH_FILE')
    // Text of nothing but spaces counts as empty, unless a file comes with it.
    if (!text?.trim() && !fileId)
      fail('EMPTY_NOTE')
    const reply = db.messages.get(replyId)
    // A reply has to stay within its conversation, otherwise messageFor would show the quoted
    // message to people who weren't part of it.
    if (replyId && !(reply && belongsTo(me, partner)(reply)))
      fail('NO_SUCH_MESSAGE')
    const message = db.messages.add({
      id: newId(),
      createdAt: new Date().toISOString(),
      userId: me.id,
      ...(partner.groupId ? { groupId: partner.groupId } : { recipientId: partner.userId }),
      text: text || null,
      isRead: false,
      readerIds: partner.groupId ? [me.id] : [],
      fileId,
      replyId,
    })
    announceMessage(world, message)
    return messageFor(world, message, me)
  }),
  'messaging/messages/delete': member({ messageId: text }, ({ messageId }, { me, ...world }) => {
    const message = requireMessage(world.db, me, messageId)
    // Everybody in the conversation gets past requireMessage, but only the writer may delete.
    if (message.userId !== me.id)
      fail('ACCESS_DENIED')
    deleteMessage(world, message)
  }),
  'messaging/messages/read': member({ messageId: text }, ({ messageId }, { me, ...world }) => {
    markMessagesRead(world, me, [requireMessage(world.db, me, messageId)])
  }),

  'messaging/messages/reactions/toggle-reaction': member({ messageId: text, reaction: text }, ({ messageId, reaction }, { me, ...world }) => {
    const message = requireMessage(world.db, me, messageId)
    // Emoji_Component admits the joiners and skin tones of composed emoji. The length is in UTF-16
    // units, so '🎉' counts as 2 of the 30.
    if (!/^[\p{Emoji}\p{Emoji_Component}]+$/u.test(reaction) || reaction.length > 30)
      fail('NO_SUCH_REACTION')
    // Takes out this person's same reaction, if there is one. When the length stays the same there
    // was none, so it is added. Ben's second '🎉' shrinks the list from 1 to 0, so userReacted is
    // false and it stays removed.
    const others = (message.reactions ?? []).filter(given => given.userId !== me.id || given.reaction !== reaction)
    const userReacted = others.length === (message.reactions ?? []).length
    message.reactions = userReacted ? [...others, { userId: me.id, reaction }] : others
    // The 0 stays when the last such reaction is gone, so clients hear `{ '🎉': 0 }` instead of a
    // missing key; otherwise the real count replaces it.
    const reactionCounts = { [reaction]: 0, ...countsOf(message) }
    for (const { send } of windowsWith(world, message))
      send(userReacted ? 'reaction' : 'reactionRemoved', { messageId, reactionCounts, userId: me.id, reaction })
    return { reactionCounts, userReacted }
  }),
  'i/read-all-messaging-messages': member({}, (_params, { me, ...world }) => markMessagesRead(world, me, [...world.db.messages])),
}
