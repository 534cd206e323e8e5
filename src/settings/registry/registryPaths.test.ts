/*
 * Sends scopes and keys through the path builders, a real router and back, to show that slashes,
 * percent signs and empty names survive.
 */
import { expect, it } from 'vitest'
import { Router } from '@/core/router/Router'
import { keysPath, scopeOfPath, valueOfPath, valuePath } from './registryPaths'

const router = new Router([
  { path: '/registry/keys/system/:path(*)?', component: {} },
  { path: '/registry/value/system/:path(*)?', component: {} },
], '/registry/keys/system')
/**
 * Gives `path` as the router has decoded it.
 */
const pathIn = (address: string) => router.resolve(address)!.props.get('path')

it.each([
  [['client', 'base'], 'menu'],
  [['a/b', 'c?d#e'], '100%'],
  [['', '%', ''], ''],
  [['%2F'], 'ü 字/'],
])('finds the scope %j and its key %j again, whatever they are called', (scope, key) => {
  // 'a/b' is written 'a%252Fb'; the router makes 'a%2Fb' of it, which `split` leaves whole.
  expect(scopeOfPath(pathIn(keysPath(scope)))).toEqual(scope)
  expect(valueOfPath(pathIn(valuePath(scope, key))!)).toEqual({ scope, key })
})

it('takes an address as people type it', () => {
  expect(scopeOfPath(pathIn('/registry/keys/system/client/base'))).toEqual(['client', 'base'])
  expect(scopeOfPath(pathIn('/registry/keys/system'))).toEqual([''])
  expect(valueOfPath(pathIn('/registry/value/system/key')!)).toEqual({ scope: [''], key: 'key' })
})
