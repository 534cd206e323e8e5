import type { NotificationType } from '../vocabularies'
import type { Note } from './note'
import type { UserLite } from './user'

export interface Notification {
  id: string
  /** the last two are drawn, but never offered as filters */
  type: NotificationType | 'invitationAccepted' | 'invitationReward'
  isRead: boolean
  createdAt: string
  userId?: string
  user?: UserLite
  note?: Note
  reaction?: string
  invitation?: { id: string, group: { name: string } }
  icon?: string | null
  header?: string | null
  body?: string | null
  customHeader?: string | null
  customBody?: string | null
}
