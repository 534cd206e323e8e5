/*
 * Runs `usePageRecord` in an effect scope in place of a component, with a ref as the id in the
 * page's address. Requests are settled by hand or mocked, so that answers come late, out of order
 * or as failures. The tests then check which answer is shown, and when a failure is told.
 */
import { flushPromises } from '@vue/test-utils'
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { effectScope, nextTick, ref } from 'vue'
import { apiRequest } from './api/request'
import { usePageRecord } from './usePageRecord'

const id = ref('a')
/**
 * Holds the latest request for each id. A second one for the same id replaces the first, whose
 * functions must be taken out before if they are still needed.
 */
const answers: Record<string, { resolve: (answer: string) => void, reject: (error: Error) => void }> = {}
const ask = (asked: string) => new Promise<string>((resolve, reject) => answers[asked] = { resolve, reject })
let scope = effectScope()

beforeEach(() => {
  vi.spyOn(console, 'warn').mockReturnValue()
  id.value = 'a'
  scope = effectScope()
})
afterEach(() => {
  // Ends the watcher on the shared `id`. Otherwise setting it back to "a" would make the earlier
  // tests' pages load again.
  scope.stop()
  vi.unstubAllGlobals()
})

it('shows what the present address names, however late the answer for the one before', async () => {
  const { record, hasFailed } = scope.run(() => usePageRecord(() => id.value, ask))!
  id.value = 'b'
  // The watcher runs only with the next tick; until then nothing has asked for "b", and
  // `answers.b` doesn't exist.
  await nextTick()
  answers.b!.resolve('B')
  await flushPromises()
  answers.a!.resolve('A')
  await flushPromises()
  expect(record.value).toBe('B')

  id.value = 'c'
  await nextTick()
  expect(record.value).toBeUndefined()
  id.value = 'd'
  await nextTick()
  // The page is about "d" by now, so the failure of "c" is not its own.
  answers.c!.reject(new Error('gone'))
  await flushPromises()
  expect(hasFailed.value).toBe(false)
})

it('tells of a failure until another try succeeds or the page is about something else', async () => {
  const { record, hasFailed, load } = scope.run(() => usePageRecord(() => id.value, ask))!
  answers.a!.reject(new Error('offline'))
  await flushPromises()
  expect(hasFailed.value).toBe(true)

  const loaded = load()
  // `load` takes the failure back only once an answer is there, whereas a new id clears it at
  // once.
  expect(hasFailed.value).toBe(true)
  answers.a!.resolve('A')
  await loaded
  expect([record.value, hasFailed.value]).toEqual(['A', false])

  id.value = 'b'
  await nextTick()
  answers.b!.reject(new Error('offline'))
  await flushPromises()
  id.value = 'c'
  await nextTick()
  expect(hasFailed.value).toBe(false)
})

it('shows what the last look has found, also when it began before another was answered', async () => {
  const { record, refresh } = scope.run(() => usePageRecord(() => id.value, ask))!
  answers.a!.resolve('A')
  await flushPromises()
  refresh()
  // Kept before the next `refresh` puts its own request in this place. Resolved later, this one is
  // out of date and must change nothing.
  const { resolve } = answers.a!
  refresh()
  resolve('old')
  await flushPromises()
  answers.a!.resolve('new')
  await flushPromises()
  expect(record.value).toBe('new')
})

// The first two are refusals for good and empty the record. After the others the old one stays,
// and another look is planned.
it.each([
  ['is gone', 404, 'NO_SUCH_CLIP', undefined],
  ['isn\'t for this account any more', 403, 'ACCESS_DENIED', undefined],
  ['can\'t be asked for at the moment', 429, 'RATE_LIMIT_EXCEEDED', 'Otters'],
  ['can\'t be reached', 502, undefined, 'Otters'],
])('leaves what people read on the screen unless it\'s no longer theirs to see, where it %s', async (_, status, code, shown) => {
  const answer = vi.fn(async () => Response.json({ error: { code } }, { status }))
  // Answers the load that the page starts by itself; the refresh then gets the error.
  answer.mockResolvedValueOnce(Response.json({ name: 'Otters' }))
  vi.stubGlobal('fetch', answer)
  const { record, refresh } = scope.run(() => usePageRecord(() => id.value, clipId => apiRequest('clips/show', { clipId })))!
  await vi.waitFor(() => expect(record.value).toBeDefined())
  await refresh()
  expect(record.value?.name).toBe(shown)
})

it('looks again until somebody answers, though not once the page is about something else', async () => {
  vi.useFakeTimers()
  const ask = vi.fn(async (asked: string) => asked)
  const { record, refresh } = scope.run(() => usePageRecord(() => id.value, ask))!
  await flushPromises()
  // The awaited `refresh` settles with the first failure, with "a" still shown. The timers then
  // bring the second failure and at last "A".
  ask.mockRejectedValueOnce(new Error('offline')).mockRejectedValueOnce(new Error('busy')).mockResolvedValueOnce('A')
  await refresh()
  expect(record.value).toBe('a')
  await vi.runAllTimersAsync()
  expect(record.value).toBe('A')

  ask.mockRejectedValueOnce(new Error('offline'))
  await refresh()
  id.value = 'b'
  await vi.runAllTimersAsync()
  // Five times "a": the load, the three looks and the refresh that failed. The look planned after
  // that finds its record replaced and asks nothing, so only the load of "b" follows.
  expect(ask.mock.calls.map(([asked]) => asked)).toEqual(['a', 'a', 'a', 'a', 'a', 'b'])
  vi.useRealTimers()
})
