/*
 * Checks which signals a search and a fast scroll give. Both senders are mocked, so the tests read
 * the recorded calls and nothing waits in a buffer or for a timer.
 */
import { expect, it, vi } from 'vitest'
import { collectSignal } from './collectedSignals'
import { setupScrollTracking, trackSearch } from './furtherSignals'
import { addUsageSignal } from './usageSignals'

vi.mock('./collectedSignals', () => ({ collectSignal: vi.fn() }))
vi.mock('./usageSignals', () => ({ addUsageSignal: vi.fn() }))

it('tells of a search, and of the note that was opened from it', () => {
  trackSearch('tea', 3)
  trackSearch('tea', 3, 'n1')
  // An opened note adds a second signal to its search, after the search itself.
  expect(vi.mocked(collectSignal).mock.calls).toEqual([
    ['search_query', 'tea', { resultCount: 3, hasClick: false }],
    ['search_query', 'tea', { resultCount: 3, hasClick: true }],
    ['note_view', 'n1', { source: 'search', searchQuery: 'tea' }],
  ])
})

it('tells once of each note that a fast scroll leaves behind', () => {
  const list = document.createElement('div')
  list.innerHTML = '<div data-note-id="above"></div><div data-note-id="read"></div>'
  // The bottom edge is at -300 + 200 = -100, above the window, so this card counts as passed.
  vi.spyOn(list.firstElementChild!, 'getBoundingClientRect').mockReturnValue(new DOMRect(0, -300, 100, 200))
  const scrollAt = (time: number) => {
    const event = new Event('scroll')
    // An event's own timeStamp is read-only, so a property on the instance hides it and sets the
    // pace.
    Object.defineProperty(event, 'timeStamp', { value: time })
    list.dispatchEvent(event)
  }
  const stop = setupScrollTracking(list)
  // The first event has no predecessor and the second comes 1000 ms later, so neither is fast.
  scrollAt(1000)
  scrollAt(2000)
  expect(addUsageSignal).not.toHaveBeenCalled()
  // Both gaps are 100 ms and thus fast, but the second finds the note already told.
  scrollAt(2100)
  scrollAt(2200)
  expect(vi.mocked(addUsageSignal).mock.calls).toEqual([['above', 'scroll_past']])
  stop()
})
