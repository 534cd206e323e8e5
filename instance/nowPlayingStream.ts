import { nowPlaying } from './people'
import { forEverybody } from './stream'

/** Begins with what the person is listening to. */
export const nowPlayingStream = forEverybody<'nowPlayingStream'>(({ params, send }, world) => {
  if (typeof params.userId === 'string')
    send('song', nowPlaying(world, params.userId))
})
