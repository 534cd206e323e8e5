/*
 * Walks the security settings in a browser and checks the outcome on the page and, for much of it,
 * at the instance behind it. The tests sign amy in with a known password, because the page asks
 * for it again before it changes a factor, the password or the token. The first test is one chain:
 * what it sets up early signs in elsewhere and is removed at the end.
 */
import type { Page } from '@playwright/test'
import { oneTimeCode } from '../instance/account/credentials'
import { answerPassword } from './answerPassword'
import { expect, test } from './fixture'

const password = 'correct horse'

/**
 * Names match by substring unless exact is set. Where several buttons share a name, the first in
 * main is pressed, which the removal of the app below relies on.
 */
const press = (page: Page, name: string) => page.getByRole('main').getByRole('button', { name, exact: true }).first().click()
const closeAlert = (page: Page) => page.getByRole('button', { name: 'Got it!' }).click()

test('somebody sets up codes and a key, signs in with them, and takes them away again', async ({ instance, signIn, visit }) => {
  const page = await signIn('amy', { path: '/settings/security', profile: { password } })
  const devtools = await page.context().newCDPSession(page)
  await devtools.send('WebAuthn.enable')
  // The virtual authenticator confirms presence by itself, so no prompt waits for a touch. It can
  // only be added after WebAuthn.enable.
  const { authenticatorId } = await devtools.send('WebAuthn.addVirtualAuthenticator', {
    options: { protocol: 'ctap2', transport: 'usb', automaticPresenceSimulation: true },
  })

  await press(page, 'Set up an authenticator app')
  await answerPassword(page, 'wrong')
  await closeAlert(page)
  await press(page, 'Set up an authenticator app')
  await answerPassword(page, password)
  const seed = new URL(await page.getByText('otpauth://').textContent() ?? '').searchParams.get('secret')!
  // Five digits can't equal a six-digit code, so this is refused whatever the time.
  await page.getByLabel('Token').fill('12345')
  await press(page, 'Done')
  await expect(page.getByText('The one-time code is wrong')).toBeVisible()
  await closeAlert(page)
  await expect(page.getByLabel('Token')).toHaveValue('')
  // as apps show it
  await page.getByLabel('Token').fill(oneTimeCode(seed).replace(/^.../, '$& '))
  // A code like 123456 was typed as '123 456', so the space must not count against it.
  await press(page, 'Done')

  await press(page, 'Add a security key')
  await answerPassword(page, password)
  // Only the first try is refused. The second press succeeds with the name still in the field, and
  // the tags in that name have to show as plain text.
  instance.fail('i/2fa/key-done', { message: 'Say that again' })
  await page.getByLabel('Name of the key').fill('<b>On my keyring</b>')
  await press(page, 'Register this key')
  await closeAlert(page)
  await press(page, 'Register this key')
  await expect(page.getByRole('heading', { name: '<b>On my keyring</b>' })).toBeVisible()
  await page.getByRole('switch', { name: 'Sign in without a password' }).press('Space')
  await expect.poll(async () => (await instance.act('amy', 'i', {})).usePasswordLessLogin).toBe(true)

  // The key is the same in another browser.
  const { credentials } = await devtools.send('WebAuthn.getCredentials', { authenticatorId })
  const elsewhere = await visit()
  const otherDevtools = await elsewhere.context().newCDPSession(elsewhere)
  await otherDevtools.send('WebAuthn.enable')
  const other = await otherDevtools.send('WebAuthn.addVirtualAuthenticator', {
    options: { protocol: 'ctap2', transport: 'usb', automaticPresenceSimulation: true },
  })
  // The copy carries the private key, so the instance meets the same key although this browser
  // never registered one.
  await otherDevtools.send('WebAuthn.addCredential', { authenticatorId: other.authenticatorId, credential: credentials[0]! })
  await elsewhere.getByRole('button', { name: 'Sign In' }).click()
  const form = elsewhere.getByRole('dialog')
  await form.getByLabel('Username').fill('amy')
  // No password is typed in this browser: the field is gone once the name is filled in, and the
  // key alone has to do.
  await expect(form.getByLabel('Password')).toBeHidden()
  await form.getByRole('button', { name: 'Sign In' }).last().click()
  await expect(elsewhere.getByRole('heading', { name: 'Timeline' })).toBeVisible()

  // While both are listed, the last Remove belongs to the key and the first to the app.
  await page.getByRole('main').getByRole('button', { name: 'Remove', exact: true }).last().click()
  await answerPassword(page, password)
  await expect(page.getByRole('heading', { name: 'keyring' })).toBeHidden()
  await press(page, 'Remove')
  await answerPassword(page, password)
  await expect(page.getByRole('button', { name: 'Set up an authenticator app' })).toBeVisible()
  await expect.poll(async () => (await instance.act('amy', 'i', {}))).toMatchObject({ twoFactorEnabled: false, securityKeysList: [], usePasswordLessLogin: false })
})

test('a password changes when it is typed twice alike', async ({ instance, signIn }) => {
  const page = await signIn('amy', { path: '/settings/security', profile: { password } })
  // The first round must leave the password as it was, since the second gives the old one as
  // current again. A null outcome means that no complaint is expected.
  for (const [again, outcome] of [['tpyo', 'The two passwords don\'t match'], ['better horse', null]]) {
    await press(page, 'Change password')
    await answerPassword(page, password, 'Current password')
    await answerPassword(page, 'better horse', 'New password')
    await answerPassword(page, again!, 'Repeat the new password')
    if (outcome) {
      await expect(page.getByText(outcome)).toBeVisible()
      await closeAlert(page)
    }
  }
  const signin = (password: string) => instance.act('amy', 'signin', { username: 'amy', password })
  // A refusal becomes null, so the poll goes on until the new password is in force.
  await expect.poll(() => signin('better horse').catch(() => null)).toMatchObject({ id: expect.any(String) })
  await page.reload()
  await expect(page.getByText('127.0.0.1').first()).toBeVisible()
})

test('a new sign-in token signs the account out in every window, and nobody else', async ({ instance, signIn }) => {
  const bob = instance.addUser({ username: 'bob', name: 'Bob' })
  const page = await signIn('amy', {
    path: '/settings/security',
    profile: { password },
    stored: { accounts: [{ id: bob.user.id, token: bob.credential, instanceUrl: instance.url }] },
  })
  const second = await page.context().newPage()
  await second.goto('/settings/security')
  // Without this wait the second window might start up only after the renewal and never have shown
  // amy.
  await expect(second.getByRole('button', { name: 'Renew the sign-in token' })).toBeVisible()
  await press(page, 'Renew the sign-in token')
  await answerPassword(page, password)
  // Evaluating can fail while a window reloads; null then lets the poll try again.
  for (const window of [page, second])
    await expect.poll(() => window.evaluate(() => JSON.parse(localStorage.getItem('account') ?? '{}').username).catch(() => null)).toBe('bob')
  for (const window of [page, second]) {
    await expect(window.getByRole('button', { name: 'Renew the sign-in token' })).toBeVisible()
    await expect(window.getByRole('link', { name: 'Profile' }).first()).toBeVisible()
  }
  expect(await page.evaluate(() => JSON.parse(localStorage.getItem('account')!).username)).toBe('bob')
})
