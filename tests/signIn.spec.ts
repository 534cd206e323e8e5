/*
 * Signs visitors in through the form, by password, one-time code or security key, and checks that
 * failures leave the form ready for another try. The helpers fill and submit it, then read the
 * account that the client keeps in localStorage. Accounts are added to the instance before the
 * visit, and failures are staged just before the step that meets them.
 */
import type { Page } from '@playwright/test'
import { generateKeyPairSync } from 'node:crypto'
import { oneTimeCode } from '../instance/account/credentials'
import { expect, test } from './fixture'

const password = 'a long otter song'

const username = (page: Page) => page.getByLabel('Username')
const passwordField = (page: Page) => page.getByLabel('Password', { exact: true })
/**
 * Looked up inside the form, because the button that opens it has the same name.
 */
const submit = (page: Page) => page.locator('form').getByRole('button', { name: 'Sign In' }).click()

async function openForm(page: Page, name: string, secret = password) {
  await page.getByRole('button', { name: 'Sign In' }).click()
  await username(page).fill(name)
  // An empty secret leaves the field alone, which an account without a password prompt needs: its
  // field is hidden and could not be filled.
  if (secret)
    await passwordField(page).fill(secret)
}

function storedAccount(page: Page) {
  // Null stands for nobody signed in, and also for a page that is reloading and can't be asked.
  return page.evaluate(() => JSON.parse(localStorage.getItem('account') ?? 'null')?.username ?? null).catch(() => null)
}

async function expectSignedIn(page: Page, name: string) {
  // The heading is waited for, so the single read after it doesn't come too early.
  await expect(page.getByRole('heading', { name: 'Timeline' })).toBeVisible()
  expect(await storedAccount(page)).toBe(name)
}

test('a visitor signs in with a password, and a refusal says why and keeps what was typed', async ({ instance, visit }) => {
  instance.addUser({ username: 'amy', password })
  instance.addUser({ username: 'sue', password, isSuspended: true })
  const page = await visit()
  await openForm(page, 'amy', 'wrong')

  // The last two give the right password, so the complaint can only be about the account itself.
  const refusals = [
    { name: 'amy', secret: 'wrong', says: 'Incorrect password.' },
    { name: 'nobody', secret: password, says: 'User not found' },
    { name: 'sue', secret: password, says: 'This account is suspended' },
  ]
  for (const { name, secret, says } of refusals) {
    await username(page).fill(name)
    await passwordField(page).fill(secret)
    await submit(page)
    await expect(page.getByText(says, { exact: true })).toBeVisible()
    await page.getByRole('button', { name: 'Got it!' }).click()
    // The focus returns to the form when the alert is gone, so its closing is awaited before the
    // fields are looked at.
    await expect(page.getByRole('button', { name: 'Got it!' })).toBeHidden()
    await expect(username(page)).toHaveValue(name)
    await expect(passwordField(page)).toHaveValue(secret)
    await expect(page.locator('form').getByRole('button', { name: 'Sign In' }), 'the keyboard goes on from there').toBeFocused()
  }

  // Only the name is typed again. The right password is still there from the round with sue.
  await username(page).fill('amy')
  await submit(page)
  await expectSignedIn(page, 'amy')
  // Matching against a list also fixes its length: one cookie and no other.
  expect(await page.context().cookies()).toMatchObject([{ name: 'token', sameSite: 'Lax', path: '/' }])
})

test('two-factor sign-in asks for the code, also when the name could not be looked up before', async ({ instance, visit }) => {
  const oneTimeSeed = 'JBSWY3DPEHPK3PXP'
  instance.addUser({ username: 'amy', password, oneTimeSeed })
  const page = await visit()
  // The lookup started by typing the name is held until the form has been submitted, and then
  // fails. The form therefore can't know about the second factor beforehand and has to find out
  // after the submit.
  const release = instance.hold('users/show')
  instance.fail('users/show')
  await openForm(page, 'amy')
  await submit(page)
  release()

  const code = page.getByLabel('Token')
  await code.fill('12345')
  await submit(page)
  // Neither the first submit nor the code that is too short may have reached the instance as a
  // sign-in.
  expect(instance.requests.filter(({ endpoint }) => endpoint === 'signin')).toEqual([])
  await code.fill(String(1_000_000 - Number(oneTimeCode(oneTimeSeed))).padStart(6, '0').slice(-6))
  await submit(page)
  await page.getByRole('button', { name: 'Got it!' }).click()
  // Submitted again without typing: the refused code must be gone and the form still waiting for a
  // new one.
  await submit(page)
  await expect(code).toHaveValue('')
  await code.fill(oneTimeCode(oneTimeSeed))
  await submit(page)
  await expectSignedIn(page, 'amy')
})

for (const usePasswordLessLogin of [false, true]) {
  test(`a security key signs in ${usePasswordLessLogin ? 'without' : 'after'} a password`, async ({ instance, visit }) => {
    // The pair is made here, the public half for the instance and the private half for the
    // authenticator, so the key counts as registered without going through the settings.
    const { publicKey, privateKey } = generateKeyPairSync('ec', { namedCurve: 'P-256' })
    const id = Buffer.from('a key of amy\'s')
    instance.addUser({
      username: 'amy',
      password,
      usePasswordLessLogin,
      securityKeys: [{ id: id.toString('hex'), name: 'Key', publicKey: publicKey.export({ type: 'spki', format: 'pem' }) as string }],
    })
    const page = await visit()
    const devtools = await page.context().newCDPSession(page)
    await devtools.send('WebAuthn.enable')
    const { authenticatorId } = await devtools.send('WebAuthn.addVirtualAuthenticator', {
      options: { protocol: 'ctap2', transport: 'usb', automaticPresenceSimulation: true },
    })
    // The id is the same bytes as above, in base64 here and in hex at the instance. The
    // authenticator offers the key only to pages served from the host in rpId.
    await devtools.send('WebAuthn.addCredential', {
      authenticatorId,
      credential: {
        credentialId: id.toString('base64'),
        isResidentCredential: false,
        rpId: 'localhost',
        privateKey: privateKey.export({ type: 'pkcs8', format: 'der' }).toString('base64'),
        signCount: 1,
      },
    })

    await openForm(page, 'amy', usePasswordLessLogin ? '' : password)
    if (usePasswordLessLogin)
      await expect(passwordField(page)).toBeHidden()
    await submit(page)
    await expectSignedIn(page, 'amy')
  })
}

for (const [where, path] of [['at home', '/'], ['on a page for members', '/my/notifications'], ['before an app', '/orauth/s1?name=Otter']] as const) {
  test(`an account that can't be fetched says so once, and the form is there for the next try ${where}`, async ({ instance, visit }) => {
    instance.addUser({ username: 'amy', password })
    const page = await visit({ path })
    // At home the form has to be opened; the other two places show it unasked.
    if (path === '/')
      await page.getByRole('button', { name: 'Sign In' }).click()
    await username(page).fill('amy')
    await passwordField(page).fill(password)
    // The password is accepted, and only fetching the account afterwards fails. Nothing of that
    // half-finished sign-in may stay in the store.
    instance.fail('i', { message: 'The database sleeps' })
    await submit(page)
    await expect(page.getByText('The database sleeps')).toHaveCount(1)
    await page.getByRole('button', { name: 'Got it!' }).click()
    await expect(page.getByText('The database sleeps')).toBeHidden()
    expect(await storedAccount(page)).toBeNull()
    // The staged failure is used up and the fields are still filled, so submitting is enough. The
    // visitor then has to be where they came in, query included.
    await submit(page)
    await expect.poll(() => storedAccount(page)).toBe('amy')
    await expect(page).toHaveURL(path)
  })
}

test('closing the dialog on a page for members leads home', async ({ visit }) => {
  const page = await visit({ path: '/my/notifications' })
  await expect(page.getByText('Please register or sign in before continuing')).toBeVisible()
  // Without an account there is nothing to show here, so closing the form can't just uncover the
  // page.
  await page.keyboard.press('Escape')
  await expect(page).toHaveURL('/')
})
