/*
 * Gathers signals in one buffer for the module and posts them together. The fiftieth signal sends
 * at once, an earlier one starts the timer unless it already runs, and hiding the page sends
 * whatever waits with keepalive. A failed request may put its signals back for another try.
 */
import type { CollectedSignal } from '@/core/api/endpoints/signals'
import { apiRequest } from '@/core/api/request'

const mostBuffered = 50
const period = 30_000

const sessionId = `session_${Date.now()}_${Math.random().toString(36).slice(2, 11)}`

let buffer: CollectedSignal[] = []
let timer: number | undefined

/** Keeps a signal until there are fifty, half a minute has gone by, or the page is left. */
export function collectSignal(type: CollectedSignal['type'], contentId: string, context: Record<string, unknown> = {}): void {
  // The fixed keys follow the spread, so a caller's context can't replace them.
  buffer.push({
    type,
    contentId,
    context: { ...context, sessionId, deviceType: deviceType(), referrer: document.referrer || undefined },
  })
  if (buffer.length >= mostBuffered)
    sendCollectedSignals()
  else
    timer ??= window.setTimeout(sendCollectedSignals, period)
}

async function sendCollectedSignals(options?: { keepalive: boolean }): Promise<void> {
  clearTimeout(timer)
  timer = undefined
  // Taken before the await, so signals that arrive during the request wait for the next one.
  const signals = buffer
  buffer = []
  if (!signals.length)
    return
  try {
    await apiRequest('algorithm/collect-signals', { signals }, undefined, options)
  }
  catch (error) {
    console.error('Failed to flush algorithm signals:', error)
    // At most 99 waiting plus 50 put back, in front to keep their order, makes 149.
    if (buffer.length < 2 * mostBuffered) {
      buffer.unshift(...signals.slice(-mostBuffered))
      timer ??= window.setTimeout(sendCollectedSignals, period)
    }
  }
}

function deviceType() {
  const agent = navigator.userAgent.toLowerCase()
  if (/mobile|android|iphone|ipod|blackberry|iemobile|opera mini/.test(agent))
    return 'mobile'
  return /tablet|ipad/.test(agent) ? 'tablet' : 'desktop'
}

// The last sign of life that every browser gives, phones included.
document.addEventListener('visibilitychange', () => {
  if (document.hidden)
    sendCollectedSignals({ keepalive: true })
})
