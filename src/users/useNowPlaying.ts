import type { ShallowRef } from 'vue'
import type { NowPlayingSong } from '@/core/api/records/music'
import { onUnmounted, shallowRef } from 'vue'
import { apiRequest } from '@/core/api/request'
import { appStream } from '@/core/stream/appStream'

/** What a person is listening to right now, if anything. */
export function useNowPlaying(userId: string): Readonly<ShallowRef<NowPlayingSong | undefined>> {
  const song = shallowRef<NowPlayingSong>()
  let hasHeard = false

  const play = (current: NowPlayingSong | null) => song.value = current?.isPlaying ? current : undefined

  const channel = appStream.useChannel('nowPlayingStream', { userId }).on('song', (current) => {
    hasHeard = true
    play(current)
  })
  onUnmounted(() => channel.dispose())

  apiRequest('music/now-playing', { userId })
    // The next song may begin before the answer comes.
    .then(current => hasHeard || play(current))
    .catch(error => console.error('What the user listens to is unknown:', error))
  return song
}
