import type { World } from '../world'
import { forEverybody } from '../stream/stream'

export const streamChat = forEverybody<'streamChat'>(() => {})

/** Everybody who watches hears how many they are. */
export const streamViewers = forEverybody<'streamViewers'>(({ params }, world) => {
  // Once this window counts, or counts no more.
  const tell = () => setImmediate(() => {
    const { streamId } = params
    if (typeof streamId !== 'string')
      return
    for (const window of world.stream.openChannels('streamViewers')) {
      if (window.params.streamId === streamId)
        window.send('viewerUpdate', { viewers: viewersOf(world, streamId) })
    }
  })
  tell()
  return { leave: tell }
})

export function viewersOf({ stream }: Pick<World, 'stream'>, streamId: string): number {
  return [...stream.openChannels('streamViewers')].filter(({ params }) => params.streamId === streamId).length
}
