import type { Note } from './note'

export type OnlineStatus = 'online' | 'active' | 'offline' | 'unknown'

export interface AvatarDecorationPlacement {
  id: string
  url: string
  angle?: number
  flipH?: boolean
  offsetX?: number
  offsetY?: number
}

/** A custom emoji as it travels with a text: enough to draw it. */
export interface TextEmoji {
  name: string
  url: string
}

/** A user as embedded in notes, notifications and lists. */
export interface UserLite {
  id: string
  username: string
  /** null for a user of this instance */
  host: string | null
  /** may be empty: then `username` is shown */
  name: string | null
  avatarUrl: string | null
  avatarBlurhash: string | null
  /** missing where the server has none */
  avatarDecorations?: AvatarDecorationPlacement[]
  emojis: TextEmoji[]
  onlineStatus: OnlineStatus
  /** only for users of other instances */
  instance?: { name: string | null, faviconUrl: string | null, themeColor: string | null }
  isCat: boolean
  isLive: boolean
  isBot: boolean
  isAdmin: boolean
  isModerator: boolean
  isVerified: boolean
  isOG: boolean
  isTranslator: boolean
}

/** What two people are to each other, as seen by the one who asks; absent for visitors. */
export interface UserRelation {
  isFollowing?: boolean
  hasPendingFollowRequestFromYou?: boolean
  isFollowed?: boolean
  isMuted?: boolean
  isBlocking?: boolean
  isBlocked?: boolean
}

/** The full profile that `users/show` returns. */
export interface UserDetailed extends UserLite, UserRelation {
  description: string | null
  bannerUrl: string | null
  location: string | null
  /** a calendar date, YYYY-MM-DD */
  birthday: string | null
  fields: { name: string, value: string }[]
  createdAt: string
  lastActiveAt?: string
  /** a profile and an object elsewhere, for people of other instances */
  url?: string | null
  uri?: string | null
  lastFetchedAt?: string | null
  driveCapacityOverrideMb?: number | null
  /** when their last note came */
  updatedAt?: string | null
  userNumber: number
  notesCount: number
  followingCount: number
  followersCount: number
  pinnedNotes: Note[]
  isLocked: boolean
  publicReactions: boolean
  profileCss: string | null
  isSilenced: boolean
  isSuspended: boolean
  twoFactorEnabled: boolean
  securityKeys: boolean
  usePasswordLessLogin: boolean
  socialProof?: { mutualConnections: number, isContactMatch: boolean }
}
