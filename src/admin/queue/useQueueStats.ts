/*
 * Subscribes a component to the queue channel until it unmounts. It asks for the log on mounting,
 * on each later activation and after a reconnection; the answer comes through `onLog`, not as a
 * return value.
 */
import type { ChannelEvents } from '@/core/api/streamChannels'
import { onActivated, onBeforeUnmount, onMounted } from 'vue'
import { appStream } from '@/core/stream/appStream'

type Stats = ChannelEvents<'queueStats'>['stats']

/** Follows the job queues: with `length` samples of their past, and again after a pause. */
export function useQueueStats(length: number, onStats: (stats: Stats) => void, onLog: (log: Stats[]) => void): void {
  const connection = appStream.useChannel('queueStats').on('stats', onStats).on('statsLog', onLog)
  const askForLog = () => connection.send('requestLog', { id: String(Math.random()).slice(2, 10), length })

  onMounted(askForLog)
  // Inside KeepAlive, Vue also calls `onActivated` after the first mount, when `onMounted` has
  // already asked.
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
