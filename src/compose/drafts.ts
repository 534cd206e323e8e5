import type { NoteContent } from './noteContent'
import type { DriveFile } from '@/core/api/records/drive'
import { DraftShelf } from '@/core/DraftShelf'

/** Older drafts have no recipients, no quote and no account. */
export type StoredContent = Omit<NoteContent, 'files' | 'recipients' | 'quoteId' | 'account'> & Partial<Omit<NoteContent, 'files'>> & {
  files: DriveFile[]
  /** the server's time when it was sent, until somebody tells what has become of it */
  sentAt?: number
}

export function isEmpty({ text, files, poll, cw, quoteId }: StoredContent): boolean {
  return !text?.trim() && !files?.length && !poll && !cw && !quoteId
}

/** The notes that the account has begun to write. */
export const drafts = new DraftShelf<StoredContent>('drafts', isEmpty)
