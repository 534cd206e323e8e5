export const mostSamples = 50
export const height = 30

/** Levels from 0 to 1 as points, the newest at the right edge. */
export function pointsOf(levels: readonly number[]): [x: number, y: number][] {
  return levels.map((level, index) => [mostSamples - (levels.length - 1 - index), (1 - Math.min(1, level)) * height])
}

/** Little traffic stays low: only a burst fills the graph. */
export const fullRate = (rates: readonly number[]) => Math.max(65_536, ...rates)
