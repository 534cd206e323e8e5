/*
 * Checks the list of accounts that is kept in IndexedDB, and how an older list in local storage is
 * merged into it. `load` fills both places before it imports the module afresh.
 */
import { get, set } from 'idb-keyval'
import { beforeEach, expect, it, vi } from 'vitest'

const amy = { id: 'amy', token: 'a', instanceUrl: location.origin }
const bob = { id: 'bob', token: 'b', instanceUrl: location.origin }

async function load(kept?: unknown, old?: string) {
  vi.resetModules()
  await set('accounts', kept)
  localStorage.clear()
  if (old !== undefined)
    localStorage.setItem('accounts', old)
  return import('./storedAccounts')
}

beforeEach(() => {
  vi.spyOn(console, 'warn').mockImplementation(() => {})
})

it('adds an account once, with its latest credential, and leaves nothing behind with the last one', async () => {
  const { addAccount, getAccounts, removeAccount } = await load()
  // None of the three waits for the one before, yet no addition may be lost. Amy's second
  // credential replaces her first in place, so she stays ahead of Bob.
  await Promise.all([addAccount('amy', 'a'), addAccount('bob', 'b'), addAccount('amy', 'new')])
  expect(await getAccounts()).toEqual([{ ...amy, token: 'new' }, bob])
  await removeAccount('nobody')
  await removeAccount('amy')
  expect(await getAccounts()).toEqual([bob])
  await removeAccount('bob')
  expect(await get('accounts')).toBeUndefined()
})

// Where both places know Amy, the token 'a' from IndexedDB wins over 'old', and Bob is appended.
// Unreadable text is removed as well.
it.each([
  ['nothing', undefined, [amy]],
  ['a list', JSON.stringify([bob, { ...amy, token: 'old' }]), [amy, bob]],
  ['damaged text', '[{"id"', [amy]],
  ['no list', '{}', [amy]],
])('adopts %s from plain local storage', async (_, old, accounts) => {
  const { getAccounts } = await load([amy], old)
  expect(await getAccounts()).toEqual(accounts)
  expect(localStorage.getItem('accounts')).toBeNull()
})

it('has none where the browser refuses to look', async () => {
  vi.spyOn(console, 'error').mockImplementation(() => {})
  vi.spyOn(IDBDatabase.prototype, 'transaction').mockImplementation(() => {
    throw new DOMException('', 'SecurityError')
  })
  // Not through `load`, whose own `set` would fail on the mocked transaction.
  const { getAccounts } = await import('./storedAccounts')
  expect(await getAccounts()).toEqual([])
})
