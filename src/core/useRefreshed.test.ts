/*
 * Mounts `useRefreshed` in a bare component and drives it with fake time and promises settled by
 * hand. `ask` puts the `resolve` and `reject` of each call into `answers`, so the index there is
 * the order of asking: 0 on the change to 'a', 1 and 2 from the interval, 3 on the change to 'b'.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { createApp, nextTick, ref } from 'vue'
import { useRefreshed } from './useRefreshed'

beforeEach(() => void vi.useFakeTimers())
afterEach(() => void vi.useRealTimers())

it('a failure leaves the last answer, another subject doesn\'t, and who has gone asks no more', async () => {
  vi.spyOn(console, 'warn').mockImplementation(() => {})
  const subject = ref<string | null>(null)
  const answers: { resolve: (answer: string) => void, reject: (error: Error) => void }[] = []
  const ask = vi.fn((_subject: string) => new Promise<string>((resolve, reject) => answers.push({ resolve, reject })))
  let refreshed!: ReturnType<typeof useRefreshed<string, string>>
  const app = createApp({ render: () => null, setup: () => void (refreshed = useRefreshed(ask, 1000, () => subject.value)) })
  app.mount(document.createElement('div'))
  expect(ask).not.toHaveBeenCalled()

  subject.value = 'a'
  await nextTick()
  answers[0]!.resolve('about a')
  await vi.advanceTimersByTimeAsync(1000)
  answers[1]!.reject(new Error('busy'))
  await vi.advanceTimersByTimeAsync(0)
  expect([refreshed.answer.value, refreshed.hasFailed.value]).toEqual(['about a', true])

  await vi.advanceTimersByTimeAsync(1000)
  subject.value = 'b'
  await nextTick()
  expect([refreshed.answer.value, refreshed.hasFailed.value]).toEqual([undefined, false])
  // The newer question is answered first. The late answer to call 2 belongs to the run that the
  // change of subject ended, so it mustn't replace 'about b'.
  answers[3]!.resolve('about b')
  answers[2]!.resolve('still about a')
  await vi.advanceTimersByTimeAsync(0)
  expect(refreshed.answer.value).toBe('about b')

  app.unmount()
  await vi.advanceTimersByTimeAsync(5000)
  expect(ask.mock.calls.flat()).toEqual(['a', 'a', 'a', 'b'])
})
