/*
 * Checks the text and the title of a time element against a fixed clock. The elements are attached
 * to the document because the shared clock looks for them there.
 */
import { mount } from '@vue/test-utils'
import { afterEach, beforeAll, beforeEach, expect, it, vi } from 'vitest'
import { globalEvents } from '@/core/events'
import { loadLanguage } from '@/locales/i18n'
import OvTime from './OvTime'

beforeAll(() => loadLanguage('en-US'))
beforeEach(() => vi.useFakeTimers({ now: Date.parse('2026-05-04T12:00:00Z') }))
afterEach(() => {
  vi.useRealTimers()
  // The wrappers aren't unmounted, so their elements would otherwise still be found by the next
  // test.
  document.body.replaceChildren()
})

/**
 * 70 seconds before the fake now: each further minute gives 130, 190 and 250 seconds, so the text
 * has just passed a full minute.
 */
const time = '2026-05-04T11:58:50Z'

it('goes on by itself, and stands still in the page cache until its page returns', () => {
  const wrapper = mount(OvTime, { props: { time }, attachTo: document.body })
  expect(wrapper.text()).toBe('1 minute(s) ago')
  vi.advanceTimersByTime(60_000)
  expect(wrapper.text()).toBe('2 minute(s) ago')

  const { element } = wrapper
  element.remove()
  vi.advanceTimersByTime(60_000)
  expect(element.textContent).toBe('2 minute(s) ago')
  // The clock sets itself again only if it finds a time in the document, so no timer may be left.
  expect(vi.getTimerCount()).toBe(0)

  document.body.append(element)
  // Brings the text up to date at once, without a timer, and starts the clock again.
  globalEvents.emit('pageReturned')
  expect(element.textContent).toBe('3 minute(s) ago')
  vi.advanceTimersByTime(60_000)
  expect(element.textContent).toBe('4 minute(s) ago')
})

it('tells the exact time once it is pointed at, also of another moment', async () => {
  const wrapper = mount(OvTime, { props: { time }, attachTo: document.body })
  const titleWhenPointedAt = () => {
    wrapper.element.dispatchEvent(new Event('pointerover', { bubbles: true }))
    return wrapper.attributes('title')
  }
  expect(wrapper.attributes('title')).toBeUndefined()
  expect(titleWhenPointedAt()).toContain('26')
  await wrapper.setProps({ time: '2019-01-01T12:00:00Z' })
  // Another time has another key and so a new element, without the old title; the helper therefore
  // asks the wrapper for its element anew.
  expect(titleWhenPointedAt()).toContain('19')
})
