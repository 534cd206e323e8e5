/** Runs tasks in the order they come, only so many at once. */
export function taskQueue(mostAtOnce: number) {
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
      const next = waiting.shift()
      if (next)
        next()
      else
        running--
    }
  }
}
