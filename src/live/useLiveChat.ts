import type { Ref } from 'vue'
import type { StreamChatMessage } from '@/core/api/records/live'
import type { Connection } from '@/core/stream/Connection'
import { nextTick, onActivated, onBeforeUnmount, shallowRef } from 'vue'
import { apiRequest } from '@/core/api/request'
import { requestDeletion } from '@/core/api/requestDeletion'
import { glance } from '@/core/input/directives/seenFirst'
import { useResize } from '@/core/input/useResize'
import { askToDelete } from '@/core/popups/dialogs'
import { appStream } from '@/core/stream/appStream'
import { plain } from '@/core/text/plain'
import { useRuns } from '@/core/useRuns'
import { i18n } from '@/locales/i18n'

const mostShown = 100

/** The chat beside a live picture, oldest first. One's own messages come back like those of others. */
export function useLiveChat(list: Readonly<Ref<HTMLElement | null>>) {
  const messages = shallowRef<StreamChatMessage[]>([])
  const runs = useRuns()
  let connection: Connection<'streamChat'> | undefined
  let followed: string | undefined
  let lastMove = -Infinity

  const scrollDown = () => nextTick(() => list.value?.scrollTo({ top: list.value.scrollHeight }))
  // A page in the cache forgets where its lists were scrolled to.
  onActivated(scrollDown)

  let height = 0
  function isReadingBack() {
    const area = list.value
    return !!area && area.scrollHeight - area.scrollTop - height > 50
  }
  // A phone's keyboard, too, takes room from the end.
  useResize(list, (_, newHeight) => {
    const stays = isReadingBack()
    height = newHeight
    if (!stays)
      scrollDown()
  })

  /** Whoever reads further up stays there. For all others a busy chat stays short. */
  function show(changed: StreamChatMessage[]) {
    const stays = isReadingBack()
    if (!stays && messages.value.length && changed.at(-1)?.id !== messages.value.at(-1)!.id)
      lastMove = performance.now()
    messages.value = stays ? changed : changed.slice(-mostShown)
    if (!stays)
      scrollDown()
  }

  function disconnect() {
    runs.begin()
    connection?.dispose()
    connection = undefined
    followed = undefined
  }

  /** Follows a stream's chat from here on, and joins what was said before with what comes meanwhile. */
  async function connect(streamId: string) {
    if (streamId !== followed)
      messages.value = []
    disconnect()
    followed = streamId
    const isLate = runs.begin()
    const deleted = new Set<string>()
    const live: StreamChatMessage[] = []
    connection = appStream.useChannel('streamChat', { streamId })
      .on('message', (message) => {
        live.push(message)
        show([...messages.value.filter(({ id }) => id !== message.id), message])
      })
      .on('deleted', ({ messageId }) => {
        deleted.add(messageId)
        messages.value = messages.value.filter(({ id }) => id !== messageId)
        lastMove = performance.now()
      })
    try {
      const history = await apiRequest('live-chat/messages', { streamId, limit: 30 })
      if (isLate())
        return
      const known = new Set(history.map(({ id }) => id))
      const older = isReadingBack() ? messages.value.slice(0, Math.max(0, messages.value.findIndex(({ id }) => known.has(id)))) : []
      show([...older, ...history.toReversed(), ...live.filter(({ id }) => !known.has(id))].filter(({ id }) => !deleted.has(id)))
    }
    catch (error) {
      console.warn('What was said before is unknown:', error)
    }
  }

  /** Only those are asked first who can't have seen yet where the messages stand. It goes when the channel says so. */
  function remove({ id: messageId, text }: StreamChatMessage) {
    if (performance.now() - lastMove < glance)
      askToDelete(i18n.t('deleteAreYouSure', { x: plain(text) }), 'live-chat/delete', { messageId })
    else
      requestDeletion('live-chat/delete', { messageId }).catch(error => console.warn('The message was not deleted:', error))
  }

  function empty() {
    disconnect()
    messages.value = []
  }

  /** What was said while the connection was lost. */
  const catchUp = () => void (followed && connect(followed))
  appStream.on('_reconnected_', catchUp)
  onBeforeUnmount(() => {
    appStream.off('_reconnected_', catchUp)
    disconnect()
  })
  return { messages, connect, remove, empty, scrollDown }
}
