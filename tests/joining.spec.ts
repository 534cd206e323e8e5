/*
 * Tests for the ways into an account: signing up, confirming by mail, resetting a password, and a
 * form that asks for a code, terms and captchas. Small helpers fill in the form and check that
 * somebody has arrived on the home timeline with the account stored. Groups of tests set the
 * instance's options before it starts, and the lone tests use the fixture's defaults. Several
 * tests break a request on purpose and then press the button again, since a second try has to
 * succeed.
 */
import type { Page } from '@playwright/test'
import { expect, test } from './fixture'

const password = 'a long otter song'
/**
 * The heading is waited for first, because reading the storage happens once and isn't repeated.
 * Parsing would fail if the account were not stored yet.
 */
async function expectAtHome(page: Page, username: string) {
  await expect(page.getByRole('heading', { name: 'Timeline' })).toBeVisible()
  await expect(page).toHaveURL('/')
  expect(await page.evaluate(() => JSON.parse(localStorage.getItem('account')!).username)).toBe(username)
}

/**
 * Without the exact match, "Password" would also find the field for its repetition, and filling
 * would fail on two elements.
 */
async function fillIn(page: Page, username: string) {
  await page.getByLabel('Username').fill(username)
  await page.getByLabel('Password', { exact: true }).fill(password)
  await page.getByLabel('Password (Repeat)').fill(password)
}

const beginButton = (page: Page) => page.getByRole('button', { name: 'Begin' })
const openSignup = (page: Page) => page.getByRole('button', { name: 'Sign Up' }).click()

test('a newcomer signs up by keyboard and stands on the home timeline', async ({ instance, visit }) => {
  instance.addUser({ username: 'bob' })
  const page = await visit()
  await page.getByRole('button', { name: 'Sign Up' }).press('Enter')
  const username = page.getByLabel('Username')
  // A name that is taken, one with a hyphen, one of 21 letters and a free one. The last stays in
  // the field and is what the rest of the test signs up with.
  for (const [name, says] of [['bob', 'Not available'], ['a-b', 'You can use upper'], ['a'.repeat(21), 'Too long'], ['amy', 'Available']]) {
    await username.fill(name!)
    await expect(page.getByText(says!)).toBeVisible()
  }

  const passwordField = page.getByLabel('Password', { exact: true })
  await passwordField.fill(password)
  await page.getByLabel('Password (Repeat)').fill('another')
  await expect(page.getByText('Does not match')).toBeVisible()
  await expect(beginButton(page)).toBeDisabled()
  await page.getByLabel('Password (Repeat)').fill(password)

  // The first Enter sends the form from the repeated password, and that request fails. The second
  // closes the message and must neither send again nor clear what has been filled in.
  instance.fail('signup')
  await page.keyboard.press('Enter')
  await expect(page.getByText('An error has occurred')).toBeVisible()
  await page.keyboard.press('Enter')
  await expect(passwordField).toHaveValue(password)

  await beginButton(page).click()
  await expectAtHome(page, 'amy')
})

for (const lost of ['signup', 'signin']) {
  test(`a newcomer gets in though the answer to "${lost}" is lost`, async ({ instance, visit }) => {
    const page = await visit()
    await openSignup(page)
    await fillIn(page, 'amy')
    // Fetching lets the server do its work, and aborting then makes it look to the client as if
    // the connection broke. So on the second press the account may already exist. The route does
    // this once, and later requests pass.
    await page.route(`**/api/${lost}`, async (route) => {
      await route.fetch()
      await route.abort()
    }, { times: 1 })
    // When the answer to "signup" is lost, signing in fails once as well. Otherwise the client
    // could get in with the account just made, and no message would appear for the test to close.
    if (lost === 'signup')
      instance.fail('signin')
    await beginButton(page).click()
    await page.getByRole('button', { name: 'Got it!' }).click()
    await beginButton(page).click()
    await expectAtHome(page, 'amy')
  })
}

test('who signs up where an app asks comes back to its question', async ({ instance, visit }) => {
  instance.addUser({ username: 'dev' })
  // The app is made by another user, and its session's token becomes the address that the newcomer
  // opens.
  const app = await instance.act('dev', 'app/create', { name: 'Otter', description: '', permission: ['read:account'], redirectUris: ['https://app.example/return'], oauth2: false })
  const page = await visit({ path: `/auth/${instance.addAuthSession(app.id)}` })
  await openSignup(page)
  const form = page.getByRole('dialog')
  await form.getByLabel('Username').fill('amy')
  for (const field of await form.getByLabel('Password').all())
    await field.fill(password)
  await beginButton(page).click()
  // This is the app's one permission, "read:account", in words. Seeing it means that the question
  // is back after signing up.
  await expect(page.getByText('View your account information')).toBeVisible()
})

test.describe('with confirmation by mail', () => {
  test.use({ instanceOptions: { meta: { emailRequiredForSignup: true, enableEmail: true } } })

  test('the link in the mail completes the account', async ({ instance, visit }) => {
    const page = await visit()
    await openSignup(page)
    await fillIn(page, 'amy')
    await page.getByLabel('Email address').fill('amy@example.com')
    // One for the name and one for the address: both checks must have answered before the form is
    // sent.
    await expect(page.getByText('Available')).toHaveCount(2)
    await beginButton(page).click()
    await expect(page.getByText('Almost there')).toBeVisible()

    await page.goto(instance.mails[0]!.link)
    await expect(page.getByText('to complete email verification')).toBeVisible()
    // Opening the link must not complete the account by itself, as programs that look into mails
    // open links too. The request may go out when the button is pressed.
    expect(instance.requests.some(({ endpoint }) => endpoint === 'signup-pending')).toBe(false)
    await page.getByRole('button', { name: 'Got it!' }).click()
    await expectAtHome(page, 'amy')
  })

  test('a forgotten password is reset', async ({ instance, visit }) => {
    instance.addUser({ username: 'amy', password, email: 'amy@example.com', emailVerified: true })
    const page = await visit({ path: '/reset-password' })
    // The form for the reset opens over the home page, so the address has already changed when the
    // fields are filled in.
    await expect(page).toHaveURL('/')
    await page.getByLabel('Username').fill('amy')
    await page.getByLabel('Email address').fill('amy@example.com')
    await page.getByRole('button', { name: 'Send' }).click()
    // The mail is made after the click has returned. Reading the list at once could find it empty.
    await expect.poll(() => instance.mails.length).toBe(1)
    await page.goto(instance.mails[0]!.link)
    await page.getByLabel('New password').fill('a new song')
    await page.getByRole('button', { name: 'Save' }).click()
    await expect(page).toHaveURL('/')
    // Asks the server directly, so it is the new password itself that is tested and not what the
    // client remembers.
    await expect(instance.act('amy', 'signin', { username: 'amy', password: 'a new song' })).resolves.toHaveProperty('i')
  })
})

test.describe('with closed registration, terms and captchas', () => {
  // The options serve both tests below. The description mixes harmless markup with scripts, a
  // frame, a form, a script address and a fixed position. Whatever of it ran would set "hacked" on
  // the window.
  test.use({
    instanceOptions: {
      meta: {
        disableRegistration: true,
        tosUrl: 'https://example.com/terms',
        enableHcaptcha: true,
        hcaptchaSiteKey: 'key-h',
        enableRecaptcha: true,
        recaptchaSiteKey: 'key-r',
        description: '<b>Hello</b><img src=x onerror="window.hacked = 1"><script>window.hacked = 1</script><iframe src="/"></iframe>'
          + '<form><input></form><a href="javascript:window.hacked = 1">here</a><p style="position: fixed">there</p>',
      },
    },
  })

  test('the form asks for everything, and sends it', async ({ instance, visit }) => {
    // The id of a user serves as the invitation code, as it does in the personal link.
    const inviter = instance.addUser({ username: 'ida' }).user
    const page = await visit()
    await openSignup(page)
    await expect(page.getByLabel('Invitation code')).toBeVisible()
    await expect(beginButton(page)).toBeHidden()
    await page.getByLabel('Invitation code').fill(inviter.id)
    await fillIn(page, 'amy')
    await expect(page.getByRole('link', { name: 'Terms of Service' })).toHaveAttribute('href', 'https://example.com/terms')
    await page.getByText('I agree to').click()
    // Two captchas are enabled, so there are two boxes. Waiting for both matters, since the list
    // taken in the helper below holds what is there at that moment.
    await expect(page.getByLabel('I am human')).toHaveCount(2)
    const begin = async () => {
      // The button is checked before each tick: with two boxes it must still be disabled after the
      // first, and become usable after the second.
      for (const captcha of await page.getByLabel('I am human').all()) {
        await expect(beginButton(page)).toBeDisabled()
        await captcha.check()
      }
      await beginButton(page).click()
    }
    // Each proof counts once.
    instance.fail('signup')
    await begin()
    await page.getByRole('button', { name: 'Got it!' }).click()
    // After the failure the old proofs are spent. If a box still counted, the button would be
    // enabled here and the first check in the helper would fail.
    await begin()
    await expectAtHome(page, 'amy')
  })

  test('the instance describes itself without taking over the page', async ({ visit }) => {
    const page = await visit({ path: '/nowhere', viewport: { width: 1280, height: 900 } })
    const description = page.locator('.description')
    // Waiting for the bold word makes sure that the description is there before its markup is read
    // once.
    await expect(description.locator('b')).toHaveText('Hello')
    // The pattern also catches the link's address, because "javascript:" contains "script".
    expect(await description.innerHTML()).not.toMatch(/script|onerror|iframe|form|input|style/)
    expect(await page.evaluate(() => 'hacked' in window)).toBe(false)
  })
})
