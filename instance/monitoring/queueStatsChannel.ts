import type { QueueSample, QueueStats } from '@/core/api/streamChannels'
import { forMembers } from '../stream/stream'

const period = 3000
const mostSamples = 200

/** Made up, since nothing leaves this instance: a busy minute now and then. */
function sampleAt(time: number, size: number): QueueSample {
  const wave = Math.max(0, Math.sin(time / 40_000 + size)) * size
  const active = Math.round(wave * (1 + 0.4 * Math.sin(time / 3000)))
  return { activeSincePrevTick: active * 3, active, waiting: Math.round(wave / 3), delayed: Math.round(size / 6) }
}
const statsAt = (time: number): QueueStats => ({ deliver: sampleAt(time, 18), inbox: sampleAt(time + 9000, 30) })

/** One sample every few seconds for as long as somebody looks. */
export const queueStats = forMembers<'queueStats'>(({ send }) => {
  const timer = setInterval(() => send('stats', statsAt(Date.now())), period)
  return {
    messages: {
      requestLog({ length }) {
        const count = Math.min(Number(length) || 50, mostSamples)
        send('statsLog', Array.from({ length: count }, (_, ago) => statsAt(Date.now() - ago * period)))
      },
    },
    leave: () => clearInterval(timer),
  }
})
