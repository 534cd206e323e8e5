/*
 * Checks that a lazy page whose loader failed shows an error view, then loads and renders after
 * the browser restores the document.
 */
import { flushPromises, mount } from '@vue/test-utils'
import { beforeAll, expect, it, vi } from 'vitest'
import { h } from 'vue'
import { i18n, loadFurtherTexts, loadLanguage } from '@/locales/i18n'
import { lazyPage } from './lazyPage'

beforeAll(() => Promise.all([loadLanguage('en-US'), loadFurtherTexts()]))

it('loads again what broke off as the browser left the client, once that is back', async () => {
  vi.useFakeTimers()
  vi.spyOn(console, 'warn').mockImplementation(() => {})
  vi.stubGlobal('fetch', () => Promise.reject(new TypeError('Load failed')))
  const loader = vi.fn(async () => ({ default: { render: () => 'Here' } }))
  // Only the first call fails. The page forgets a rejected promise, so a retry calls the loader
  // again and gets the component.
  loader.mockRejectedValueOnce(new TypeError('Load failed'))
  const page = lazyPage(loader)
  const wrapper = mount(() => h('main', h(page)))
  await flushPromises()
  expect(wrapper.text()).toContain(i18n.ts.serverIsDead)
  window.dispatchEvent(Object.assign(new Event('pageshow'), { persisted: true }))
  await vi.runAllTimersAsync()
  expect(wrapper.text()).toBe('Here')
})
