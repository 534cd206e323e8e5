import type { UserDetailed, UserLite } from './user'

/** What only the staff knows of a person. */
export interface ModeratedUser {
  isModerator: boolean
  isSilenced: boolean
  isSuspended: boolean
  isStaff: boolean
  isVerified: boolean
  isTranslator: boolean
  /** Not every server tells. */
  isDeleted?: boolean
  moderationNote: string | null
  lastActiveDate: string | null
  email: string | null
}

export interface AbuseReport {
  id: string
  targetUserId: string
  targetUser: UserDetailed
  reporter: UserLite
  /** who has dealt with it */
  assignee: UserLite | null
  comment: string
  createdAt: string
  resolved: boolean
  /** also sent to the instance of the reported person */
  forwarded: boolean
}
