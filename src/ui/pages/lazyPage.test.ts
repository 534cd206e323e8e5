import { flushPromises, mount } from '@vue/test-utils'
import { expect, it, vi } from 'vitest'
import { h } from 'vue'
import { lazyPage } from './lazyPage'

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
