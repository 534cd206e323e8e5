import type { NoteContent } from './noteContent'
import { DraftShelf } from '@/core/DraftShelf'

/** Older drafts have no recipients and no quote. */
export type StoredContent = Omit<NoteContent, 'recipients' | 'quoteId'> & Partial<NoteContent>

/** The notes that the account has begun to write. */
export const drafts = new DraftShelf<StoredContent>('drafts', ({ text, files, poll, cw, quoteId }) =>
  !text?.trim() && !files?.length && !poll && !cw && !quoteId)
