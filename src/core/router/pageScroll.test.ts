/*
 * Checks which element pageScroller gives while page scrollers come and go.
 */
import { expect, it } from 'vitest'
import { addPageScroller, pageScroller } from './pageScroll'

// Once both are removed, the set is empty and pageScroller falls back to
// document.scrollingElement.
it('asks another element that shows the page when the latest one goes', () => {
  const [first, second] = [document.createElement('main'), document.createElement('main')]
  const removeFirst = addPageScroller(first)
  const removeSecond = addPageScroller(second)
  expect(pageScroller()).toBe(second)
  removeSecond()
  expect(pageScroller()).toBe(first)
  removeFirst()
  expect(pageScroller()).toBe(document.scrollingElement)
})
