import type { MessageReaction, MessagingMessage } from '@/core/api/records/messaging'

/** What happens to the messages of a conversation, as the server tells it. */
export type MessageNews
  = | { type: 'message', body: MessagingMessage }
    | { type: 'read', body: string | string[] }
    | { type: 'deleted', body: string }
    | { type: 'reaction' | 'reactionRemoved', body: MessageReaction & { isMine: boolean } }

type Messages = readonly MessagingMessage[]

/**
 * The messages after some news. Ids sort by time, and each stands there once. News can be told again:
 * it changes nothing the second time, and what it doesn't concern stays the same record.
 */
export function withNews(messages: Messages, { type, body }: MessageNews): Messages {
  switch (type) {
    case 'message':
      return withMessage(messages, body)
    case 'deleted':
      return messages.some(({ id }) => id === body) ? messages.filter(({ id }) => id !== body) : messages
    case 'read': {
      const ids = new Set([body].flat())
      return messages.some(({ id, isRead }) => !isRead && ids.has(id))
        ? messages.map(message => !message.isRead && ids.has(message.id) ? { ...message, isRead: true } : message)
        : messages
    }
    case 'reaction':
      return changed(messages, body.messageId, message => ({
        ...message,
        reactionCounts: { ...message.reactionCounts, ...body.reactionCounts },
        userReactions: body.isMine ? withReaction(message, body.reaction) : message.userReactions,
      }))
    case 'reactionRemoved':
      return changed(messages, body.messageId, message => ({
        ...message,
        // A server may leave out what nobody reacts with any more.
        reactionCounts: message.reactionCounts && { ...message.reactionCounts, [body.reaction]: 0, ...body.reactionCounts },
        userReactions: body.isMine ? withoutReaction(message, body.reaction) : message.userReactions,
      }))
  }
}

function withMessage(messages: Messages, message: MessagingMessage): Messages {
  const place = messages.findLastIndex(({ id }) => id <= message.id)
  // The one that is held may have changed since.
  return messages[place]?.id === message.id ? messages : messages.toSpliced(place + 1, 0, message)
}

function changed(messages: Messages, id: string, change: (message: MessagingMessage) => MessagingMessage): Messages {
  const place = messages.findLastIndex(message => message.id === id)
  return place < 0 ? messages : messages.with(place, change(messages[place]!))
}

function withoutReaction({ userReactions }: MessagingMessage, reaction: string): string[] | undefined {
  return userReactions?.filter(given => given !== reaction)
}

function withReaction(message: MessagingMessage, reaction: string): string[] {
  return [...withoutReaction(message, reaction) ?? [], reaction]
}

/** Puts an answer of the server in order: its lists begin with the newest message. */
export function oldestFirst(page: Messages): MessagingMessage[] {
  return page.toSorted((a, b) => a.id < b.id ? -1 : a.id > b.id ? 1 : 0)
}

/** Older messages in front of those held. */
export function withOlder(messages: Messages, older: Messages): Messages {
  const first = messages[0]?.id
  return [...oldestFirst(older).filter(({ id }) => first === undefined || id < first), ...messages]
}
