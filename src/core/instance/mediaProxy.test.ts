/*
 * Checks that a foreign address is wrapped for the proxy with its port and query kept, while one
 * already there just has `static` turned to 1.
 */
import { expect, it } from 'vitest'
import { instanceUrl } from './address'
import { staticImageUrl } from './mediaProxy'

it.each([
  ['https://far.example:8443/a/b.gif?c=d', `${instanceUrl}/proxy/far.example:8443/a/b.gif?url=https%3A%2F%2Ffar.example%3A8443%2Fa%2Fb.gif%3Fc%3Dd&static=1`],
  [`${instanceUrl}/proxy/far.example/b.gif?url=x&static=0`, `${instanceUrl}/proxy/far.example/b.gif?url=x&static=1`],
])('asks the proxy for a still copy of %s', (address, still) => {
  expect(staticImageUrl(address)).toBe(still)
})
