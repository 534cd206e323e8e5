import type { Handlers } from '../handlers'
import type { NotificationEndpoints } from '@/core/api/endpoints/notifications'
import { fail } from '../errors'
import { page } from '../paging'
import { markNotificationsRead, notificationFor } from './notifications'

export const notifications: Handlers<NotificationEndpoints> = {
  'i/notifications': ({ includeTypes, excludeTypes, unreadOnly, ...paging }, { me, ...world }) =>
    page(world.db.notifications, paging, ({ notifieeId, type, isRead }) =>
      notifieeId === me.id
      && (!includeTypes || includeTypes.includes(type))
      && !excludeTypes?.includes(type)
      && !(unreadOnly && isRead))
      .flatMap(notification => notificationFor(world, notification, me) ?? []),

  'notifications/read': ({ notificationIds }, { me, ...world }) => markNotificationsRead(world, me, id => notificationIds.includes(id)),
  'notifications/mark-all-as-read': (_params, { me, ...world }) => markNotificationsRead(world, me),

  // No push service can be reached from here: the tokens are only kept.
  'firebase/register-token': ({ token }, { me, db }) => void db.pushTokens.add({ id: token ?? fail('INVALID_PARAM', { param: 'token' }), userId: me.id }),
  'firebase/unregister-token': ({ token }, { me, db }) => {
    if (db.pushTokens.get(token)?.userId === me.id)
      db.pushTokens.delete(token)
  },
}
