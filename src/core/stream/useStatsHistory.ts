import type { ChannelEvents } from '../api/streamChannels'
import type { StatsChannel } from './useStatsChannel'
import { shallowRef } from 'vue'
import { useStatsChannel } from './useStatsChannel'

/**
 * What the server has told of itself lately: oldest first, and so many samples at the most. `length` is how many of the
 * past are asked for.
 */
export function useStatsHistory<C extends StatsChannel>(channel: C, most: number, length?: number) {
  const history = shallowRef<readonly ChannelEvents<C>['stats'][]>([])
  useStatsChannel(channel, length, sample => history.value = [...history.value, sample].slice(-most), (log) => {
    // Everybody who shares the channel hears it: one that is shorter than what stands here was asked for by somebody else.
    if (log.length >= history.value.length)
      history.value = log.slice(0, most).reverse()
  })
  return history
}
