/*
 * Tests where feed ads are placed and how they wait for the network, with the loader and the ad
 * frames mocked. Each test makes its own service, so no queue is shared.
 */
import { expect, it, vi } from 'vitest'
import { usualAd } from './adConfig'
import { legacyAd, tryLoader } from './adFrame'
import { WebViewAdsService } from './WebViewAdsService'

// Without `adDisplayUrl` no feed ad would be placed, and without `adLoaderUrl` initializing would
// fail before it reaches the loader.
vi.mock('@/core/buildSettings', () => ({ buildSettings: { adClient: 'client', adSlot: 'slot', adLoaderUrl: 'https://ads.test/', adDisplayUrl: 'https://ads.test/' } }))
vi.mock('./adFrame', () => ({ tryLoader: vi.fn(), legacyAd: vi.fn(() => document.createElement('iframe')) }))

function listOf(length: number) {
  const list = document.createElement('div')
  list.append(...Array.from({ length }, () => document.createElement('p')))
  return list
}

it.each([
  { length: 10, every: 3, found: 'PPP+PPP+PPP+P' },
  { length: 9, every: 3, found: 'PPP+PPP+PPP' },
  { length: 3, every: 1, found: 'P+P+P' },
])('puts feed ads after every $every. of $length, but not at the end', ({ length, every, found }) => {
  // This service is never initialized: the wrappers go in at once, and only their frames wait.
  const list = listOf(length)
  new WebViewAdsService().injectFeedAds(list, usualAd, every)
  expect(Array.from(list.children, ({ tagName }) => tagName === 'P' ? 'P' : '+').join('')).toBe(found)
})

it('keeps ads until the network can be had, then shows each once', async () => {
  vi.spyOn(console, 'error').mockReturnValue()
  const service = new WebViewAdsService()
  // Seven children leave places after the third and the sixth, hence two ads.
  const list = listOf(7)
  service.injectFeedAds(list, usualAd)
  vi.mocked(tryLoader).mockRejectedValueOnce(new Error('offline'))
  await service.initialize(usualAd)
  expect(list.querySelectorAll('iframe')).toHaveLength(0)

  // Both calls start before the loader has answered, so both go through the queue. Each ad is
  // taken out before it is built, so the second finds none left.
  await Promise.all([service.initialize(usualAd), service.initialize(usualAd)])
  expect(vi.mocked(legacyAd).mock.calls.map(([{ adSlot }]) => adSlot)).toEqual(['slot_0', 'slot_1'])
  expect(list.querySelectorAll('iframe')).toHaveLength(2)
})
