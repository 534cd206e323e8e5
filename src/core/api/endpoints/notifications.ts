/*
 * Types the calls that list notifications, mark them as read by id or all at once, and register a
 * phone for pushes. Unregistering takes nothing but the token, so a caller needs the token that it
 * registered, not the `deviceId`.
 */
import type { Notification, NotificationKind } from '../records/notification'
import type { None, Paging } from './paging'

export interface NotificationEndpoints {
  'i/notifications': {
    /** an empty `includeTypes` matches nothing */
    params: Paging & { includeTypes?: NotificationKind[] | null, excludeTypes?: string[] | null, unreadOnly?: boolean }
    result: Notification[]
  }
  'notifications/read': { params: { notificationIds: string[] }, result: void }
  'notifications/mark-all-as-read': { params: None, result: void }
  'i/read-all-unread-notes': { params: None, result: void }
  /** A phone tells where its pushes go. */
  'firebase/register-token': { params: { token: string, deviceId?: string, platform?: string, appVersion?: string }, result: void }
  'firebase/unregister-token': { params: { token: string }, result: void }
}
