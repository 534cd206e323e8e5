/** Runs tasks in the order they come, or the latest first, only so many at once. */
export function taskQueue(mostAtOnce: number, { latestFirst = false } = {}) {
  const waiting: (() => void)[] = []
  let running = 0

  return async <T>(task: () => Promise<T>): Promise<T> => {
    if (running < mostAtOnce)
      running++
    else
      await new Promise<void>(resolve => waiting.push(resolve))
    try {
      return await task()
    }
    finally {
      const next = latestFirst ? waiting.pop() : waiting.shift()
      // The place passes on: a task that comes at this very moment doesn't slip in between.
      if (next)
        next()
      else
        running--
    }
  }
}
