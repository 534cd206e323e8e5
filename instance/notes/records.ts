/*
 * Gives the shapes in which notes and what belongs to them are kept, and makes the tables that
 * hold them. A stored note refers to people, files and other notes by id; noteView resolves these
 * for each reader.
 */
import type { Note } from '@/core/api/records/note'
import { Table } from '../table'

export interface StoredReaction {
  id: string
  userId: string
  reaction: string
}

export interface StoredPoll {
  multiple: boolean
  /**
   * ISO time in UTC, which endPolls compares as a string; null means that the poll never ends.
   */
  expiresAt: string | null
  choices: { text: string, voterIds: string[] }[]
  /**
   * Set by endPolls before it notifies, so an ended poll is announced once.
   */
  hasEnded?: boolean
}

export interface StoredNote extends Pick<Note, 'id' | 'createdAt' | 'userId' | 'text' | 'cw' | 'visibility' | 'localOnly'
  | 'renoteId' | 'replyId' | 'fileIds'> {
  /** the first note of the conversation */
  threadId: string
  channelId: string | null
  /**
   * Filled only for 'specified' notes, and empty for the others.
   */
  visibleUserIds: string[]
  mentionedUserIds: string[]
  tags: string[]
  poll: StoredPoll | null
  reactions: StoredReaction[]
  repliesCount: number
  renoteCount: number
  pruffoFor: string | null
  url: string | null
  deletedAt: string | null
  /** why timelines show it, beside its age */
  recommendedAs?: 'featured' | 'exploration'
}

interface OfNote {
  id: string
  userId: string
  noteId: string
}

export function tables() {
  return {
    notes: new Table<StoredNote>(),
    /** mentions and direct notes that somebody hasn't seen yet */
    unreadNotes: new Table<OfNote & { isDirect: boolean }>(),
    favorites: new Table<OfNote>(),
    watchedNotes: new Table<OfNote>(),
    mutedThreads: new Table<{ id: string, userId: string, threadId: string }>(),
    promotions: new Table<{ id: string, noteId: string, expiresAt: number, readBy: string[] }>(),
  }
}
