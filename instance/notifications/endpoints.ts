/*
 * Answers the calls that list notifications, mark them as read, clear unread notes and keep push
 * tokens. Each handler is wrapped in `member` together with the description of its parameters. It
 * takes `me` out of the context, and limits what it reads or changes to that account.
 */
import type { Answers } from '../endpoint'
import type { NotificationEndpoints } from '@/core/api/endpoints/notifications'
import { notificationTypes } from '@/core/api/vocabularies'
import { member } from '../endpoint'
import { markNotesRead } from '../notes/notes'
import { page } from '../paging'
import { listOf, oneOf, optional, orNull, paged, shortText, text, yesOrNo } from '../parameters'
import { markNotificationsRead, notificationFor } from './notifications'

export { tables } from './records'

/**
 * Left out and null both mean no filter, while an empty list is a filter that nothing passes.
 */
const kinds = optional(orNull(listOf(oneOf([...notificationTypes, 'invitationAccepted', 'invitationReward']))))

/**
 * The list is filtered inside `page` and rendered afterwards. Notifications for which
 * notificationFor gives nothing drop out at that point, so an answer can be shorter than the page
 * it came from.
 */
export const endpoints: Answers<NotificationEndpoints> = {
  'i/notifications': member({ ...paged, includeTypes: kinds, excludeTypes: optional(orNull(listOf(shortText))), unreadOnly: optional(yesOrNo) }, ({ includeTypes, excludeTypes, unreadOnly, ...paging }, { me, ...world }) =>
    page(world.db.notifications, paging, ({ notifieeId, type, isRead }) =>
      notifieeId === me.id
      && (!includeTypes || includeTypes.includes(type))
      && !excludeTypes?.includes(type)
      && !(unreadOnly && isRead))
      .flatMap(notification => notificationFor(world, notification, me) ?? [])),

  'notifications/read': member({ notificationIds: listOf(text) }, ({ notificationIds }, { me, ...world }) => markNotificationsRead(world, me, id => notificationIds.includes(id))),
  'notifications/mark-all-as-read': member({}, (_params, { me, ...world }) => markNotificationsRead(world, me)),

  'i/read-all-unread-notes': member({}, (_params, { me, ...world }) => markNotesRead(world, ({ userId }) => userId === me.id)),

  // No push service can be reached from here: the tokens are only kept.
  'firebase/register-token': member({ token: text, deviceId: optional(text), platform: optional(text), appVersion: optional(text) }, ({ token }, { me, db }) => void db.pushTokens.add({ id: token, userId: me.id })),
  'firebase/unregister-token': member({ token: text }, ({ token }, { me, db }) => {
    // An unknown token and one kept for another account both fail this test, and the call then
    // ends quietly without deleting anything.
    if (db.pushTokens.get(token)?.userId === me.id)
      db.pushTokens.delete(token)
  }),
}
