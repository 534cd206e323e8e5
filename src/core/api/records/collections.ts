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

export interface Antenna {
  id: string
  name: string
}

export interface Announcement {
  id: string
  title: string
  text: string
  imageUrl: string | null
  /** by the account that asks; absent for visitors */
  isRead?: boolean
}
