import type { Series, Span } from '@/core/api/endpoints/charts'

const lengths = { day: 24 * 60 * 60_000, hour: 60 * 60_000 }

/** When the newest point begins: days and hours as the world counts them. */
function beginning(span: Span['span']): number {
  return Math.floor(Date.now() / lengths[span]) * lengths[span]
}

/** How often something happened in each span of time, the newest first. */
export function countByTime(times: string[], { span, limit = 90 }: Span, weight: (index: number) => number = () => 1): Series {
  const points = Array.from({ length: limit }, () => 0)
  const start = beginning(span)
  times.forEach((time, index) => {
    const point = Math.max(0, Math.ceil((start - Date.parse(time)) / lengths[span]))
    if (point < points.length)
      points[point]! += weight(index)
  })
  return points
}

/** How many there were at the end of each span. */
export function totalByTime(times: string[], span: Span, weight: (index: number) => number = () => 1): Series {
  let total = times.reduce((sum, _time, index) => sum + weight(index), 0)
  return countByTime(times, span, weight).map((added) => {
    const atTheEnd = total
    total -= added
    return atTheEnd
  })
}

/** Steady made-up numbers, for what a single instance has no records of. */
export function madeUp({ span, limit = 90 }: Span, average: number, seed: number): Series {
  const start = beginning(span) / lengths[span]
  return Array.from({ length: limit }, (_, index) => {
    const moment = start - index
    const swing = Math.sin(moment / 3.7 + seed) * 0.3 + Math.sin(moment * 12.9898 + seed * 78.233) * 0.2
    return Math.max(0, Math.round(average * (1 + swing)))
  })
}
