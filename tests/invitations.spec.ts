/*
 * Tests for bringing friends in: by a personal link, by a link that isn't valid, and by the
 * phone's address book. The fixture's instance plays the server, and requests are made to fail or
 * are answered by the test where the client should show an error. The code from the link waits in
 * session storage while the newcomer signs up, and afterwards the inviter's page counts one
 * friend.
 */
import type { Page } from '@playwright/test'
import { installFakePhone } from './fakePhone'
import { expect, test } from './fixture'

const pendingCode = (page: Page) => page.evaluate(() => sessionStorage.getItem('pendingInviteCode'))

test('a friend joins by somebody\'s link, and is counted', async ({ instance, signIn, visit }) => {
  const { user } = instance.addUser({ username: 'amy', name: 'Amy' })
  const amy = await signIn('amy', { path: '/invite-friends' })
  const link = await amy.getByLabel('Your Invite Link').inputValue()
  expect(link).toBe(`${instance.url}/invite/${user.id}`)
  await expect(amy.getByText('Friends Joined')).toHaveCount(0)
  // Puts the address that would be opened into the page's title, where the test can wait for it,
  // and so opens no other site. Returning null is what a browser does when no window opens.
  await amy.evaluate(() => window.open = (address) => {
    document.title = String(address)
    return null
  })
  await amy.getByLabel('Personal Message').fill('Tea & otters?')
  await amy.getByRole('button', { name: 'Telegram' }).click()
  // The ampersand has to arrive as %26 and the question mark as %3F. Left as it is, "&" would end
  // the text after "Tea ".
  await expect(amy).toHaveTitle(`https://t.me/share/url?url=${encodeURIComponent(link)}&text=Tea%20%26%20otters%3F`)

  const bob = await visit({ path: new URL(link).pathname })
  await expect(bob.getByText('Amy invited you to join Pruffo')).toBeVisible()
  await bob.getByRole('button', { name: 'Sign Up & Accept' }).click()
  // The inviter's id is itself the code, and it has to be kept before the form is sent.
  expect(await pendingCode(bob)).toBe(user.id)
  await bob.getByLabel('Username').fill('bob')
  // The label matches by part of its text, so this finds the password field and its repetition.
  for (const field of await bob.getByLabel('Password').all())
    await field.fill('a long otter song')
  await bob.getByRole('button', { name: 'Begin' }).click()
  await expect(bob.getByRole('heading', { name: 'Timeline' })).toBeVisible()

  await amy.reload()
  await expect(amy.getByText('1 Friends Joined')).toBeVisible()
  // Bob has an account by now, so the same link must no longer offer him to sign up.
  await bob.goto(link)
  await expect(bob.getByRole('heading', { name: 'Already Have an Account?' })).toBeVisible()
  await expect(bob.getByRole('button', { name: 'Sign Up & Accept' })).toHaveCount(0)
})

test('an invitation that doesn\'t count says why', async ({ instance, visit }) => {
  // The failure holds for one request: Retry gets the server's own answer, that there is no such
  // invitation.
  instance.fail('invitations/validate')
  const page = await visit({ path: '/invite/nobody' })
  await expect(page.getByText('Failed to validate invitation')).toBeVisible()
  await page.getByRole('button', { name: 'Retry' }).click()
  await expect(page.getByRole('alert')).toContainText('Invitation not found')

  // "constructor" is a name that plain objects inherit. Looking up a message by it without care
  // would yield a function, so the page has to fall back on its general text.
  for (const [error, text] of [['User not eligible', 'Account Not Eligible'], ['constructor', 'Invalid invite code']] as const) {
    // The route added last is asked first, so the second round's answer replaces the first without
    // removing it.
    await page.route('**/api/invitations/validate', route => route.fulfill({ json: { isValid: false, error } }))
    await page.reload()
    await expect(page.getByRole('alert')).toContainText(text)
  }
})

test('the address book tells which friends are here, and whom to invite', async ({ instance, signIn }) => {
  instance.addUser({ username: 'bob', email: 'bob@example.com' })
  const amy = await signIn('amy')
  // The script runs before the page's own on later loads, so it has to be added before going to
  // the address book's page.
  await amy.addInitScript(installFakePhone, {
    'Contacts.checkPermissions': { contacts: 'prompt' },
    'Contacts.requestPermissions': { contacts: 'denied' },
    'Contacts.getContacts': { contacts: [
      { name: { display: 'Bob' }, emails: [{ address: 'Bob@example.com' }] },
      { name: { given: 'Cleo' }, phones: [{ number: '+1 23' }] },
      { name: { display: 'Nobody' } },
    ] },
  })
  await amy.goto('/find-friends')
  const importContacts = amy.getByRole('button', { name: 'Import Contacts' })
  await importContacts.click()
  await expect(amy.getByRole('dialog')).toContainText('Contact permission denied')
  await amy.getByRole('button', { name: 'Got it!' }).click()

  // Changes the answers in the running page. A reload would run the script from above again and
  // bring back the refusal.
  await amy.evaluate(() => {
    const granted = { contacts: 'granted' }
    Object.assign((globalThis as any).fakePhone.answers, { 'Contacts.requestPermissions': granted, 'Contacts.checkPermissions': granted })
  })
  instance.fail('contacts/import', { message: 'Not now' })
  await importContacts.click()
  await expect(amy.getByRole('dialog')).toContainText('Not now')
  await amy.getByRole('button', { name: 'Got it!' }).click()
  await amy.getByRole('button', { name: 'Retry' }).click()
  // Bob is found although his address begins with a capital in the phone. Cleo has a number and
  // can be invited, but the third entry has neither address nor number and so gets no button.
  await expect(amy.getByRole('heading', { name: 'Found 1 friend(s) on Pruffo' })).toBeVisible()
  await expect(amy.getByRole('link', { name: 'bob', exact: true }).last()).toBeVisible()
  await expect(amy.getByRole('button', { name: 'Invite: Cleo' })).toBeVisible()
  await expect(amy.getByRole('button', { name: 'Invite: Nobody' })).toHaveCount(0)
})
