/*
 * Plays signing out through thirty seeded mixtures of accounts, server answers and windows, then
 * checks who is signed in and which accounts are left in IndexedDB. An account's id is also its
 * token, so the faked `fetch` can tell from the request's `i` whose answer to give. The draws
 * follow one another from a single seed: a failing case can be repeated by its number, but adding
 * or moving a draw changes those after it.
 */
import type { StoredAccount } from './storedAccounts'
import { get, set } from 'idb-keyval'
import seedrandom from 'seedrandom'
import { beforeEach, expect, it, vi } from 'vitest'

type Answer = 'welcome' | 'refused' | 'lost'

const instanceUrl = location.origin
const openAccounts = async (): Promise<StoredAccount[]> => await get('accounts') ?? []
const signedIn = () => JSON.parse(localStorage.getItem('account') ?? '{}').id

/** A window of the app, which reloads when it has resolved. */
async function openWindow(): Promise<typeof import('./signIn')> {
  // Each window gets modules of its own, and so its own `leaving`, while storage is shared, as
  // between real windows.
  vi.resetModules()
  vi.doMock('../client', () => ({ finishBeforeReload: () => {}, reloadApp: async () => {}, reloadChannel: { postMessage() {} } }))
  vi.doMock('../api/errorText', () => ({ errorText: String }))
  vi.doMock('../popups/dialogs', () => ({ showAlert: async () => {}, showError: async () => {}, showWaiting() {} }))
  return import('./signIn')
}

beforeEach(() => {
  for (const method of ['warn', 'error'] as const)
    vi.spyOn(console, method).mockImplementation(() => {})
})

it.each(Array.from({ length: 30 }, (_, seed) => seed))('leaves no account open that looks signed out (%i)', async (seed) => {
  const random = seedrandom(String(seed))
  const chance = <T>(...choices: T[]) => choices[Math.floor(random() * choices.length)]!
  // Amy is the one signed in; a draw of 0 leaves three others beside her, 3 leaves none.
  const people = ['amy', ...['bob', 'cleo', 'dan'].slice(chance(0, 1, 2, 3))]
  const answers = new Map(people.map(id => [id, chance<Answer>('welcome', 'refused', 'lost')]))
  localStorage.clear()
  localStorage.setItem('account', JSON.stringify({ id: 'amy', token: 'amy', instanceUrl }))
  await set('accounts', people.map(id => ({ id, token: id, instanceUrl })))

  const foundMeanwhile: StoredAccount[] = []
  const newcomer = chance(undefined, undefined, { id: 'eve', token: 'eve', instanceUrl })
  vi.stubGlobal('fetch', async (address: string, { body }: { body: string }) => {
    const { i: id } = JSON.parse(body)
    // Somebody may close the browser while the server is thinking, or sign in elsewhere.
    if (!signedIn()) {
      // Collected here and compared at the end: a failed expectation thrown inside `fetch` would
      // be caught as just another lost answer.
      foundMeanwhile.push(...await openAccounts())
      if (newcomer) {
        localStorage.setItem('account', JSON.stringify(newcomer))
        await set('accounts', [newcomer])
      }
    }
    if (answers.get(id) === 'lost')
      throw new TypeError('Failed to fetch')
    return answers.get(id) === 'welcome'
      ? Response.json(address.endsWith('/i') ? { id } : {})
      : Response.json({ error: { code: 'AUTHENTICATION_FAILED' } }, { status: 401 })
  })

  // The server tells all windows at once.
  const isByHand = chance(true, false)
  const windows = [await openWindow(), ...isByHand ? [] : [await openWindow()]]
  await Promise.all(windows.map(({ signout }) => signout(isByHand)))

  expect(foundMeanwhile).toEqual([])
  const others = people.slice(1)
  // The newcomer signs in during a request, and with no other account to try none is made while
  // nobody is signed in.
  const isNewcomerIn = newcomer && others.length
  const next = isNewcomerIn ? 'eve' : others.find(id => answers.get(id) === 'welcome')
  expect(signedIn()).toBe(next)
  // One welcome brings back the refused and lost ones too: with Bob refused and Cleo welcome, Cleo
  // is signed in and both are stored. Without a welcome the list stays empty.
  expect((await openAccounts()).map(({ id }) => id).sort()).toEqual(isNewcomerIn ? ['eve'] : next ? others : [])
})

it('lets nobody else in with whoever signs in where nobody seemed to be', async () => {
  localStorage.clear()
  await set('accounts', [{ id: 'bob', token: 'bob', instanceUrl }])
  vi.stubGlobal('fetch', async () => Response.json({ id: 'cleo' }))
  await (await openWindow()).login('cleo')
  expect([signedIn(), ...await openAccounts()]).toMatchObject(['cleo', { id: 'cleo' }])
})
