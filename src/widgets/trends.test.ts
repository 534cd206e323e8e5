/*
 * Checks how hashtags become trend items, what happens when the ranked request fails, and how
 * volumes are shortened. The API request is mocked, so each answer is set by the test.
 */
import { expect, it, vi } from 'vitest'
import { fetchTrends, formatVolume, trendItem } from './trends'

const apiRequest = vi.hoisted(() => vi.fn())
vi.mock('@/core/api/request', () => ({ apiRequest }))

it.each([
  [{ usersCount: 6 }, { isHot: true, isRising: true }],
  [{ usersCount: 3 }, { isHot: false, isRising: true }],
  [{ usersCount: 9, trendingScore: 1, volumeChange: 40 }, { isHot: false, isRising: false, volumeChange: 40 }],
  [{ usersCount: 1, trendingScore: 1, isHot: true }, { isHot: true, isRising: false, volumeChange: 0 }],
])('judges %j', (tag, item) => {
  // Without a score the user count decides: 6 is hot, 3 only rising. With one, the server's flags
  // count, even for 9 users.
  expect(trendItem({ tag: 'a', ...tag })).toMatchObject(item)
})

it('takes the plain list where the ranked one fails', async () => {
  vi.spyOn(console, 'warn').mockReturnValue()
  // Nine users would be hot by count, but the plain list claims no heat.
  apiRequest.mockRejectedValueOnce(new Error('no')).mockResolvedValueOnce([{ tag: 'a', usersCount: 9, chart: [1] }])
  expect(await fetchTrends()).toMatchObject([{ displayName: '#a', volume: 9, chart: [1], isHot: false }])
  expect(apiRequest).toHaveBeenLastCalledWith('hashtags/trend', {})
})

it.each([[999, '999'], [1234, '1.2K'], [1_000_000, '1.0M']])('writes %i as %s', (volume, text) => {
  expect(formatVolume(volume)).toBe(text)
})
