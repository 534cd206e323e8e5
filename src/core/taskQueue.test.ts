/*
 * Ends tasks by hand to see when a queue with two places begins the next.
 */
import { flushPromises } from '@vue/test-utils'
import { expect, it } from 'vitest'
import { taskQueue } from './taskQueue'

it('runs the next task when one has ended, well or badly', async () => {
  const inTurn = taskQueue(2)
  const begun: string[] = []
  const ends: Record<string, (error?: Error) => void> = {}
  const results = ['a', 'b', 'c', 'd', 'e'].map(name => inTurn(() => {
    begun.push(name)
    return new Promise<string>((resolve, reject) => ends[name] = error => error ? reject(error) : resolve(name))
  }))
  // Attached before anything fails, so the rejection of `b` doesn't go unhandled.
  const settled = Promise.allSettled(results)
  expect(begun).toEqual(['a', 'b'])
  ends.b!(new Error('refused'))
  await flushPromises()
  // The failed `b` passes its place to `c`; `d` still waits.
  expect(begun).toEqual(['a', 'b', 'c'])
  ends.a!()
  ends.c!()
  await flushPromises()
  // `d` and `e` have begun only now, so their `ends` exist.
  ends.d!()
  ends.e!()
  expect((await settled).map(({ status }) => status)).toEqual(['fulfilled', 'rejected', 'fulfilled', 'fulfilled', 'fulfilled'])
})
