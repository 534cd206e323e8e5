/*
 * Checks `APIClient` against a fake `fetch`: which credential goes out, what comes back, and which
 * failures count as refusals by the server. Each test hands its own `fetch` to a new client, so
 * none touches the network or the global one.
 */
import { expect, it, vi } from 'vitest'
import { i18n } from '@/locales/i18n'
import { errorText } from './errorText'
import { APIClient, isAPIError } from './request'

/**
 * Records each request and gives the same answer to all. The result can be spread into the
 * client's options, where `requests` is ignored. A `Response` with status 204 throws if it gets a
 * body, even an empty string, hence the null.
 */
function answering(status: number, body: string) {
  const requests: { address: string, body: Record<string, unknown> }[] = []
  const fetch = async (address: unknown, request?: RequestInit) => {
    requests.push({ address: String(address), body: JSON.parse(String(request!.body)) })
    return new Response(status === 204 ? null : body, { status })
  }
  return { requests, fetch: fetch as typeof globalThis.fetch }
}

// An undefined argument falls back to the client's credential, while null replaces it. JSON drops
// an undefined `i` but keeps a null one.
it.each([
  ['the client\'s own', 'own', undefined, { detail: false, i: 'own' }],
  ['none for a visitor', undefined, undefined, { detail: false }],
  ['another for this request', 'own', 'other', { detail: false, i: 'other' }],
  ['null when asked for', 'own', null, { detail: false, i: null }],
])('sends the credential: %s', async (_, credential, forThisRequest, body) => {
  const { fetch, requests } = answering(200, '{}')
  await new APIClient({ origin: 'https://a.example', credential, fetch }).request('meta', { detail: false }, forThisRequest)
  expect(requests).toEqual([{ address: 'https://a.example/api/meta', body }])
})

it('gives null for an empty answer', async () => {
  expect(await new APIClient({ origin: '', ...answering(204, '') }).request('meta')).toBeNull()
})

it('rejects with the server\'s record, which can\'t be forged', async () => {
  const error = { message: 'No such note', code: 'NO_SUCH_NOTE', id: 'x1' }
  const refusal = await new APIClient({ origin: '', ...answering(400, JSON.stringify({ error })) }).request('meta').catch(error => error)
  expect(refusal).toMatchObject(error)
  expect(isAPIError(refusal)).toBe(true)
  // The mark is a symbol key, which JSON can't carry, so the copy loses it.
  expect(isAPIError(JSON.parse(JSON.stringify(refusal)))).toBe(false)
})

// A message alone makes a 400 a refusal, but a 500 isn't one even with a full record.
it.each([
  [502, '<html>Bad gateway</html>', false],
  [502, '{}', false],
  [400, '{"error":{"message":"No"}}', true],
  [500, '{"error":{"message":"Internal error","code":"INTERNAL_ERROR"}}', false],
])('rejects status %i with body %j', async (status, body, isRefusal) => {
  const failure = await new APIClient({ origin: '', ...answering(status, body) }).request('meta').catch(error => error)
  expect(isAPIError(failure)).toBe(isRefusal)
})

it('gives up when no answer comes', async () => {
  // Must come before the request, or its timeout would run on the real clock.
  vi.useFakeTimers()
  const fetch = (_: unknown, { signal }: RequestInit = {}) =>
    new Promise<Response>((_, reject) => signal!.addEventListener('abort', () => reject(signal!.reason)))
  const failure = new APIClient({ origin: '', fetch }).request('meta').catch(errorText)
  await vi.advanceTimersByTimeAsync(30_000)
  vi.useRealTimers()
  expect(await failure).toBe(i18n.ts.serverIsDead)
})
