export interface Throttled<Args extends unknown[]> {
  (...args: Args): void
  /** Runs a call that still waits, at once. */
  flush: () => void
}

/** Runs at most once in a period: the first call at once, the latest of the others at the period's end. */
export function throttle<Args extends unknown[]>(period: number, run: (...args: Args) => void): Throttled<Args> {
  let timer: ReturnType<typeof setTimeout> | undefined
  let waiting: Args | undefined

  const next = () => {
    timer = undefined
    if (!waiting)
      return
    const args = waiting
    waiting = undefined
    timer = setTimeout(next, period)
    run(...args)
  }
  const throttled = (...args: Args) => {
    waiting = args
    if (timer === undefined)
      next()
  }
  throttled.flush = () => {
    if (!waiting)
      return
    clearTimeout(timer)
    next()
  }
  return throttled
}
