/*
 * Sends server and queue figures to connected members, a fresh sample every three seconds and a
 * log of past ones on request. A sample is computed from the time it is asked for, so the past can
 * be worked out without storing it.
 */
import type { QueueSample, QueueStats, ServerStats } from '@/core/api/streamChannels'
import { totalmem } from 'node:os'
import { forMembers } from '../stream/stream'

const period = 3000
const mostSamples = 200

/** One sample every few seconds for as long as somebody looks. */
function figures<T>(sampleAt: (time: number) => T) {
  return ({ send }: { send: (type: any, body: any) => void }) => {
    const timer = setInterval(() => send('stats', sampleAt(Date.now())), period)
    return {
      messages: {
        requestLog({ length }: { length?: unknown }) {
          // A missing, zero or unreadable length becomes 50, and 1000 is cut to 200.
          const count = Math.min(Number(length) || 50, mostSamples)
          // Entry 0 is now and each next one lies 3000 milliseconds further back, so the newest
          // comes first.
          send('statsLog', Array.from({ length: count }, (_, ago) => sampleAt(Date.now() - ago * period)))
        },
      },
      // Without this the timer would go on sending after the member has left.
      leave: () => clearInterval(timer),
    }
  }
}

/** All made up, since nothing leaves this instance: a busy minute now and then. */
const wave = (time: number, phase: number) => Math.max(0, Math.sin(time / 40_000 + phase))

function jobsAt(time: number, size: number): QueueSample {
  const active = Math.round(wave(time, size) * size * (1 + 0.4 * Math.sin(time / 3000)))
  // At the top of the wave a size of 18 gives 6 waiting; delayed is 3 at any time.
  return { activeSincePrevTick: active * 3, active, waiting: Math.round(wave(time, size) * size / 3), delayed: Math.round(size / 6) }
}

export const queueStats = forMembers<'queueStats'>(figures((time): QueueStats => ({ deliver: jobsAt(time, 18), inbox: jobsAt(time + 9000, 30) })))

export const serverStats = forMembers<'serverStats'>(figures((time): ServerStats => ({
  cpu: 0.08 + 0.7 * wave(time, 0) + 0.05 * Math.sin(time / 2500),
  mem: { active: Math.round(totalmem() * (0.45 + 0.1 * wave(time, 1))) },
  net: { rx: Math.round(9000 + 120_000 * wave(time, 2)), tx: Math.round(6000 + 60_000 * wave(time, 2.5)) },
})))
