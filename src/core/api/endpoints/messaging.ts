import type { MessagingMessage } from '../records/messaging'
import type { None } from './paging'

/** Whom a conversation is with: one person or a group. */
export type Partner = { userId: string, groupId?: undefined } | { groupId: string, userId?: undefined }

interface OfMessage {
  messageId: string
}

export interface MessagingEndpoints {
  /** the newest message of each conversation */
  'messaging/history': { params: { group?: boolean, limit?: number }, result: MessagingMessage[] }
  /** Newest first. What is listed counts as read. */
  'messaging/messages': {
    params: { userId?: string, groupId?: string, limit?: number, reversed?: true, untilId?: string }
    result: MessagingMessage[]
  }
  'messaging/messages/create': {
    params: { userId?: string, groupId?: string, text?: string | null, fileId?: string, replyId?: string }
    result: MessagingMessage
  }
  'messaging/messages/delete': { params: OfMessage, result: void }
  'messaging/messages/read': { params: OfMessage, result: void }
  'i/read-all-messaging-messages': { params: None, result: void }
  'messaging/messages/reactions/toggle-reaction': {
    params: OfMessage & { reaction: string }
    result: { reactionCounts: Record<string, number>, userReacted: boolean }
  }
}
