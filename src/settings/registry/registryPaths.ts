import { safeDecodeURIComponent } from '@/core/text/links'

// A scope is a list of names, a value stands in it under a key. Both may hold any character, and be empty.

/** The router decodes an address once, as one text: what is encoded twice can still be told apart after that. */
const encode = (name: string) => encodeURIComponent(encodeURIComponent(name) || '%')
const decode = (name: string) => name === '%' ? '' : safeDecodeURIComponent(name)

const pathOf = (names: readonly string[]) => names.map(encode).join('/')

export const keysPath = (scope: readonly string[]) => `/registry/keys/system/${pathOf(scope)}`
export const valuePath = (scope: readonly string[], key: string) => `/registry/value/system/${pathOf([...scope, key])}`

/** Without a path it's the scope of one empty name. */
export const scopeOfPath = (path = '') => path.split('/').map(decode)

export function valueOfPath(path: string): { scope: string[], key: string } {
  const names = path.split('/').map(decode)
  const key = names.pop()!
  return { scope: names.length ? names : [''], key }
}
