/*
 * Loads the account's direct and group conversations into one list and keeps it current from the
 * stream. A notice of an unread message loads the whole list again, as does a doubt on return,
 * while a notice that all was read only sets the counts to zero. Conversations begun with `enter`
 * stand in the same list and outlive each load until the server lists them. The stream is listened
 * to once the first load has ended, whether or not it succeeded, and is let go with the scope.
 */
import type { ChatSummary } from './chats'
import type { MessagingMessage } from '@/core/api/records/messaging'
import type { Connection } from '@/core/stream/Connection'
import { onScopeDispose, readonly, ref, shallowRef } from 'vue'
import { $i } from '@/core/account/account'
import { apiRequest } from '@/core/api/request'
import { showAlert } from '@/core/popups/dialogs'
import { onDoubt } from '@/core/router/onReturn'
import { appStream } from '@/core/stream/appStream'
import { useRuns } from '@/core/useRuns'
import { i18n } from '@/locales/i18n'
import { directChat, groupChat } from './chats'

/** The conversations of the account, kept current. */
export function useInbox() {
  const chats = shallowRef<ChatSummary[]>([])
  /** for the first time: what has come since then shows without placeholders */
  const loading = ref(true)
  const runs = useRuns()
  let main: Connection<'main'> | undefined

  async function load(): Promise<void> {
    // Loads can overlap when several messages come quickly. Only the latest may write, so an older
    // answer that comes last changes nothing.
    const isLate = runs.begin()
    // A failure becomes `undefined` here: the list stays as it was, and only the first load tells
    // people about it.
    const loaded = await loadChats().catch(console.warn)
    if (isLate())
      return
    // What has been begun here stays.
    if (loaded)
      chats.value = [...chats.value.filter(({ id, lastMessage }) => !lastMessage && !loaded.some(chat => chat.id === id)), ...loaded]
    else if (loading.value)
      showAlert({ type: 'error', text: i18n.ts._messaging.cannotLoadConversations })
    loading.value = false
  }

  function markAllRead(): void {
    // New objects in a new array, since a `shallowRef` doesn't notice changes inside its value.
    chats.value = chats.value.map(chat => ({ ...chat, unreadCount: 0 }))
  }

  // The scope may end while the first load is under way. Without this flag the channel would be
  // opened after the disposal and nobody would close it.
  let isGone = false
  load().then(() => {
    if (isGone)
      return
    main = appStream.useChannel('main')
    main.on('readAllMessagingMessages', markAllRead)
    main.on('unreadMessagingMessage', load)
  })
  onDoubt(load)
  onScopeDispose(() => {
    isGone = true
    main?.dispose()
  })

  /** The entry of a conversation, a new one at the front if there is none. */
  function enter(chat: ChatSummary): ChatSummary {
    const known = chats.value.find(({ id }) => id === chat.id)
    if (known)
      return known
    // `lastMessage: null` is what marks an entry as begun here; `load` keeps such entries by that.
    const begun = { ...chat, lastMessage: null, lastMessageAt: new Date().toISOString(), unreadCount: 0 }
    chats.value = [begun, ...chats.value]
    return begun
  }

  return { chats, loading: readonly(loading), enter }
}

async function loadChats(): Promise<ChatSummary[]> {
  const direct = await apiRequest('messaging/history', { group: false, limit: 50 })
  const groups = await apiRequest('messaging/history', { group: true, limit: 50 })
  // Looking up partners may take different times, but `Promise.all` keeps the order of the
  // history.
  return [...(await Promise.all(direct.map(directEntries))).flat(), ...groups.map(groupEntry)]
}

const isMine = ({ userId }: MessagingMessage) => userId === $i?.id

/** One entry, or none when the partner is gone. */
async function directEntries(message: MessagingMessage): Promise<ChatSummary[]> {
  // The partner is the other side: the recipient of one's own message, otherwise its sender. A
  // lookup that fails gives null and costs this one entry, not the whole load.
  const partner = isMine(message)
    ? message.recipient ?? await apiRequest('users/show', { userId: message.recipientId! }).catch(() => null)
    : message.user
  return partner
    ? [{
        ...directChat(partner),
        lastMessage: message,
        lastMessageAt: message.createdAt,
        unreadCount: isMine(message) || message.isRead ? 0 : 1,
      }]
    : []
}

function groupEntry(message: MessagingMessage): ChatSummary {
  const { groupId, group, createdAt, reads } = message
  return {
    ...groupChat({ id: groupId!, name: group?.name ?? i18n.ts._messaging.unknownGroup, memberCount: group?.memberCount }),
    lastMessage: message,
    lastMessageAt: createdAt,
    unreadCount: reads?.includes($i!.id) ? 0 : 1,
  }
}
