import type { ChannelEvents } from '../api/streamChannels'
import { onActivated, onBeforeUnmount, onMounted } from 'vue'
import { appStream } from './appStream'

type StatsChannel = 'queueStats' | 'serverStats'

/** Follows the server's figures: with their past (`length` samples, or as many as it likes), and again after a pause. */
export function useStatsChannel<C extends StatsChannel>(
  channel: C,
  length: number | undefined,
  onStats: (stats: ChannelEvents<C>['stats']) => void,
  /** newest first */
  onLog: (log: ChannelEvents<C>['statsLog']) => void,
): void {
  const connection = appStream.useChannel(channel as StatsChannel)
    .on('stats', onStats as (stats: unknown) => void)
    .on('statsLog', onLog as (log: unknown) => void)
  const askForLog = () => connection.send('requestLog', { id: String(Math.random()).slice(2, 10), length })

  onMounted(askForLog)
  let isFirst = true
  onActivated(() => {
    if (!isFirst)
      askForLog()
    isFirst = false
  })
  appStream.on('_reconnected_', askForLog)
  onBeforeUnmount(() => {
    appStream.off('_reconnected_', askForLog)
    connection.dispose()
  })
}
