import { expect, it, vi } from 'vitest'
import { fetchLinkSummary } from './linkSummary'

it('leaves connections to everything else while many pages are summed up', async () => {
  const answers: (() => void)[] = []
  const request = vi.fn((_: string) => new Promise(resolve => answers.push(() => resolve(Response.json({ url: null })))))
  vi.stubGlobal('fetch', request)
  const summaries = Array.from({ length: 9 }, (_, index) => fetchLinkSummary(new URL(`https://${index}.example`)))
  expect(request).toHaveBeenCalledTimes(3)

  answers.shift()!()
  await vi.waitFor(() => expect(request.mock.lastCall![0]).toContain('8.example'))
  expect(request).toHaveBeenCalledTimes(4)
  const release = setInterval(() => answers.splice(0).forEach(answer => answer()))
  expect(await Promise.all(summaries)).toHaveLength(9)
  clearInterval(release)
})
