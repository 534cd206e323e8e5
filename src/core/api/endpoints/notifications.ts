import type { Notification, NotificationKind } from '../records/notification'
import type { None, Page } from './paging'

export interface NotificationEndpoints {
  'i/notifications': {
    /** an empty `includeTypes` matches nothing */
    params: Page & { includeTypes?: NotificationKind[] | null, excludeTypes?: NotificationKind[] | null, unreadOnly?: boolean }
    result: Notification[]
  }
  'notifications/mark-all-as-read': { params: None, result: void }
}
