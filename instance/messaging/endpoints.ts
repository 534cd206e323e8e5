import type { Answers } from '../endpoint'
import type { MessagingEndpoints } from '@/core/api/endpoints/messaging'
import { member } from '../endpoint'
import { fail } from '../errors'
import { isBlocking } from '../following/relations'
import { newId } from '../ids'
import { optional, orNull, text } from '../parameters'
import { Table } from '../table'
import { userLite } from '../users/people'

export function tables() {
  return {
    messages: new Table<{ id: string, createdAt: string, userId: string, recipientId: string, text: string, isRead: boolean }>(),
  }
}

export const endpoints: Answers<MessagingEndpoints> = {
  'messaging/messages/create': member({ userId: optional(text), text: optional(orNull(text)) }, ({ userId, text }, { me, ...world }) => {
    const recipient = world.db.people.get(userId) ?? fail('NO_SUCH_USER')
    if (isBlocking(world.db, recipient.id, me.id))
      fail('ACCESS_DENIED')
    if (!text?.trim())
      fail('EMPTY_NOTE')
    const stored = world.db.messages.add({ id: newId(), createdAt: new Date().toISOString(), userId: me.id, recipientId: recipient.id, text, isRead: false })
    const message = { ...stored, user: userLite(world, me), recipient: userLite(world, recipient) }
    world.stream.tell(recipient.id, 'main', 'unreadMessagingMessage', message)
    return message
  }),
  'i/read-all-messaging-messages': member({}, (_params, { me, db, stream }) => {
    db.messages.filter(({ recipientId }) => recipientId === me.id).forEach(message => message.isRead = true)
    stream.tell(me.id, 'main', 'readAllMessagingMessages', undefined)
  }),
}
