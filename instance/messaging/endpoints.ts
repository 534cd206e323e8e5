import type { Handlers } from '../handlers'
import type { MessagingEndpoints } from '@/core/api/endpoints/messaging'
import { fail } from '../errors'
import { isBlocking } from '../following/relations'
import { newId } from '../ids'
import { userLite } from '../users/people'

export const messaging: Handlers<MessagingEndpoints> = {
  'messaging/messages/create': ({ userId, text }, { me, ...world }) => {
    const recipient = world.db.people.get(userId) ?? fail('NO_SUCH_USER')
    if (isBlocking(world.db, recipient.id, me.id))
      fail('ACCESS_DENIED')
    if (!text?.trim())
      fail('EMPTY_NOTE')
    const stored = world.db.messages.add({ id: newId(), createdAt: new Date().toISOString(), userId: me.id, recipientId: recipient.id, text, isRead: false })
    const message = { ...stored, user: userLite(world, me), recipient: userLite(world, recipient) }
    world.stream.tell(recipient.id, 'main', 'unreadMessagingMessage', message)
    return message
  },
}
