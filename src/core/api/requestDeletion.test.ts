/*
 * Runs `requestDeletion` through the real client with only the global `fetch` replaced. That works
 * because the shared client looks `fetch` up at each call.
 */
import { afterEach, expect, it, vi } from 'vitest'
import { requestDeletion } from './requestDeletion'

afterEach(() => vi.unstubAllGlobals())

// A 500 rejects despite its `NO_SUCH_` code, since it isn't an API error.
it.each([
  ['it isn\'t there any more', 404, 'NO_SUCH_CLIP', true],
  ['the server can\'t delete such a thing', 404, 'NO_SUCH_ENDPOINT', false],
  ['it\'s somebody else\'s', 403, 'ACCESS_DENIED', false],
  ['the server fails', 500, 'NO_SUCH_CLIP', false],
])('knows whether something is gone where %s', async (_, status, code, isGone) => {
  vi.stubGlobal('fetch', async () => Response.json({ error: { code } }, { status }))
  expect(await requestDeletion('clips/delete', { clipId: '1' }).then(() => true, () => false)).toBe(isGone)
})
