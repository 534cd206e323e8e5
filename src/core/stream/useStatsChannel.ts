import type { ChannelEvents } from '../api/streamChannels'
import type { Connection } from './Connection'
import { onActivated, onBeforeUnmount, onDeactivated, onMounted } from 'vue'
import { appStream } from './appStream'

export type StatsChannel = 'queueStats' | 'serverStats'

/** Follows the server's figures: with their past (`length` samples, or as many as it likes), and again after a pause. */
export function useStatsChannel<C extends StatsChannel>(
  channel: C,
  length: number | undefined,
  onStats: (stats: ChannelEvents<C>['stats']) => void,
  /** newest first */
  onLog: (log: ChannelEvents<C>['statsLog']) => void,
): void {
  let connection: Connection<StatsChannel> | undefined

  const askForLog = () => connection?.send('requestLog', { id: String(Math.random()).slice(2, 10), length })

  function join() {
    if (connection)
      return
    connection = appStream.useChannel(channel as StatsChannel)
      .on('stats', onStats as (stats: unknown) => void)
      .on('statsLog', onLog as (log: unknown) => void)
    askForLog()
  }

  /** Nobody looks at what lies in the page cache. */
  function leave() {
    connection?.dispose()
    connection = undefined
  }

  onMounted(join)
  onActivated(join)
  onDeactivated(leave)
  onBeforeUnmount(leave)
  appStream.on('_reconnected_', askForLog)
  onBeforeUnmount(() => void appStream.off('_reconnected_', askForLog))
}
