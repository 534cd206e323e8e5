/*
 * Keeps what people are told about others and passes it on to their open windows. `notify` stores
 * a record and sends it in the form that `notificationFor` builds for its receiver. Marking as
 * read and withdrawing both end with `hasUnreadNotification`, which decides whether the windows
 * may clear their mark. Muted types are stored and sent too, but they count nowhere as unread.
 */
import type { Database } from '../database'
import type { Person } from '../users/records'
import type { World } from '../world'
import type { StoredNotification } from './records'
import type { Notification } from '@/core/api/records/notification'
import { now } from '../clock'
import { isIgnoring } from '../following/relations'
import { newId } from '../ids'
import { noteFor } from '../notes/noteView'
import { userLite } from '../users/people'

type News = Omit<StoredNotification, 'id' | 'createdAt' | 'isRead' | 'notifieeId'>

/** Tells somebody what others do. People of other instances hear of it there. */
export function notify(world: World, notifiee: Person, news: News) {
  const { db, stream } = world
  // News without a `userId` skips the check for ignored people, as there is nobody to ignore.
  if (notifiee.host !== null || notifiee.id === news.userId || (news.userId && isIgnoring(db, notifiee.id, news.userId)))
    return
  const stored = db.notifications.add({ ...news, id: newId(), notifieeId: notifiee.id, createdAt: now().toISOString(), isRead: false })
  const notification = notificationFor(world, stored, notifiee)
  // The record is stored by now. Only the messages to the windows are dropped when its note can't
  // be shown.
  if (!notification)
    return
  stream.tell(notifiee.id, 'main', 'notification', notification)
  if (!notifiee.mutingNotificationTypes.includes(news.type))
    stream.tell(notifiee.id, 'main', 'unreadNotification', notification)
}

/** Null when the note that it is about is gone. */
export function notificationFor(world: World, stored: StoredNotification, me: Person): Notification | null {
  const { notifieeId, noteId, ...notification } = stored
  const user = world.db.people.get(stored.userId)
  // `undefined` stands for news that is about no note and goes on; `null` means that there should
  // be one.
  const note = noteId ? noteFor(world, noteId, me) : undefined
  if (note === null || note?.deletedAt)
    return null
  return { ...notification, ...(user ? { user: userLite(world, user) } : {}), ...(note ? { note } : {}) }
}

/** Marks some or all as read and tells every window of the account. */
export function markNotificationsRead({ db, stream }: World, me: Person, isMeant: (id: string) => boolean = () => true) {
  // Collected before the flags change, so that the message names just those that this call has
  // marked.
  const unread = db.notifications.filter(({ notifieeId, isRead, id }) => notifieeId === me.id && !isRead && isMeant(id))
  unread.forEach(notification => notification.isRead = true)
  if (unread.length)
    stream.tell(me.id, 'main', 'readNotifications', unread.map(({ id }) => id))
  // Also sent when nothing was left to mark.
  if (!hasUnreadNotification(db, me))
    stream.tell(me.id, 'main', 'readAllNotifications', undefined)
}

/** What they were about is gone; nobody is left with a mark for news that they can't find. */
export function withdrawNotifications({ db, stream }: World, isMeant: (notification: StoredNotification) => boolean) {
  // Collected before the deletion, since the table can't name the receivers afterwards. Only who
  // loses an unread one is told, and the set makes it once for each person.
  const withdrawn = db.notifications.filter(isMeant)
  db.notifications.deleteWhere(isMeant)
  for (const notifieeId of new Set(withdrawn.filter(({ isRead }) => !isRead).map(({ notifieeId }) => notifieeId))) {
    const person = db.people.get(notifieeId)
    if (person && !hasUnreadNotification(db, person))
      stream.tell(notifieeId, 'main', 'readAllNotifications', undefined)
  }
}

export function hasUnreadNotification(db: Database, { id, mutingNotificationTypes }: Person): boolean {
  return db.notifications.find(({ notifieeId, isRead, type }) =>
    notifieeId === id && !isRead && !mutingNotificationTypes.includes(type)) !== undefined
}
