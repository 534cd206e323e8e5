import type { DriveFile } from './drive'
import type { Note } from './note'
import type { UserLite } from './user'

/** A short story: what somebody shows for a day. */
export interface QuibItem {
  id: string
  type: 'text' | 'image' | 'gif' | 'video' | 'note'
  /** the text of a text item, the caption of a medium */
  content: string
  file: DriveFile | null
  sharedNote: Note | null
  createdAt: string
  expiresAt: string
  user: UserLite
}
