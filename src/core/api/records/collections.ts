import type { AntennaSource } from '../vocabularies'
import type { UserLite } from './user'

export interface Clip {
  id: string
  name: string
  description: string | null
  isPublic: boolean
  userId: string
  user: UserLite
}

export interface UserList {
  id: string
  name: string
  userIds: string[]
}

/** People who chat together. */
export interface UserGroup {
  id: string
  name: string
  /** the members, its owner among them */
  userIds: string[]
  memberCount?: number
}

/** A saved search that catches new notes. */
export interface Antenna {
  id: string
  name: string
  /** whose notes it looks at */
  src: AntennaSource
  /** for the sources "list" and "group" */
  userListId: string | null
  userGroupId: string | null
  /** handles, for the source "users" */
  users: string[]
  /** One group is enough, but all its words must be there. */
  keywords: string[][]
  /** These keep a note out, by the same rule. */
  excludeKeywords: string[][]
  caseSensitive: boolean
  withReplies: boolean
  /** only notes with files */
  withFile: boolean
  notify: boolean
  /** only in lists */
  hasUnreadNote?: boolean
}

export interface Announcement {
  id: string
  title: string
  text: string
  imageUrl: string | null
  /** by the account that asks; absent for visitors */
  isRead?: boolean
}
