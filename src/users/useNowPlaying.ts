import type { ShallowRef } from 'vue'
import type { NowPlayingSong } from '@/core/api/records/music'
import { onMounted, onUnmounted, shallowRef } from 'vue'
import { apiRequest } from '@/core/api/request'
import { appStream } from '@/core/stream/appStream'

/** What a person is listening to right now, if anything. */
export function useNowPlaying(userId: string): Readonly<ShallowRef<NowPlayingSong | undefined>> {
  const song = shallowRef<NowPlayingSong>()
  const id = Math.random().toString(36).slice(7)

  let hasHeard = false

  const play = (current: NowPlayingSong | null) => song.value = current?.isPlaying ? current : undefined

  // The server answers to an id of our own, which the stream's channels know nothing of.
  function onMessage(text: string) {
    if (!text.includes(`"${id}"`))
      return
    const { type, body } = JSON.parse(text)
    if (type !== 'channel' || body.id !== id || body.type !== 'song')
      return
    hasHeard = true
    play(body.body)
  }

  onMounted(() => {
    appStream.stream.on('message', onMessage)
    appStream.send('connect', { channel: 'nowPlayingStream', id, params: { userId } })
    apiRequest('music/now-playing', { userId })
      // The next song may begin before the answer comes.
      .then(current => hasHeard || play(current))
      .catch(error => console.error('What the user listens to is unknown:', error))
  })
  onUnmounted(() => {
    appStream.send('disconnect', { id })
    appStream.stream.off('message', onMessage)
  })
  return song
}
