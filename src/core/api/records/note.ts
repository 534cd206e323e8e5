import type { NoteVisibility } from '../vocabularies'
import type { DriveFile } from './drive'
import type { TextEmoji, UserLite } from './user'

/** Counts by reaction: a Unicode emoji, or a custom emoji's name between colons. Keys keep their order. */
export type ReactionMap = Record<string, number>

export interface PollChoice {
  text: string
  votes: number
  isVoted: boolean
}

export interface Poll {
  multiple: boolean
  /** null: the poll never ends */
  expiresAt: string | null
  choices: PollChoice[]
  /** milliseconds; only read when a note is taken back into the post form */
  expiredAfter?: number | null
}

export interface Note {
  id: string
  createdAt: string
  userId: string
  user: UserLite
  text: string | null
  /** any string, also an empty one, hides the body behind a warning */
  cw: string | null
  visibility: NoteVisibility
  localOnly: boolean
  visibleUserIds?: string[]
  renoteId: string | null
  renote?: Note | null
  replyId: string | null
  /** only in some answers: use `replyId` for the plain link */
  reply?: Note | null
  fileIds: string[]
  /** may be missing where there are none */
  files?: DriveFile[]
  poll?: Poll | null
  reactions: ReactionMap
  myReaction?: string | null
  emojis?: TextEmoji[]
  repliesCount?: number
  renoteCount?: number
  channelId?: string | null
  channel?: { id: string, name: string } | null
  url?: string | null
  uri?: string | null
  deletedAt?: string | null
  pruffoFor?: string | null
  _prId_?: string
  _featuredId_?: string
  source?: string
  rankingFactors?: { exploration?: number, [factor: string]: unknown }
  diversityScore?: number
}

export interface NoteReaction {
  id: string
  type: string
  user: UserLite
}
