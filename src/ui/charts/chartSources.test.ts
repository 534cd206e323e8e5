/*
 * Checks how chart sources turn an answer into series, with the request mocked so that each test
 * sets the answer itself.
 */
import { expect, it, vi } from 'vitest'
import { apiRequest } from '@/core/api/request'
import { chartSources } from './chartSources'

// Vitest hoists this above the imports, so `chartSources` gets the mocked request as well.
vi.mock('@/core/api/request')

const span = { span: 'day', limit: 2 } as const

it('counts what came and went on both sides', async () => {
  vi.mocked(apiRequest).mockResolvedValue({
    local: { inc: [5, 1], dec: [1, 0], total: [9, 5] },
    remote: { inc: [2, 2], dec: [0, 3], total: [7, 5] },
  })
  const series = await chartSources.users(span, {})
  expect(apiRequest).toHaveBeenCalledWith('charts/users', expect.objectContaining(span))
  // Each value is `inc` minus `dec`: locally 5 - 1 = 4 and 1 - 0 = 1, remotely 2 - 0 = 2 and 2 - 3
  // = -1. Combined adds them up to 6 and 0.
  expect(series.map(({ name, type, data }) => [name, type, data])).toEqual([
    ['Combined', 'line', [6, 0]],
    ['Local', 'area', [4, 1]],
    ['Remote', 'area', [2, -1]],
  ])
})

it('leaves the sum of a person\'s notes out when asked to', async () => {
  const diffs = { withFile: [1], renote: [2], reply: [3], normal: [4] }
  vi.mocked(apiRequest).mockResolvedValue({ inc: [10], dec: [1], diffs })
  const names = async (withoutAll: boolean) =>
    (await chartSources['per-user-notes'](span, { user: { id: 'amy' }, withoutAll })).map(({ name }) => name)
  // Names are compared in order, so this also holds the order of the series in place.
  expect(await names(false)).toEqual(['All', 'With file', 'Renotes', 'Replies', 'Normal'])
  expect(await names(true)).toEqual(['With file', 'Renotes', 'Replies', 'Normal'])
  expect(apiRequest).toHaveBeenCalledWith('charts/user/notes', expect.objectContaining({ userId: 'amy' }))
})
