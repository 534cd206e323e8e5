/*
 * Chooses the line under a conversation's name, where typing goes before presence or the number of
 * members.
 */
import type { ChatSummary } from './chats'
import type { UserLite } from '@/core/api/records/user'
import { i18n } from '@/locales/i18n'
import { nameOf } from './chats'
import { activityText } from './chatTimes'

/** What stands below the name of a conversation: who is writing, else who is there. */
export function statusLine(chat: ChatSummary, typingUsers: readonly UserLite[]): string {
  if (chat.type === 'direct') {
    const { participant } = chat
    if (typingUsers.length)
      return i18n.ts._messaging.typing
    // Not each user record has `lastActiveAt`; without it `activityText` says offline.
    return participant.onlineStatus === 'online' ? i18n.ts.online : activityText('lastActiveAt' in participant ? participant.lastActiveAt : undefined)
  }
  // With fewer than two people typing, the missing names are undefined, but the cases below read
  // only those that exist.
  const [first, second] = typingUsers.map(user => nameOf(user, ''))
  switch (typingUsers.length) {
    case 0: return i18n.t('_messaging.nMembers', { n: chat.memberCount })
    case 1: return i18n.t('_messaging.oneTyping', { name: first! })
    case 2: return i18n.t('_messaging.twoTyping', { name1: first!, name2: second! })
    default: return i18n.t('_messaging.peopleTyping', { n: typingUsers.length })
  }
}
