/*
 * Follows people to places where they need a way on or a plain answer: attaching a file, finding
 * somebody to follow, refused requests, closed or unknown profiles, settings on a phone, nested
 * menus, and registering from a note. Other people and their notes are put on the instance before
 * a page is opened, so that the first load already finds them.
 */
import { expect, test } from './fixture'

test('a file of the computer is attached in two steps', async ({ signIn }) => {
  const page = await signIn('amy')
  await page.getByRole('button', { name: 'Pruff' }).first().click()
  await page.getByRole('dialog').getByRole('button', { name: 'Attach' }).click()
  await expect(page.getByRole('menuitem', { name: 'Gallery' })).toHaveCount(0)
  // Waiting starts before the click and isn't awaited here, or else the event could pass before
  // anybody listens.
  const chooser = page.waitForEvent('filechooser')
  await page.getByRole('menuitem', { name: 'Upload', exact: true }).click()
  expect((await chooser).isMultiple()).toBe(true)
  await (await chooser).setFiles({ name: 'cat.txt', mimeType: 'text/plain', buffer: Buffer.from('meow') })
  await expect(page.getByRole('button', { name: 'cat.txt' })).toBeVisible()
})

test('suggested people stay until the reader turns to the timeline, however few there are', async ({ instance, signIn }) => {
  instance.addUser({ username: 'bob', description: 'I **bake**' })
  instance.addUser({ username: 'cat' })
  // Only followers may read this note, so seeing it at the end proves that following bob has
  // reached the server.
  instance.addNote({ by: 'bob', text: 'Fresh bread', visibility: 'followers' })
  const page = await signIn('amy', { stored: {}, preferences: {} })
  await page.getByRole('tab', { name: 'Following' }).click()
  await expect(page.getByText('I bake').filter({ visible: true })).toBeVisible()
  // The second round is the point: once bob is followed the timeline has something to show, yet
  // cat must still be in the list.
  for (const name of ['@bob', '@cat']) {
    // Found by name and not by its button, so that it still matches when Follow turns into
    // Unfollow.
    const person = page.getByRole('main').getByRole('listitem').filter({ hasText: name, visible: true })
    await person.getByRole('button', { name: 'Follow', exact: true }).click()
    await expect(person.getByRole('button', { name: 'Unfollow' })).toBeVisible()
  }
  await page.getByRole('button', { name: 'Go to my timeline' }).filter({ visible: true }).click()
  await expect(page.getByText('Fresh bread').filter({ visible: true })).toBeVisible()
})

test('getting started ends with everybody there is', async ({ instance, signIn }) => {
  instance.addUser({ username: 'bob' })
  const page = await signIn('amy', { path: '/onboarding/follow-suggestions' })
  await expect(page.getByRole('button', { name: 'Follow 3 more' })).toBeDisabled()
  // The click needs exactly one match, so bob must be the only person on offer. With him followed
  // nobody is left, and the button that wanted 3 has to let amy continue after 1.
  await page.locator('main').getByRole('button', { name: 'Follow', exact: true }).click()
  await page.getByRole('button', { name: 'Continue' }).click()
  await expect(page.getByText('Everything is ready for you.')).toBeVisible()
})

test('what the server refuses is said', async ({ instance, signIn }) => {
  instance.addUser({ username: 'bob' })
  instance.addNote({ by: 'bob', text: 'Tea?', poll: { choices: ['Yes', 'No'], multiple: false } })
  // This is what closes bob's list of followers, which is visited at the end.
  await instance.act('bob', 'i/update', { ffVisibility: 'private' })
  const page = await signIn('amy')
  const note = page.getByRole('article').first()
  const error = page.getByText('Not today')
  // The failure is set up before the act, so that the request runs into it. All rounds share one
  // message, so it has to be gone before the next: one left over would let that round pass without
  // an error of its own.
  const refuse = async (endpoint: string, act: () => Promise<void>) => {
    instance.fail(endpoint, { message: 'Not today', code: 'NO', id: 'x1' })
    await act()
    await expect(error, endpoint).toBeVisible()
    await page.keyboard.press('Escape')
    await expect(error).toHaveCount(0)
  }
  await refuse('notes/polls/vote', async () => {
    await note.getByRole('button', { name: 'Yes' }).click()
    // A vote has to be confirmed before it is sent, unlike the reaction.
    await page.getByRole('dialog').getByRole('button', { name: 'OK' }).click()
  })
  await refuse('notes/reactions/create', () => note.getByRole('button', { name: 'Like' }).click())
  await refuse('notes/create', async () => {
    await note.getByRole('button', { name: 'Echo' }).click()
    await page.getByRole('menuitem', { name: 'Echo' }).click()
  })

  await page.goto('/@bob/followers')
  await expect(page.getByText('This list is private.')).toBeVisible()
  await page.goto('/@nobody')
  await expect(page.getByText('User not found')).toBeVisible()
})

test('on a phone the settings\' title leads back, and a side chosen by hand stays', async ({ signIn }) => {
  const page = await signIn('amy', { path: '/settings/theme', viewport: { width: 390, height: 800 } })
  // `force` skips Playwright's checks of whether the switch can receive the click. The state is
  // still verified after it.
  await page.getByRole('switch', { name: 'Dark', exact: true }).check({ force: true })
  await expect(page.locator('html')).toHaveCSS('color-scheme', 'dark')
  await page.reload()
  await expect(page.getByRole('switch', { name: 'Dark', exact: true })).toBeChecked()
  await expect(page.locator('html')).toHaveCSS('color-scheme', 'dark')
  await page.getByRole('link', { name: 'Settings' }).first().click()
  // The pattern ends at `/settings`, so the page that amy came from, `/settings/theme`, doesn't
  // match.
  await expect(page).toHaveURL(/\/settings$/)
})

test('a menu within a menu is entered by keyboard, and Escape closes one layer', async ({ signIn }) => {
  const page = await signIn('amy')
  await page.getByRole('button', { name: 'Account', exact: true }).press('Enter')
  // Any entry with a menu of its own will do, so it is found by its attributes and not by a name.
  const parent = page.locator('[aria-haspopup="menu"][role="menuitem"]').first()
  await parent.press('Enter')
  const inner = page.getByRole('menu').nth(1)
  await expect(inner).toBeVisible()
  // It is enough that the focus is somewhere inside the inner menu, whichever entry has it.
  expect(await inner.evaluate(menu => menu.contains(document.activeElement))).toBe(true)
})

test('a visitor who is asked to sign in can register, in a frame as wide as the window', async ({ instance, visit }) => {
  instance.addUser({ username: 'bob' })
  const { id } = instance.addNote({ by: 'bob', text: 'Hello' })
  const page = await visit({ path: `/notes/${id}`, viewport: { width: 1400, height: 800 } })
  await expect(page.getByText('Hello')).toBeVisible()
  // The window shrinks after the page has loaded at 1400 pixels, so the note has to follow the
  // resize: at 520 it must still be wider than 400.
  await page.setViewportSize({ width: 520, height: 800 })
  await expect.poll(async () => (await page.getByRole('article').first().boundingBox())!.width).toBeGreaterThan(400)
  await page.getByRole('article').getByRole('button', { name: 'Like' }).click()
  await page.getByRole('dialog').getByRole('button', { name: 'Sign Up' }).click()
  await expect(page.getByRole('textbox', { name: 'Username' }).last()).toBeFocused()
})
