import { forEverybody } from '../stream/stream'
import { nowPlaying } from './people'

/** Begins with what the person is listening to. */
export const nowPlayingStream = forEverybody<'nowPlayingStream'>(({ params, send }, world) => {
  if (typeof params.userId === 'string')
    send('song', nowPlaying(world, params.userId))
})
