/*
 * Checks that credentials are hidden whatever the case of the header's name, and that names and
 * harmless values stay.
 */
import { expect, it } from 'vitest'
import { withHiddenCredentials } from './hiddenHeaders'

it('shows the headers of an upload without the credentials in them', () => {
  const requestHeaders = { 'AUTHORIZATION': 'Bearer x', 'Cookie': 'token=x', 'x-api-key': 'x', 'User-Agent': 'Browser' }
  expect(withHiddenCredentials({ requestHeaders } as never).requestHeaders)
    .toEqual({ 'AUTHORIZATION': '(hidden)', 'Cookie': '(hidden)', 'x-api-key': '(hidden)', 'User-Agent': 'Browser' })
})
