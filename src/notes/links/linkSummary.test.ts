import { expect, it, vi } from 'vitest'
import { summaryOf } from './linkSummary'

it('leaves connections to everything else while many pages are summed up', async () => {
  const answers: (() => void)[] = []
  const request = vi.fn((_: string) => new Promise(resolve => answers.push(() => resolve(Response.json({ url: 'https://page.example' })))))
  vi.stubGlobal('fetch', request)
  const links = Array.from({ length: 9 }, (_, index) => new URL(`https://${index}.example`))
  expect(links.map(summaryOf)).toEqual(links.map(() => null))
  await vi.waitFor(() => expect(request).toHaveBeenCalledTimes(3))

  // One answer frees one place, and the last of the nine links takes it.
  answers.shift()!()
  await vi.waitFor(() => expect(request.mock.lastCall![0]).toContain('8.example'))
  expect(request).toHaveBeenCalledTimes(4)
  await vi.waitFor(() => {
    // Answering lets further requests start, so this repeats until all have come.
    answers.splice(0).forEach(answer => answer())
    expect(links.every(summaryOf)).toBe(true)
  })
  expect(request).toHaveBeenCalledTimes(9)
})
