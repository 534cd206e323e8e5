// @vitest-environment node
import type { Instance } from '..'
import { afterEach, expect, it, vi } from 'vitest'
import { startInstance } from '..'
import { apiClient } from '../../tests/apiClient'

const running: Instance[] = []
// Emptying the list while closing keeps the next test from closing the same instances again.
afterEach(() => Promise.all(running.splice(0).map(instance => instance.close())))

async function startWithAmy() {
  const instance = await startInstance()
  running.push(instance)
  const { credential } = instance.addUser({ username: 'amy', password: 'right', email: 'old@example.com', emailVerified: true })
  return { instance, amy: apiClient(instance, credential) }
}

it('lets nobody guess the password, wherever it\'s asked for', async () => {
  const { instance, amy } = await startWithAmy()
  const guesses = [
    () => amy.ask('i/change-password', { currentPassword: 'wrong', newPassword: 'x' }),
    () => amy.ask('i/2fa/register', { password: 'wrong' }),
    () => apiClient(instance).ask('signin', { username: 'amy', password: 'wrong' }),
    () => amy.ask('i/delete-account', { password: 'wrong' }),
  ]
  // Five rounds of four guesses make 20 failures, which is exactly mostFailedTries in tries.ts.
  // Both numbers have to change together.
  for (let round = 0; round < 5; round++) {
    for (const guess of guesses)
      await expect(guess()).rejects.toMatchObject({ code: 'WRONG_PASSWORD' })
  }
  // Even the right password is refused now, because beginTry fails before the password is looked
  // at.
  await expect(amy.ask('i/delete-account', { password: 'right' })).rejects.toMatchObject({ code: 'TOO_MANY_TRIES' })
  // Of the four guesses only the signin is listed in the history, hence five entries and not
  // twenty. The address may come in a longer form that contains the IPv4 one.
  expect(await amy.ask('i/signin-history')).toMatchObject(Array.from({ length: 5 }, () => ({ success: false, ip: expect.stringContaining('127.0.0.1') })))
})

it('tells every window of a new token, and ends every sign-in', async () => {
  const { instance, amy } = await startWithAmy()
  const { i } = await apiClient(instance).ask('signin', { username: 'amy', password: 'right' })
  const phone = apiClient(instance, i)
  // Listening has to begin before the token changes, or the event would go by unheard.
  const { events } = await phone.listen('main')
  await amy.ask('i/regenerate_token', { password: 'right' })
  await vi.waitFor(() => expect(events).toEqual([['myTokenRegenerated', undefined]]))
  // One credential came from addUser and the other from signin; both must be gone.
  for (const client of [amy, phone])
    await expect(client.ask('i')).rejects.toMatchObject({ code: 'WRONG_CREDENTIAL' })
})

it('believes an address only by the link that it was sent last', async () => {
  const { instance, amy } = await startWithAmy()
  for (const email of ['typo@example.com', 'new@example.com'])
    await amy.ask('i/update-email', { password: 'right', email })
  const [typo, right] = instance.mails
  // The code of the first mail is still stored, but its address is no longer the one of the
  // account, so verifyEmail turns it down.
  await fetch(typo!.link)
  expect(await amy.ask('i')).toMatchObject({ email: 'new@example.com', emailVerified: false })
  await fetch(right!.link)
  expect(await amy.ask('i')).toMatchObject({ emailVerified: true })
})
