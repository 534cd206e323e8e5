/*
 * Checks the signals of a card from within a mounted component, the batching of usage signals and
 * the reading of reactions. Requests are mocked and time is faked, so a test moves the clock
 * itself and then compares the kinds of signals that were posted.
 */
import { mount } from '@vue/test-utils'
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { defineComponent, h, useTemplateRef } from 'vue'
import { apiRequest } from '@/core/api/request'
import { noteFixture } from '../card/noteFixture'
import { halfInReadingView, halfInView } from './halfInView'
import { namedSentimentOf, sentimentOf } from './sentiment'
import { addUsageSignal } from './usageSignals'
import { useNoteSignals } from './useNoteSignals'

vi.mock('@/core/api/request', () => ({ apiRequest: vi.fn(async () => null) }))
// Interactions are sent only for somebody with an account.
vi.mock('@/core/account/account', () => ({ $i: { id: 'me' } }))

/**
 * Gives one row for each request: the endpoint without its prefix, then the kinds of its signals.
 * A body without a list is treated as a list of one.
 */
function sent() {
  return vi.mocked(apiRequest).mock.calls.map(([endpoint, body]: any) => [
    endpoint.replace('algorithm/', ''),
    ...(body.signals ?? [body]).map((signal: any) => signal.interactionType ?? signal.signalType),
  ])
}

beforeEach(() => {
  vi.useFakeTimers()
  // The mock lives as long as the module, so its calls are emptied before each test.
  vi.mocked(apiRequest).mockClear()
})
afterEach(() => vi.useRealTimers())

it.each([
  [300, ['view', 'skip'], ['view']],
  [700, ['view'], ['view']],
  [1500, ['view', 'dwell'], ['view', 'dwell_time']],
])('tells what a look of %i ms was', async (duration, interactions, usage) => {
  // Keeps the callbacks handed to watch, so the test decides when the card is seen and no layout
  // is needed.
  const see: ((isSeen: boolean) => void)[] = []
  for (const view of [halfInView, halfInReadingView]) {
    vi.spyOn(view, 'watch').mockImplementation((_, callback) => {
      see.push(callback)
      return () => {}
    })
  }
  // The ref in the render function must bear the name given to useTemplateRef, or the element
  // would stay null.
  mount(defineComponent(() => {
    useNoteSignals(useTemplateRef<HTMLElement>('card'), noteFixture())
    return () => h('div', { ref: 'card' })
  }))
  see.forEach(callback => callback(true))
  vi.advanceTimersByTime(duration)
  see.forEach(callback => callback(false))
  // The async form also runs the promise callbacks that come between the timers.
  await vi.advanceTimersByTimeAsync(2000)
  expect(sent()).toEqual([...interactions.map(type => ['track-interaction', type]), ['track-usage', ...usage]])
})

it('sends usage signals ten at a time, or two seconds after the last', () => {
  // Nineteen fill one batch of ten and leave nine, one short of a second.
  for (let count = 0; count < 19; count++)
    addUsageSignal(`${count}`, 'view')
  expect(sent().map(({ length }) => length - 1)).toEqual([10])
  // Each signal restarts the delay, so two seconds after the last one the remaining nine go out.
  vi.advanceTimersByTime(2000)
  expect(sent().map(({ length }) => length - 1)).toEqual([10, 9])
})

// Custom emoji are in neither set of plain emoji and stay neutral there. By name, the "like"
// within "dislike" must not count as positive.
it.each([
  ['👎', 'negative', 'negative'],
  ['🤔', 'neutral', 'neutral'],
  [':dislike@.:', 'neutral', 'negative'],
  [':i_like_it:', 'neutral', 'positive'],
])('knows how %s is meant', (reaction, byEmoji, byName) => {
  expect([sentimentOf(reaction), namedSentimentOf(reaction)]).toEqual([byEmoji, byName])
})
