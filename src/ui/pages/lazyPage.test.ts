import { flushPromises, mount } from '@vue/test-utils'
import { beforeAll, expect, it, vi } from 'vitest'
import { h } from 'vue'
import { loadFurtherTexts, loadLanguage } from '@/locales/i18n'
import { lazyPage } from './lazyPage'

beforeAll(() => Promise.all([loadLanguage('en-US'), loadFurtherTexts()]))

it('loads again what broke off as the browser left the client and brought it back', async () => {
  let breakOff = () => {}
  const loader = vi.fn(async () => ({ default: { render: () => 'Here' } }))
  loader.mockReturnValueOnce(new Promise((_, reject) => breakOff = reject))
  const page = lazyPage(loader)
  const wrapper = mount(() => h('main', h(page)))
  window.dispatchEvent(Object.assign(new Event('pageshow'), { persisted: true }))
  breakOff()
  await flushPromises()
  expect(wrapper.text()).toBe('Here')
})
