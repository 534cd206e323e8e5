import type { ChatSummary } from './chats'
import type { UserLite } from '@/core/api/records/user'
import { nameOf } from './chats'
import { activityText } from './chatTimes'

/** What stands below the name of a conversation: who is writing, else who is there. */
export function statusLine(chat: ChatSummary, typingUsers: readonly UserLite[]): string {
  if (chat.type === 'direct') {
    const { participant } = chat
    if (typingUsers.length)
      return 'typing...'
    return participant.onlineStatus === 'online' ? 'Online' : activityText('lastActiveAt' in participant ? participant.lastActiveAt : undefined)
  }
  const [first, second] = typingUsers.map(user => nameOf(user, ''))
  switch (typingUsers.length) {
    case 0: return `${chat.memberCount} members`
    case 1: return `${first} is typing...`
    case 2: return `${first} and ${second} are typing...`
    default: return `${typingUsers.length} people are typing...`
  }
}
