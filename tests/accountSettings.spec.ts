/*
 * Walks through account settings in a browser against a test instance: muted notification types, a
 * change of e-mail address and the deletion of an account. Each test signs in with a prepared
 * profile, acts through the page as a person would, and checks either what the page shows or what
 * the instance has stored.
 */
import { answerPassword } from './answerPassword'
import { expect, test } from './fixture'

const password = 'correct horse'

test('people choose what they hear of, and keep what another client has muted', async ({ instance, signIn }) => {
  // `fromTheFuture` stands for a type that this client doesn't know. Saving must not lose it.
  const page = await signIn('amy', { path: '/settings/notifications', profile: { mutingNotificationTypes: ['reaction', 'fromTheFuture'] } })
  await page.getByRole('button', { name: 'Notification settings' }).click()
  const dialog = page.getByRole('dialog')
  await expect(dialog.getByRole('switch', { name: 'Reactions' })).not.toBeChecked()
  await dialog.getByRole('button', { name: 'Enable all' }).click()
  await dialog.getByRole('switch', { name: 'Quotes' }).press('Space')
  await dialog.getByRole('button', { name: 'OK' }).click()
  // "Enable all" unmutes reactions, then the switch mutes quotes. The account is polled, as the
  // save may still be under way when the dialog closes.
  await expect.poll(async () => (await instance.act('amy', 'i', {})).mutingNotificationTypes).toEqual(['quote', 'fromTheFuture'])

  // The server's own message has to reach the reader.
  instance.fail('i/read-all-unread-notes', { message: 'Not today' })
  await page.getByRole('button', { name: 'Mark all pruffs as read' }).click()
  await expect(page.getByText('Not today')).toBeVisible()
})

test('a new address takes the password and the link of its mail', async ({ instance, signIn }) => {
  const page = await signIn('amy', { path: '/settings/email', profile: { password, email: 'amy@example.com', emailVerified: true } })
  const address = page.getByRole('main').getByRole('textbox', { name: 'Email address' })
  const save = page.getByRole('main').getByRole('button', { name: 'Save' })
  await expect(page.getByText('Your e-mail address is confirmed')).toBeVisible()
  await address.fill('amy@new.example')
  await save.click()
  await answerPassword(page, 'wrong')
  await expect(page.getByText('The password is wrong')).toBeVisible()
  await page.getByRole('button', { name: 'Got it!' }).click()
  // A wrong password must not cost the typed address: the second attempt saves it without filling
  // it in again.
  await expect(address).toHaveValue('amy@new.example')
  await save.click()
  await answerPassword(page, password)
  await expect(page.getByText('Open the link in it')).toBeVisible()
  await expect(save).toBeHidden()

  // The link is opened in a second tab, as from a mail program. The first tab is never reloaded,
  // yet has to show the confirmation.
  const mail = await page.context().newPage()
  await mail.goto(instance.mails.at(-1)!.link)
  await expect(mail.getByText('Your address is confirmed')).toBeVisible()
  await expect(page.getByText('Your e-mail address is confirmed')).toBeVisible()
  await expect(address).toHaveValue('amy@new.example')

  await page.getByRole('switch', { name: 'Mentions' }).press('Space')
  await page.getByRole('switch', { name: 'New followers' }).press('Space')
  // No save button is pressed for these switches, so the poll waits until both changes have
  // arrived.
  await expect.poll(async () => (await instance.act('amy', 'i', {})).emailNotificationTypes).toEqual(['mention', 'receiveFollowRequest', 'groupInvited'])
})

test('whoever deletes their account leaves when they have read what happens', async ({ instance, signIn }) => {
  const page = await signIn('amy', { path: '/settings/other', profile: { password } })
  // The statistics fail at first, which brings up the Retry button; the next request has to
  // succeed.
  instance.fail('users/stats')
  await page.getByRole('link', { name: 'Account information' }).click()
  await page.getByRole('button', { name: 'Retry' }).click()
  await expect(page.getByText(/^Uploaded files\s*0$/)).toBeVisible()
  await page.goBack()

  await page.getByRole('link', { name: 'Delete your account' }).click()
  await page.getByRole('button', { name: 'Delete my account' }).click()
  await page.getByRole('dialog').getByRole('button', { name: 'OK' }).click()
  await answerPassword(page, password)
  await expect(page.getByText('The deletion has begun.')).toBeVisible()
  // The account page stays behind the message, and its button can't start a second deletion.
  await expect(page.getByRole('button', { name: 'Your account is being deleted' })).toBeDisabled()
  await page.getByRole('button', { name: 'Got it!' }).click()
  // Signing out waits for "Got it!", so the message can be read first. The Sign Up button shows
  // that the visitor is a guest again.
  await expect(page.getByRole('button', { name: 'Sign Up' })).toBeVisible()
})
