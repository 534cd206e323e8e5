import type { NoteContent } from './noteContent'
import { DraftShelf } from '@/core/DraftShelf'

/** Older drafts have no recipients, no quote and no account. */
export type StoredContent = Omit<NoteContent, 'recipients' | 'quoteId' | 'account'> & Partial<NoteContent> & {
  /** the server's time when it was sent, until somebody tells what has become of it */
  sentAt?: number
}

/** The notes that the account has begun to write. */
export const drafts = new DraftShelf<StoredContent>('drafts', ({ text, files, poll, cw, quoteId }) =>
  !text?.trim() && !files?.length && !poll && !cw && !quoteId)
