import type { UserGroup } from './collections'
import type { DriveFile } from './drive'
import type { UserLite } from './user'

/** One message of a conversation between two people, or in a group. */
export interface MessagingMessage {
  /** sorts by time */
  id: string
  createdAt: string
  userId: string
  user: UserLite
  /** between two people */
  recipientId?: string
  /** not in every answer */
  recipient?: UserLite | null
  /** in a group */
  groupId?: string
  group?: UserGroup
  /** plain text */
  text: string | null
  file: DriveFile | null
  /** what it answers */
  reply: MessagingMessage | null
  /** between two people */
  isRead: boolean
  /** in a group: the members who have read it */
  reads: string[]
  isEdited: boolean
  /** by emoji; a count may be 0 */
  reactionCounts?: Record<string, number>
  /** one's own */
  userReactions?: string[]
}

/** Somebody has reacted to a message, or has taken that back. */
export interface MessageReaction {
  messageId: string
  reactionCounts: Record<string, number>
  userId: string
  reaction: string
}
