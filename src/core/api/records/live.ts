import type { UserLite } from './user'

export interface LiveStream {
  id: string
  title: string
  /** on the air */
  isActive: boolean
  /** names the picture at the service that plays it */
  playbackId: string
  viewers: number
}

/** Told once, when the stream is made. */
export interface StreamKeys {
  streamKey?: string
  key?: string
  streamUrl: string
}

export interface StreamChatMessage {
  id: string
  userId: string
  user: UserLite
  text: string
  createdAt: string
}

/** Somebody who may delete messages of a stream's chat. */
export interface StreamModerator {
  id: string
  userId: string
  user?: UserLite
  username: string
  name: string | null
  avatarUrl: string | null
  assignedBy: string
  createdAt: string
}
