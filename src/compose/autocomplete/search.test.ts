/*
 * Checks the session cache of searchSuggestions against a mocked request.
 */
import { expect, it, vi } from 'vitest'
import { apiRequest } from '@/core/api/request'
import { searchSuggestions } from './search'

vi.mock('@/core/api/request', () => ({ apiRequest: vi.fn(async () => ['otters']) }))

it('asks once for the same letters, and leaves the tab room for other things', async () => {
  const search = (query: string) => searchSuggestions({ type: 'hashtag', query })
  // The 51st, 101st and so on up to the 251st query empty the store, so 50 answers remain, the one
  // for otter299 among them.
  for (let letters = 0; letters < 300; letters++)
    await search(`otter${letters}`)
  expect(await search('otter299')).toMatchObject({ items: ['otters'] })
  expect(apiRequest).toHaveBeenCalledTimes(300)
  expect(sessionStorage.length).toBeLessThanOrEqual(50)
})
