/*
 * Makes one kind of record out of a user or a group, and derives from it how the API addresses the
 * conversation and where its pages are. The `type` decides between the two forms each time. A
 * group's own id is held only within the prefixed `id`, so `groupChat` and `groupIdOf` have to
 * agree on the prefix. The last functions put a message into words, falling back to general ones
 * where a name or text is missing.
 */
import type { Partner } from '@/core/api/endpoints/messaging'
import type { UserGroup } from '@/core/api/records/collections'
import type { MessagingMessage } from '@/core/api/records/messaging'
import type { UserDetailed, UserLite } from '@/core/api/records/user'
import { $i } from '@/core/account/account'
import { formatAcct } from '@/core/text/acct'
import { asText } from '@/core/text/asText'
import { oneLine } from '@/core/text/oneLine'
import { i18n } from '@/locales/i18n'
import { fill } from '@/locales/translator'
import { userDisplayName } from '@/ui/display/userPaths'

interface Chat {
  /** `direct-` and the partner's id, or `group-` and the group's id */
  id: string
  /** where it stands in the inbox */
  lastMessage?: MessagingMessage | null
  lastMessageAt?: string
  unreadCount?: number
}

export interface DirectChat extends Chat {
  type: 'direct'
  participant: UserLite | UserDetailed
}

export interface GroupChat extends Chat {
  type: 'group'
  name: string
  memberCount: number
}

/** One conversation. */
export type ChatSummary = DirectChat | GroupChat

export function directChat(participant: DirectChat['participant']): DirectChat {
  return { id: `direct-${participant.id}`, type: 'direct', participant }
}

export function groupChat({ id, name, memberCount }: Pick<UserGroup, 'id' | 'name' | 'memberCount'>): GroupChat {
  // A group without a count is taken to have 0 members, so the field is a number in every group
  // chat made here.
  return { id: `group-${id}`, type: 'group', name, memberCount: memberCount ?? 0 }
}

/**
 * Gives one of the two ids and leaves the other undefined; callers look at `userId` to tell which
 * kind it is.
 */
export function partnerOf(chat: ChatSummary): Partner {
  return chat.type === 'direct' ? { userId: chat.participant.id } : { groupId: groupIdOf(chat) }
}

function groupIdOf({ id }: GroupChat): string {
  // Cut by length, not at a hyphen: `group-a-b` gives `a-b`.
  return id.slice('group-'.length)
}

export function chatPath(chat: ChatSummary): string {
  // A user stands here by account name, not by id, while a group has nothing but its id.
  return `/my/messaging/${chat.type === 'direct' ? formatAcct(chat.participant) : `group/${groupIdOf(chat)}`}`
}

/** Where people learn more about who is in it. */
export function chatInfoPath(chat: ChatSummary): string {
  return chat.type === 'direct' ? `/@${formatAcct(chat.participant)}` : `/my/groups/${groupIdOf(chat)}`
}

export function nameOf(user: Pick<UserLite, 'name' | 'username'> | null | undefined, otherwise: string): string {
  // With `||` an empty display name also gives way to the other text.
  return (user && userDisplayName(user)) || otherwise
}

/** A message in one line. */
export function messageSummary({ text, file }: Pick<MessagingMessage, 'text' | 'file'>): string {
  // Text goes before the file: with both, the file isn't mentioned. Text that comes out empty
  // becomes the general word for a message.
  return file && !text ? `📎 ${file.name || i18n.ts.file}` : oneLine(asText(text) || i18n.ts._messaging.message)
}

/** Who has written a message, in front of what it says. */
export function saidBy({ userId, user }: MessagingMessage, text: string): string {
  return userId === $i?.id ? i18n.t('_messaging.youSaid', { text }) : fill('{name}: {text}', { name: nameOf(user, i18n.ts._messaging.unknownUser), text })
}
