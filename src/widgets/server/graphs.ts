import type { ServerStats } from '@/core/api/streamChannels'

export const mostSamples = 50
export const height = 30

/** What the server has told lately, oldest first. */
export const addSample = (history: readonly ServerStats[], sample: ServerStats) => [...history, sample].slice(-mostSamples)

/**
 * The history after a log, which comes newest first. Everybody who shares the channel hears it:
 * one that is shorter than what stands here was asked for by somebody else.
 */
export function takeLog(history: readonly ServerStats[], log: readonly ServerStats[]) {
  return log.length < history.length ? history : log.slice(0, mostSamples).reverse()
}

/** Levels from 0 to 1 as points, the newest at the right edge. */
export function pointsOf(levels: readonly number[]): [x: number, y: number][] {
  return levels.map((level, index) => [mostSamples - (levels.length - 1 - index), (1 - Math.min(1, level)) * height])
}

/** Little traffic stays low: only a burst fills the graph. */
export const fullRate = (rates: readonly number[]) => Math.max(65_536, ...rates)
