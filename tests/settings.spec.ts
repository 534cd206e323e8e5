/*
 * Changes settings the way a person would and looks for the effect where it matters: on the page,
 * after a reload, in a second window or in the account as the instance returns it. Controls answer
 * before a change is stored, so values at the instance are mostly polled rather than read once.
 * Several tests first wait for a positive sign, such as a change arriving or a picture showing,
 * because a check that something is absent would otherwise pass too early. Refusals are staged
 * with instance.fail before the step that is to meet them.
 */
import { expect, test } from './fixture'

test('the client follows the general settings', async ({ signIn }) => {
  const page = await signIn('amy', { path: '/settings/general' })

  const language = page.getByRole('combobox', { name: 'User interface language' })
  await expect(language.locator('option:checked')).toHaveText('English')
  // The language already in use is picked and the dialog after it cancelled, so the value has to
  // stay 'en-US', which is what the option labelled English holds.
  await language.press('Enter')
  await page.getByRole('menuitem', { name: 'English', exact: true }).click()
  await page.getByRole('button', { name: 'Cancel' }).click()
  await expect(page.getByText('Reload now?')).toHaveCount(0)
  await expect(language).toHaveValue('en-US')

  await page.getByRole('radiogroup', { name: 'Font size' }).getByRole('radio').last().press('Space')
  await expect(page.getByText('Reload now?')).toBeVisible()
  await page.getByRole('button', { name: 'OK' }).click()
  // This assertion retries, so it waits out the reload that OK sets off. The size then comes from
  // the stored choice, not from the page in which it was made.
  await expect(page.locator('html')).toHaveCSS('font-size', '17px')

  await page.getByRole('switch', { name: 'Reduce animations' }).press('Space')
  // Nothing is awaited between the key press and the reload, so the choice has to be stored by
  // then.
  await page.reload()
  await expect(page.getByRole('switch', { name: 'Reduce animations' })).toBeChecked()
})

test('only the window in which somebody changes a setting asks for a reload', async ({ signIn }) => {
  const page = await signIn('amy', { path: '/settings/general' })
  // A page of the same context shares its storage with the first, as two windows of one browser
  // do.
  const other = await page.context().newPage()
  await other.goto('/settings/general')
  await other.getByRole('switch', { name: 'Square avatars' }).press('Space')
  await expect(other.getByText('Reload now?')).toBeVisible()
  // The change has to arrive here first. Only then does the missing dialog show that this window
  // took it over without asking.
  await expect(page.getByRole('switch', { name: 'Square avatars' })).toBeChecked()
  await expect(page.getByRole('dialog')).toHaveCount(0)
})

for (const [path, entry, first] of [['/settings', 'Preference backups', 'Profile'], ['/admin', 'Database', 'Dashboard']] as const) {
  test(`${path} keeps its menu, and the place and focus in it`, async ({ signIn }) => {
    // The menu under /admin needs an administrator; for /settings the flag makes no difference to
    // the steps.
    const page = await signIn('amy', { path, profile: { isAdmin: true } })
    const link = page.getByRole('main').getByRole('navigation').getByRole('link', { name: entry })
    await link.press('Enter')
    await expect(page.getByRole('heading', { name: entry })).toBeFocused()
    // Opening the entry moved the focus to its heading, so the link is focused again to have
    // something to restore. The box is measured from the viewport and therefore gives away a
    // changed scroll position too.
    await link.focus()
    const place = await link.boundingBox()
    const url = page.url()
    // A real click would move the focus to Explore and might scroll. The bare event navigates and
    // leaves both as they were.
    await page.getByRole('link', { name: 'Explore' }).dispatchEvent('click')
    await expect(link).toBeHidden()
    await page.goBack()
    await expect(page).toHaveURL(url)
    await expect(link).toBeFocused()
    // Focus and scrolling need not come back at the same moment, so the position is polled until
    // it equals the earlier one.
    await expect.poll(() => link.boundingBox()).toEqual(place)

    // The bare path names no entry, so the first one has to be marked as current: Profile for
    // /settings, Dashboard for /admin.
    await page.locator(`nav a[href="${path}"]`).first().click()
    await expect(page.getByRole('main').getByRole('link', { name: first, exact: true })).toHaveAttribute('aria-current', 'page')

    // At phone width there is room for either the menu or the entry. Going back leads from the
    // first entry to the one opened before, and the menu has to stay hidden.
    await page.setViewportSize({ width: 390, height: 700 })
    await page.goBack()
    await expect(page.getByRole('heading', { name: entry })).toBeVisible()
    await expect(link).toBeHidden()
  })
}

test('a sound is tried, chosen and taken back', async ({ signIn }) => {
  const page = await signIn('amy', { path: '/settings/sounds' })
  // Only the start of the name is matched, because the button also contains the chosen sound,
  // which changes during the test.
  const notifications = page.getByRole('main').getByRole('button', { name: /^Notifications/ })
  await notifications.click()
  await page.getByRole('combobox', { name: 'Sound' }).press('Enter')
  await page.getByRole('menuitem', { name: 'peldo/pirori', exact: true }).click()
  // Listening for the response starts before the click and is awaited after it; the other way
  // round, a quick answer could be missed.
  const file = page.waitForResponse('**/client-assets/sounds/peldo/pirori.mp3')
  await page.getByRole('button', { name: 'Listen' }).click()
  expect((await file).ok()).toBe(true)
  await page.getByRole('dialog').getByRole('button', { name: 'OK' }).click()
  await expect(notifications).toContainText('peldo/pirori')
  await page.getByRole('button', { name: 'Default' }).click()
  await expect(notifications).toContainText('None')
})

test('people give themselves a name and a face', async ({ instance, signIn }) => {
  const page = await signIn('amy', { path: '/settings' })
  await expect(page).toHaveURL('/settings/profile')
  // Asks the instance anew at each call, so a poll sees the stored profile and not what the page
  // believes.
  const amy = () => instance.act('amy', 'i', {})

  const name = page.getByRole('textbox', { name: 'Name' })
  await name.fill('Amy 🌿')
  await name.press('Enter')
  await expect.poll(async () => (await amy()).name).toBe('Amy 🌿')

  // The drive needs a picture before the chooser opens. The instance fetches one of its own files,
  // so nothing outside is involved.
  await instance.act('amy', 'drive/files/upload-from-url', { url: `${instance.url}/static-assets/user-unknown.png` })
  await page.getByRole('main').getByRole('button', { name: 'Change your avatar' }).last().click()
  await page.getByRole('menuitem', { name: 'From Drive' }).click()
  const picture = page.getByRole('dialog').getByRole('button', { name: /\.(?:png|jpg|webp|svg)/ })
  await picture.click()
  await picture.click()
  await page.getByRole('button', { name: 'Yes' }).click()
  await page.getByRole('dialog').filter({ hasText: 'Crop image' }).getByRole('button', { name: 'OK' }).click()
  // The upload of the cropped picture takes a while. Reading the address before the id is set
  // would give the old face.
  await expect.poll(async () => (await amy()).avatarId).not.toBeNull()
  const { avatarUrl, avatarId } = await amy()
  await expect(page.getByRole('main').locator(`img[src="${avatarUrl}"]`).first()).toBeVisible()
  // Cropping has to keep the name of the file it started from.
  expect(await instance.act('amy', 'drive/files/show', { fileId: avatarId! })).toMatchObject({ name: 'user-unknown.png' })
})

test('two windows change a profile without undoing each other, and every page names people as they are now', async ({ instance, signIn }) => {
  const amy = await signIn('amy')
  instance.addNote({ by: 'amy', text: 'Hello' })
  const wide = await signIn('amy', { path: '/settings/profile' })
  const phone = await signIn('amy', { path: '/settings/profile' })

  // This stays unsaved while the other window saves a name. The new name must reach this form
  // without wiping the typed location, and saving here must not send the old name back.
  await phone.getByRole('textbox', { name: 'Location' }).fill('At sea')
  await wide.getByRole('textbox', { name: 'Name' }).fill('Amy the Second')
  await wide.getByRole('button', { name: 'Save' }).first().click()
  await expect(phone.getByRole('textbox', { name: 'Name' })).toHaveValue('Amy the Second')
  await phone.getByRole('button', { name: 'Save' }).first().click()
  await expect.poll(async () => instance.act('amy', 'i', {})).toMatchObject({ name: 'Amy the Second', location: 'At sea' })
  // The timeline was opened before the change and is never reloaded, so the note has to take up
  // the new name by itself.
  await expect(amy.locator('article')).toHaveText(/Amy the Second.*Hello/)

  // Both dialogs are filled before either is saved, so each window starts from an empty list and
  // calls its own row number 1.
  for (const [window, label, content] of [[wide, 'Tea', 'Green'], [phone, 'Boat', 'Wooden']] as const) {
    await window.getByRole('button', { name: 'Edit profile fields' }).click()
    await window.getByRole('textbox', { name: 'Label #1' }).fill(label)
    await window.getByRole('textbox', { name: 'Content #1' }).fill(content)
  }
  for (const window of [wide, phone]) {
    await window.getByRole('main').getByRole('button', { name: 'Save' }).click()
    await expect(window.getByRole('dialog')).toHaveCount(0)
  }
  // The list grows from nothing to Tea and then to Tea and Boat, in the order of saving. If the
  // second window stored its own list as it stood, only Boat would be left.
  await expect.poll(async () => (await instance.act('amy', 'i', {})).fields).toEqual([{ name: 'Tea', value: 'Green' }, { name: 'Boat', value: 'Wooden' }])
})

test('uploads go where the settings say', async ({ instance, signIn }) => {
  const page = await signIn('amy', { path: '/settings/drive' })
  await instance.act('amy', 'drive/folders/create', { name: 'Inbox' })
  // Before a folder is chosen the button reads '-'. The match must be exact, or a hyphen in
  // another name would do as well.
  await page.getByRole('button', { name: '-', exact: true }).click()
  await page.getByRole('checkbox', { name: 'Inbox' }).click()
  await page.getByRole('dialog').getByRole('button', { name: 'OK' }).click()
  await expect(page.getByRole('main').getByRole('button', { name: 'Inbox' })).toBeVisible()
  await page.getByRole('switch', { name: 'Always mark my uploads as NSFW' }).press('Space')
  await expect.poll(async () => (await instance.act('amy', 'i', {})).alwaysMarkNsfw).toBe(true)
})

test('whoever wants to, approves followers and writes to them alone', async ({ instance, signIn }) => {
  const page = await signIn('amy', { path: '/settings/privacy' })
  await page.getByRole('switch', { name: /^Approve followers/ }).press('Space')
  await expect.poll(async () => (await instance.act('amy', 'i', {})).isLocked).toBe(true)

  await page.getByRole('button', { name: /^Default visibility/ }).click()
  await page.getByRole('main').getByRole('combobox').last().press('Enter')
  await page.getByRole('menuitem', { name: 'Followers' }).click()
  await page.getByRole('button', { name: 'Pruff', exact: true }).click()
  await page.getByRole('dialog').getByRole('textbox').first().fill('For you')
  await page.keyboard.press('Control+Enter')
  // The form was never told a visibility, so 'followers' can only come from the default. While the
  // timeline is empty the value is undefined and the poll goes on.
  await expect.poll(async () => (await instance.act('amy', 'notes/timeline', {}))[0]?.visibility).toBe('followers')
})

test('a refused preference goes back, and the reason is told', async ({ instance, signIn }) => {
  const page = await signIn('amy', { path: '/settings/privacy' })
  instance.fail('i/registry/set', { message: 'The registry is full' })
  const keepCw = page.getByRole('switch', { name: 'content warning' })
  await keepCw.press('Space')
  // The switch starts out on, so its state alone could pass before the press has any effect.
  // Waiting for the message first makes sure that the refusal has come in.
  await expect(page.getByRole('dialog')).toContainText('The registry is full')
  await expect(keepCw).toBeChecked()
})

test('a style sheet that hides everything can be mended', async ({ signIn }) => {
  const page = await signIn('amy', { path: '/settings/general', stored: { customCss: 'body { display: none !important }' } })
  await expect(page.locator('body')).toBeHidden()
  await page.goto('/settings/custom-css')
  // Filling waits until the box is visible, so this step passes only if the stored style does not
  // apply on this page.
  await page.getByRole('textbox', { name: 'CSS' }).fill('')
  await page.getByRole('button', { name: 'Save' }).click()
  await page.getByRole('dialog').getByRole('button', { name: 'OK' }).click()
  await page.getByRole('link', { name: 'Profile' }).click()
  await expect(page.getByRole('textbox', { name: 'Bio' })).toBeVisible()
})

test('somebody is blocked, and let in again', async ({ instance, signIn }) => {
  instance.addUser({ username: 'bob' })
  const page = await signIn('amy', { path: '/settings/block-list' })
  // Seen once at the start, so that the same words at the end mean that the list is empty again.
  await expect(page.getByText('There are no users')).toBeVisible()
  await page.getByRole('button', { name: 'Add a user' }).click()
  await page.getByRole('dialog').getByRole('textbox', { name: 'Username' }).fill('bob')
  await page.getByRole('dialog').getByRole('button', { name: '@bob' }).dblclick()
  await expect(page.getByRole('main').getByText('@bob')).toBeVisible()
  await page.getByRole('main').getByRole('button', { name: 'Unblock' }).click()
  await expect(page.getByText('There are no users')).toBeVisible()
})

test('notes with muted words stay out of the timeline', async ({ instance, signIn }) => {
  instance.addUser({ username: 'bob' })
  const page = await signIn('amy', { path: '/settings/word-mute' })
  await page.getByRole('tab', { name: 'Hide' }).or(page.getByRole('button', { name: 'Hide' })).first().click()
  // The bracket is never closed, so this is no valid regular expression. It has to be refused with
  // an alert instead of being stored.
  await page.getByRole('textbox', { name: 'Words to mute' }).fill('/(/')
  await page.getByRole('button', { name: 'Save' }).click()
  await page.getByRole('button', { name: 'Got it!' }).click()
  await page.getByRole('textbox', { name: 'Words to mute' }).fill('spoiler end')
  await page.getByRole('button', { name: 'Save' }).click()
  // Words on one line belong together and must all occur. 'A spoiler about the end' has both and
  // is hidden; 'The end' has only one and stays.
  await expect.poll(async () => (await instance.act('amy', 'i', {})).mutedWords).toEqual([['spoiler', 'end']])

  instance.addNote({ by: 'bob', text: 'A spoiler about the end' })
  instance.addNote({ by: 'bob', text: 'The end' })
  const notes = await instance.act('amy', 'notes/local-timeline', {})
  expect(notes.map(({ text }) => text)).toEqual(['The end'])
  await page.reload()
  await page.getByRole('tab', { name: 'Hide' }).click()
  await expect(page.getByText(/^Pruffs hidden so far\s*1$/)).toBeVisible()
})

test.describe('with pictures', () => {
  test.use({ instanceOptions: { sample: true } })

  test('whoever wants no animated pictures has none on the timeline that they come back to', async ({ signIn }) => {
    const page = await signIn('amy')
    const pictures = page.getByRole('main').locator('article img[src*="sample"]')
    // Narrows the same set of pictures to those whose address asks for a still version, so the two
    // counts can be compared.
    const stillOnes = pictures.and(page.locator('[src*="static=1"]'))
    await expect(pictures.first()).toBeVisible()
    await expect(stillOnes).toHaveCount(0)
    // Links are followed instead of loading addresses, so the client keeps running and the
    // timeline it comes back to must not show the pictures as they were.
    await page.getByRole('link', { name: 'Settings' }).click()
    await page.getByRole('link', { name: 'General' }).click()
    await page.getByRole('switch', { name: 'Don\'t play animated' }).press('Space')
    await page.getByRole('link', { name: 'Timeline' }).click()
    await expect(stillOnes.first()).toBeVisible()
    expect(await stillOnes.count()).toBe(await pictures.count())
  })
})
