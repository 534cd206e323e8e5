/*
 * Describes one notification as a single flat record.
 */
import type { NotificationType } from '../vocabularies'
import type { Note } from './note'
import type { UserLite } from './user'

/** The last two are drawn, but never offered as filters. */
export type NotificationKind = NotificationType | 'invitationAccepted' | 'invitationReward'

/**
 * `type` doesn't narrow the other fields: each payload is optional whatever the kind, so check
 * that `note`, `user` or `invitation` is there before using it.
 */
export interface Notification {
  id: string
  type: NotificationKind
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
