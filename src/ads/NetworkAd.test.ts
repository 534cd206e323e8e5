/*
 * Mounts the ad component with a stand-alone iframe in place of the network's, and reports states
 * to it by hand.
 */
import type { AdState } from './adFrame'
import { mount } from '@vue/test-utils'
import { beforeAll, expect, it, vi } from 'vitest'
import { nextTick } from 'vue'
import { loadFurtherTexts, loadLanguage } from '@/locales/i18n'
import { responsiveAd } from './adFrame'
import NetworkAd from './NetworkAd.vue'

vi.mock('./adFrame', () => ({ responsiveAd: vi.fn(() => document.createElement('iframe')) }))

beforeAll(() => Promise.all([loadLanguage('en-US'), loadFurtherTexts()]))

it.each<[AdState, boolean]>([['pushed', false], ['failed', true]])('says that it loads until the network has the ad (%s)', async (state, isLoading) => {
  const ad = mount(NetworkAd)
  expect(ad.text()).toContain('Loading')
  // The second argument is the component's state listener. The mock is shared by both cases, so
  // only its last call belongs to this mount.
  vi.mocked(responsiveAd).mock.lastCall![1]!(state)
  await nextTick()
  expect(ad.text().includes('Loading')).toBe(isLoading)
})
