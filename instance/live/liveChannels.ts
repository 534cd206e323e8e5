import type { World } from '../world'
import { forEverybody } from '../stream/stream'

/** The windows that follow a stream. */
export function windowsAt<C extends 'streamChat' | 'streamViewers'>({ stream }: Pick<World, 'stream'>, channel: C, streamId: string) {
  return [...stream.openChannels(channel)].filter(({ params }) => (params as { streamId?: unknown }).streamId === streamId)
}

export function viewersOf(world: Pick<World, 'stream'>, streamId: string): number {
  return windowsAt(world, 'streamViewers', streamId).length
}

/** Everybody who watches hears how many they are. */
export const streamViewers = forEverybody<'streamViewers'>(({ params: { streamId } }, world) => {
  // Once this window counts, or counts no more.
  const tell = () => setImmediate(() => {
    if (typeof streamId !== 'string')
      return
    for (const { send } of windowsAt(world, 'streamViewers', streamId))
      send('viewerUpdate', { viewers: viewersOf(world, streamId) })
  })
  tell()
  return { leave: tell }
})
