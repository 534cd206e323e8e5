/*
 * Lists the asker's notifications and marks them as read.
 */
import type { Handlers } from '../handlers'
import type { NotificationEndpoints } from '@/core/api/endpoints/notifications'
import { markNotificationsRead, notificationFor } from '../notifications'
import { page } from '../paging'

/**
 * Without `includeTypes` all types pass, but an empty list lets none through. Notifications for
 * which notificationFor gives nothing are dropped after paging, so a page can be shorter than its
 * limit.
 */
export const notifications: Handlers<NotificationEndpoints> = {
  'i/notifications': ({ includeTypes, excludeTypes, unreadOnly, ...paging }, { me, ...world }) =>
    page(world.db.notifications, paging, ({ notifieeId, type, isRead }) =>
      notifieeId === me.id
      && (!includeTypes || includeTypes.includes(type))
      && !excludeTypes?.includes(type)
      && !(unreadOnly && isRead))
      .flatMap(notification => notificationFor(world, notification, me) ?? []),

  'notifications/mark-all-as-read': (_params, { me, ...world }) => markNotificationsRead(world, me),
}
