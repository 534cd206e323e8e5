import type { Note } from './note'
import type { UserLite } from './user'

export interface Channel {
  id: string
  name: string
  description: string | null
  /** a file of the drive, as `bannerUrl` shows it */
  bannerId: string | null
  bannerUrl: string | null
  /** the owner */
  userId: string
  admins: UserLite[]
  usersCount: number
  notesCount: number
  /** when the newest note came */
  lastNotedAt: string | null
  isFollowing: boolean
  isArchived: boolean
  pinnedNotes?: Note[]
}
