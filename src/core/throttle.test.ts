/*
 * Follows one throttled function through its periods on fake timers.
 */
import { expect, it, vi } from 'vitest'
import { throttle } from './throttle'

it('runs first and last call of a period, and the waiting one early when flushed', () => {
  vi.useFakeTimers()
  const seen: number[] = []
  const save = throttle(100, (value: number) => seen.push(value))

  save(1)
  save(2)
  save(3)
  expect(seen).toEqual([1])
  vi.advanceTimersByTime(100)
  // The 2 is lost: each call replaces the arguments that wait.
  expect(seen).toEqual([1, 3])

  save(4)
  save.flush()
  // Nothing waits any more, so a second flush must not run 4 again.
  save.flush()
  expect(seen).toEqual([1, 3, 4])
  vi.advanceTimersByTime(300)
  expect(seen).toEqual([1, 3, 4])
  // The period that the flush began has run out with nothing waiting, so this call runs at once.
  save(5)
  expect(seen).toEqual([1, 3, 4, 5])
  vi.useRealTimers()
})
