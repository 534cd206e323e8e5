/*
 * Follows a card from what an observer reports to the requests that leave. The observer, the
 * request and the account are replaced and the clock is faked, while the modules between them run
 * for real. Batching of usage signals and the reading of reactions are checked beside it.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { apiRequest } from '@/core/api/request'
import { watchCard } from './noteSignals'
import { namedSentimentOf, sentimentOf } from './sentiment'
import { addUsageSignal } from './usageSignals'

/**
 * Hoisted above the imports, because noteSignals creates its observers as it loads and would
 * otherwise miss the stub.
 */
const observers = vi.hoisted(() => {
  const callbacks: ((entries: { target: Element, intersectionRatio: number }[]) => void)[] = []
  vi.stubGlobal('IntersectionObserver', class {
    observe = () => {}
    unobserve = () => {}
    constructor(callback: typeof callbacks[number]) {
      callbacks.push(callback)
    }
  })
  return callbacks
})

vi.mock('@/core/api/request', () => ({ apiRequest: vi.fn(async () => null) }))
// Without an account trackInteraction returns early and no interaction would be sent.
vi.mock('@/core/account/account', () => ({ $i: { id: 'me' } }))

/**
 * Reduces each request to its endpoint and the kinds it carries, whether it holds a list or a
 * single signal, as in ['track-usage', 'view', 'dwell_time'].
 */
function sent() {
  return vi.mocked(apiRequest).mock.calls.map(([endpoint, body]: any) => [
    endpoint.replace('algorithm/', ''),
    ...(body.signals ?? [body]).map((signal: any) => signal.interactionType ?? signal.signalType),
  ])
}

function showCard() {
  const element = document.createElement('div')
  return { element, remove: watchCard(element, { noteId: 'n1', position: 0 }) }
}

beforeEach(() => {
  vi.useFakeTimers()
  // The recorded calls would otherwise carry over from one test to the next.
  vi.mocked(apiRequest).mockClear()
})
afterEach(() => vi.useRealTimers())

/** Tells every observer what can be seen of a card. */
function show(target: Element, intersectionRatio: number) {
  // Reading and viewing have an observer each, and a card is watched by both.
  for (const observer of observers)
    observer([{ target, intersectionRatio }])
}

// 300 ms is under the 500 of a skip, 700 lies between the limits and gives only the view, and 1500
// is over the 1000 of a read.
it.each([
  [300, ['view', 'skip'], ['view']],
  [700, ['view'], ['view']],
  [1500, ['view', 'dwell'], ['view', 'dwell_time']],
])('tells what a look of %i ms was', async (duration, interactions, usage) => {
  const { element } = showCard()
  // Less than half in view begins nothing; the look starts with the 0.6 below.
  show(element, 0.4)
  show(element, 0.6)
  vi.advanceTimersByTime(duration)
  show(element, 0.4)
  // Long enough for the usage timer, and the async form lets promises settle between timers.
  await vi.advanceTimersByTimeAsync(2000)
  expect(sent()).toEqual([...interactions.map(type => ['track-interaction', type]), ['track-usage', ...usage]])
})

it('ends a look as the card goes, which is no skipping', async () => {
  for (const duration of [300, 1500]) {
    const card = showCard()
    show(card.element, 1)
    vi.advanceTimersByTime(duration)
    card.remove()
    // The card is forgotten by now, so this must not begin another look.
    show(card.element, 1)
  }
  await vi.advanceTimersByTimeAsync(2000)
  // The look of 300 ms ends without a skip because the card is gone, while that of 1500 ms still
  // counts as read.
  expect(sent().filter(([endpoint]) => endpoint === 'track-interaction').map(([, type]) => type)).toEqual(['view', 'view', 'dwell'])
})

it('sends usage signals ten at a time, or two seconds after the last', () => {
  for (let count = 0; count < 19; count++)
    addUsageSignal(`${count}`, 'view')
  // One is taken off for the endpoint's name. The tenth signal sends at once and nine stay behind.
  expect(sent().map(({ length }) => length - 1)).toEqual([10])
  vi.advanceTimersByTime(2000)
  expect(sent().map(({ length }) => length - 1)).toEqual([10, 9])
})

it.each([
  ['👎', 'negative', 'negative'],
  ['🤔', 'neutral', 'neutral'],
  [':dislike@.:', 'neutral', 'negative'],
  [':i_like_it:', 'neutral', 'positive'],
])('knows how %s is meant', (reaction, byEmoji, byName) => {
  expect([sentimentOf(reaction), namedSentimentOf(reaction)]).toEqual([byEmoji, byName])
})
