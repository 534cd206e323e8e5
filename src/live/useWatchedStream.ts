import type { LiveStream, StreamModerator } from '@/core/api/records/live'
import type { UserDetailed } from '@/core/api/records/user'
import type { Connection } from '@/core/stream/Connection'
import { onBeforeUnmount, onMounted, ref, shallowRef, watch } from 'vue'
import { $i } from '@/core/account/account'
import { apiRequest } from '@/core/api/request'
import { appStream } from '@/core/stream/appStream'

const pollPeriod = 30_000

/** Somebody's stream, and who watches and moderates it. */
export function useWatchedStream(streamer: () => UserDetailed | undefined) {
  /** A new record with each poll; null when there is none, undefined until that's known. */
  const stream = shallowRef<LiveStream | null>()
  const viewers = ref(0)
  const moderators = shallowRef<StreamModerator[]>([])
  let isGone = false

  let viewerChannel: Connection<'streamViewers'> | undefined
  function leaveViewerChannel() {
    viewerChannel?.dispose()
    viewerChannel = undefined
  }

  async function loadModerators(streamId: string) {
    if (!$i)
      return
    const found = await apiRequest('live/moderators/list', { streamId }).catch(error => console.warn('Who moderates the stream is unknown:', error))
    if (found && stream.value?.id === streamId)
      moderators.value = found
  }

  async function load() {
    const userId = streamer()?.id
    if (!userId)
      return
    const found = await apiRequest('live/get', { userId }).catch((error) => {
      console.warn('The stream could not be fetched:', error)
      return null
    })
    // Somebody else may be shown by now, or nobody.
    if (isGone || userId !== streamer()?.id)
      return
    stream.value = found ?? null
    if (!found)
      return
    viewers.value = found.viewers
    leaveViewerChannel()
    viewerChannel = appStream.useChannel('streamViewers', { streamId: found.id }).on('viewerUpdate', update => viewers.value = update.viewers)
    loadModerators(found.id)
  }

  watch(() => streamer()?.id, (id, before) => {
    if (before) {
      stream.value = undefined
      moderators.value = []
      leaveViewerChannel()
    }
    if (id)
      load()
  }, { immediate: true })

  // It goes on in the page cache, so that the chat is whole on return.
  let poll: ReturnType<typeof setInterval>
  onMounted(() => poll = setInterval(load, pollPeriod))
  onBeforeUnmount(() => {
    isGone = true
    clearInterval(poll)
    leaveViewerChannel()
  })

  return { stream, viewers, moderators, loadModerators }
}
