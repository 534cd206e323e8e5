/*
 * Checks how the error display counts its retries, with a fake clock and an `onRetry` that fails
 * each time.
 */
import { mount } from '@vue/test-utils'
import { beforeAll, expect, it, vi } from 'vitest'
import { loadLanguage } from '@/locales/i18n'
import OvError from './OvError.vue'

beforeAll(() => loadLanguage('en-US'))

it('tries three times by itself, then leaves the next try to the person', async () => {
  vi.useFakeTimers()
  vi.spyOn(console, 'warn').mockImplementation(() => {})
  // Each try fails after 100 ms; the error is handed to `reject` as the timer's argument.
  const onRetry = vi.fn(() => new Promise((_, reject) => setTimeout(reject, 100, new Error('offline'))))
  const wrapper = mount(OvError, { props: { onRetry } })
  for (const press of [1, 2]) {
    await wrapper.get('button').trigger('click')
    for (const attempt of [1, 2, 3]) {
      expect(wrapper.text()).toContain(`(${attempt}/3)`)
      // Long enough for the running try to fail and the next to begin.
      await vi.advanceTimersByTimeAsync(2100)
    }
    expect(onRetry).toHaveBeenCalledTimes(3 * press)
  }

  await wrapper.get('button').trigger('click')
  wrapper.unmount()
  await vi.advanceTimersByTimeAsync(10_000)
  // Two full rounds of three and the first try of a third: unmounting has to cancel the remaining
  // two.
  expect(onRetry).toHaveBeenCalledTimes(7)
})
