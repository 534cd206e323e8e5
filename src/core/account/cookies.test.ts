/*
 * Loads the cookie module with a faked instance address, page and location: the host name alone
 * decides, so port 8443 gets the credential and another host doesn't.
 */
import { beforeEach, expect, it, vi } from 'vitest'

beforeEach(() => vi.resetModules())

it.each([
  ['https://pruffo.example', 'token=secret'],
  ['https://pruffo.example:8443', 'token=secret'],
  ['https://files.example', ''],
])('gives a credential to %s as a cookie, or not', async (origin, cookie) => {
  vi.doMock('../instance/address', () => ({ instanceUrl: 'https://pruffo.example' }))
  const page = { cookie: '' }
  vi.stubGlobal('document', page)
  vi.stubGlobal('location', new URL(origin))
  const { setCredentialCookie } = await import('./cookies')
  setCredentialCookie('token', 'secret')
  // Only the name and value count here, not the attributes behind them.
  expect(page.cookie.split(';')[0]).toBe(cookie)
  vi.unstubAllGlobals()
})
