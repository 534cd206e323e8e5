/*
 * Plants an entry in local storage, imports the account module afresh and looks at the `$i` it
 * made of it. The module reads storage while it loads, so the entry has to be there before the
 * import. A second import after `vi.resetModules()` plays the next start of the page, while
 * functions taken from the first one still work on the older `$i`.
 */
import { beforeEach, expect, it, vi } from 'vitest'

const stored = { id: 'amy', token: 't1', instanceUrl: location.origin, notesCount: 3, isModerator: true }

/**
 * A string is stored as it stands, so that broken JSON can be tried, and undefined leaves no
 * entry.
 */
async function load(account?: unknown) {
  vi.resetModules()
  localStorage.clear()
  if (account !== undefined)
    localStorage.setItem('account', typeof account === 'string' ? account : JSON.stringify(account))
  return import('./account')
}

beforeEach(() => {
  vi.spyOn(console, 'warn').mockImplementation(() => {})
})

it.each([
  ['nothing', undefined, null],
  ['damaged text', '{"id":', null],
  ['null', 'null', null],
  ['an account of another server', { ...stored, instanceUrl: 'https://other.example' }, null],
  ['an account', stored, 'amy'],
  ['an account without an address', { ...stored, instanceUrl: undefined }, 'amy'],
])('starts with %s', async (_, account, id) => {
  const { $i } = await load(account)
  expect($i?.id ?? null).toBe(id)
})

it('keeps changes for the next start, and never writes who is signed in', async () => {
  const { $i, updateAccount } = await load(stored)
  const write = vi.spyOn(Storage.prototype, 'setItem')
  updateAccount({ name: 'Amy' })
  expect($i!.name).toBe('Amy')
  vi.resetModules()
  expect((await import('./account')).$i).toMatchObject({ ...stored, name: 'Amy' })
  expect(write.mock.calls.map(([key]) => key)).not.toContain('account')

  // Now the entry's token is 't2' and `$i` still has 't1': `updateAccount` changes the record in
  // memory but writes nothing.
  localStorage.setItem('account', JSON.stringify({ id: 'bob', token: 't2' }))
  updateAccount({ name: 'Late' })
  expect(JSON.parse(localStorage.getItem('accountNews:amy')!).name).toBe('Amy')
})

it('keeps what it heard while a slow answer was on its way', async () => {
  const { $i, renewAccount, updateAccount } = await load({ ...stored, hasUnreadNotification: true })
  let answer = (_record: any) => {}
  // The update has to come between this call and the answer: only then is its `false` noted and
  // laid over the answer's `true`.
  const renewed = renewAccount(new Promise(resolve => answer = resolve))
  updateAccount({ hasUnreadNotification: false })
  answer({ ...stored, hasUnreadNotification: true, name: 'Amy' })
  await renewed
  expect($i).toMatchObject({ hasUnreadNotification: false, name: 'Amy' })
})
