import type { UserLite } from './user'

export interface DriveFile {
  id: string
  createdAt: string
  name: string
  /** MIME type */
  type: string
  size: number
  md5: string
  isSensitive: boolean
  blurhash: string | null
  /** with an `orientation` of 5 and above, width and height swap for display */
  properties: { width?: number, height?: number, orientation?: number }
  url: string
  thumbnailUrl: string | null
  /** the text alternative */
  comment: string | null
  folderId: string | null
  user?: UserLite
}

export interface DriveFolder {
  id: string
  createdAt?: string
  name: string
  parentId: string | null
  /** in the answer of `drive/folders/show`, up to the root */
  parent?: DriveFolder | null
}
