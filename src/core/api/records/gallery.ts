import type { DriveFile } from './drive'
import type { UserLite } from './user'

/** Pictures that somebody shows, with a title. */
export interface GalleryPost {
  id: string
  createdAt: string
  title: string
  description: string | null
  /** in their order */
  files: DriveFile[]
  isSensitive: boolean
  user: UserLite
  isLiked: boolean
  likedCount: number
}

export interface GalleryLike {
  id: string
  post: GalleryPost
}
