/*
 * Keeps one conversation up to date while its page is shown. `open` finds the chat and its outbox,
 * loads the first messages, joins the stream's channel and then asks for what came in between.
 * From there the stream's news goes to the list through `list.hear`. Hiding the page stops an
 * opening at its next check and rests the list, but the channel stays until the scope ends.
 * Deleting and reacting change nothing here by themselves: the result comes by the stream or,
 * while that's down, by asking again.
 */
import type { ChatSummary } from './chats'
import type { Outbox } from './Outbox'
import type { MessageReaction } from '@/core/api/records/messaging'
import type { UserLite } from '@/core/api/records/user'
import type { Connection } from '@/core/stream/Connection'
import { nextTick, onScopeDispose, readonly, ref, shallowRef, watch } from 'vue'
import { $i } from '@/core/account/account'
import { apiRequest, isAPIError } from '@/core/api/request'
import { requestDeletion } from '@/core/api/requestDeletion'
import { isAttended, whenAttended } from '@/core/input/attendance'
import { showAlert, showError } from '@/core/popups/dialogs'
import { usePageShown } from '@/core/router/pageMetadata'
import { useRouter } from '@/core/router/useRouter'
import { appStream } from '@/core/stream/appStream'
import { parseAcct } from '@/core/text/acct'
import { useRuns } from '@/core/useRuns'
import { i18n } from '@/locales/i18n'
import { directChat, groupChat, partnerOf } from './chats'
import { outboxOf } from './Outbox'
import { useMessages } from './useMessages'

export interface ChatAddress {
  userAcct?: string
  groupId?: string
}

/** The conversation that a page is about: its messages, who is writing, and what people do in it. */
export function useConversation(address: ChatAddress) {
  const router = useRouter()
  const isShown = usePageShown()
  const runs = useRuns()

  const chat = shallowRef<ChatSummary>()
  const outbox = shallowRef<Outbox>()
  const loading = ref(false)
  const typingUsers = shallowRef<UserLite[]>([])
  // Made once, by the first opening that gets that far, and kept while the page is hidden.
  let channel: Connection<'messaging'> | undefined

  // The request reads `chat` only when it's called, so `chat` must be set before the list loads
  // anything.
  const { messages, isLoaded, canLoadMore, loadingMore, loadMore, ...list } = useMessages(
    page => apiRequest('messaging/messages', { ...page, reversed: true, ...partnerOf(chat.value!) }),
    () => new Promise(resolve => void whenAttended(resolve)),
  )

  // ---- Opening, step by step. Whoever leaves meanwhile finds it going on when they are back.

  async function open(): Promise<void> {
    const isLate = runs.begin()
    try {
      // A chat found earlier is used again, so coming back doesn't search for it anew.
      const found = chat.value ?? await findChat(address)
      const foundOutbox = await outboxOf(found)
      // The page may have been hidden, or opened again, during the wait; the newer run then does
      // the rest.
      if (isLate())
        return
      // Both are set only after both waits have succeeded, so a failed outbox leaves no chat
      // without one.
      chat.value = found
      outbox.value = foundOutbox
    }
    catch (error) {
      // Whoever has left gets no alert and isn't sent to another page.
      if (isLate())
        return
      console.warn(error)
      showAlert({ type: 'error', text: i18n.ts._messaging.cannotLoadConversation })
      return router.push('/my/messaging')
    }
    if (!isLoaded.value) {
      loading.value = true
      await list.loadFirst()
      if (isLate())
        return
      loading.value = false
    }
    // Joining comes before catching up: a message sent between the two is then heard or fetched,
    // not missed.
    if (!channel)
      connect()
    await list.catchUp()
  }

  // Nothing is asked for while nobody looks.
  watch(isShown, (shown) => {
    if (shown)
      return void open()
    // Beginning a run without using it makes the one under way late.
    runs.begin()
    list.rest()
  }, { immediate: true })

  // Either may come first, so a change of each lets the outbox compare itself with the messages
  // held.
  watch([messages, outbox], () => outbox.value?.recognise(messages.value))

  // ---- The stream

  function connect(): void {
    const { userId, groupId } = partnerOf(chat.value!)
    channel = appStream.useChannel('messaging', userId ? { otherparty: userId } : { group: groupId })
    // With the stream already up, `_connected_` has gone by, and the list has to be told here.
    if (appStream.state === 'connected')
      list.connected()
    channel.on('message', (body) => {
      list.hear({ type: 'message', body })
      // A hidden page still takes the message into its list, but doesn't report it as read.
      if (!isShown.value)
        return
      // Somebody else's message is reported at once only if a person is there to see it.
      if (body.userId === $i?.id || isAttended())
        apiRequest('messaging/messages/read', { messageId: body.id }).catch(console.warn)
      else
        list.catchUp()
    })
    channel.on('read', body => list.hear({ type: 'read', body }))
    channel.on('deleted', body => list.hear({ type: 'deleted', body }))
    // Each telling replaces the whole list, and the reader's own typing is left out.
    channel.on('typers', users => typingUsers.value = users.filter(({ id }) => id !== $i?.id))
    // The list wants to know whether a reaction is the reader's own, which is worked out here from
    // the user's id.
    const hearReaction = (type: 'reaction' | 'reactionRemoved') => (body: MessageReaction) =>
      list.hear({ type, body: { ...body, isMine: body.userId === $i?.id } })
    channel.on('reaction', hearReaction('reaction'))
    channel.on('reactionRemoved', hearReaction('reactionRemoved'))
  }

  async function onConnected(): Promise<void> {
    // The stream opens its channels right after it has told.
    await nextTick()
    // Before the first opening is through there's no channel; `connect` tells the list itself
    // later.
    if (!channel)
      return
    list.connected()
    if (isShown.value)
      list.catchUp()
  }

  function onDisconnected(): void {
    list.disconnected()
    // While the stream is down nobody would tell that they've stopped.
    typingUsers.value = []
  }

  appStream.on('_connected_', onConnected)
  appStream.on('_disconnected_', onDisconnected)
  // The stream is shared and outlives this page, so its listeners must be taken off by hand.
  onScopeDispose(() => {
    appStream.off('_connected_', onConnected)
    appStream.off('_disconnected_', onDisconnected)
    channel?.dispose()
  })

  // ---- What people do. It shows when the stream tells of it; while that is down, the list is asked for.

  async function act(messageId: string, action: Promise<unknown>, failure: string): Promise<void> {
    // The message's counts as text, to compare by value. A deleted message gives `[]` where it
    // gave `[{"👍":2}]` before, so a deletion shows as a change too.
    const state = () => JSON.stringify(messages.value.filter(({ id }) => id === messageId).map(({ reactionCounts }) => reactionCounts))
    // Taken before the first wait, so that no news can come in ahead of it.
    const before = state()
    try {
      await action
      lookIfUntold()
    }
    catch (error) {
      // Where the stream has told that it's done, only the answer was lost.
      if (isAPIError(error) || state() === before)
        showError(error, { title: failure })
    }
  }

  // A connected stream will tell of a certain result by itself; an uncertain one is asked for even
  // then.
  function lookIfUntold(isCertain = true): void {
    if (isShown.value && !(isCertain && appStream.state === 'connected'))
      list.catchUp()
  }

  // The names in the brackets are the values of the outer refs. When either changes, the cleanup
  // first takes the listener off the earlier outbox, so it's never attached twice.
  watch([outbox, isShown], ([outbox, isShown], _, onCleanup) => {
    if (!outbox || !isShown)
      return
    outbox.on('tried', lookIfUntold)
    onCleanup(() => outbox.off('tried', lookIfUntold))
  })

  const remove = (messageId: string) => act(messageId, requestDeletion('messaging/messages/delete', { messageId }), i18n.ts._messaging.cannotDelete)

  /** Those that the server hasn't answered: whoever presses the same twice means it once. */
  const reacting = new Set<string>()

  async function react(messageId: string, reaction: string): Promise<void> {
    // Message and reaction together: another reaction to the same message needn't wait.
    const press = `${messageId} ${reaction}`
    if (reacting.has(press))
      return
    reacting.add(press)
    // The request toggles, so a second press sent along would undo the first. `act` deals with a
    // failed request itself, and the press is released afterwards.
    await act(messageId, apiRequest('messaging/messages/reactions/toggle-reaction', { messageId, reaction }), i18n.ts._messaging.cannotReact)
    reacting.delete(press)
  }

  function tellTyping(): void {
    if (!channel)
      return
    const { userId, groupId } = partnerOf(chat.value!)
    // Sending calls the other person `partner`, where joining the channel calls them `otherparty`.
    channel.send('typing', userId ? { partner: userId } : { group: groupId })
  }

  return { chat, outbox, messages, loading: readonly(loading), isLoaded, retry: open, canLoadMore, loadingMore, typingUsers, loadMore, remove, react, tellTyping }
}

/**
 * Without `userAcct` the address must have a `groupId`.
 */
async function findChat({ userAcct, groupId }: ChatAddress): Promise<ChatSummary> {
  if (!userAcct)
    return groupChat(await apiRequest('users/groups/show', { groupId: groupId! }))
  const { username, host } = parseAcct(userAcct)
  // An account without a host is asked for without that field, rather than with an empty one.
  return directChat(await apiRequest('users/show', { username, ...(host ? { host } : {}) }))
}
