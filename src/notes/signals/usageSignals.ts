import type { UsageSignal } from '@/core/api/endpoints/signals'
import { apiRequest } from '@/core/api/request'

const batchSize = 10
const delay = 2000

let batch: UsageSignal[] = []
let timer: number | undefined

/** Gathers what people do with notes, and tells the server of up to ten things in one request. */
export function addUsageSignal(contentId: string, signalType: UsageSignal['signalType'], details: Record<string, unknown> = {}): void {
  batch.push({ contentId, signalType, context: { source: 'timeline', deviceType: deviceType(), ...details } })
  if (batch.length >= batchSize)
    sendUsageSignals()
  else
    sendUsageSignalsIn(delay)
}

/** Cards that leave the page together share a request. */
export function sendUsageSignalsIn(milliseconds: number): void {
  clearTimeout(timer)
  timer = window.setTimeout(sendUsageSignals, milliseconds)
}

function sendUsageSignals(options?: { keepalive: boolean }): void {
  clearTimeout(timer)
  const signals = batch
  batch = []
  if (signals.length) {
    apiRequest('algorithm/track-usage', { signals }, undefined, options)
      .catch(error => console.warn('Failed to send user signals:', error))
  }
}

function deviceType() {
  const agent = navigator.userAgent
  return /Mobile|Android|iPhone|iPad/.test(agent) ? 'mobile' : agent.includes('Tablet') ? 'tablet' : 'desktop'
}

window.addEventListener('pagehide', () => sendUsageSignals({ keepalive: true }))
