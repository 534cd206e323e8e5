/*
 * Checks in a browser that what somebody has begun, be it text, files, a scroll position or a
 * choice, outlives lost connections, reloads and a renewed credential, and that people are asked
 * where it would be lost. A test signs in through the fixture, begins something on the page,
 * disturbs it and looks again. The instance from the fixture is stage and witness at once: tests
 * put users into it, let its endpoints fail or wait, and read the frames and requests it has
 * recorded. Page, server and stream run side by side, so the order of waits and clicks carries
 * much of the meaning.
 */
import type { Page } from '@playwright/test'
import type { Instance } from '../instance'
import { expect, test } from './fixture'

/** Cuts the connection, and waits until the client is back on the stream. */
async function loseConnection(instance: Instance): Promise<void> {
  // A function and not a number, so that each poll counts the recorded frames anew.
  const connections = () => instance.frames.filter(({ type }) => type === 'connect').length
  // Without a first subscription before the cut, that of a page still starting could pass for a
  // return to the stream.
  await expect.poll(connections).toBeGreaterThan(0)
  // Has to be read before the sockets drop: with 3 frames here, the poll below ends at the fourth.
  // One frame from any page is enough, so with two pages open this doesn't tell which of them is
  // back.
  const before = connections()
  instance.dropSockets()
  await expect.poll(connections).toBeGreaterThan(before)
}

/**
 * Goes through the menu behind the given button. Each file contains its own name, so two files
 * differ in content too. It returns when the chooser has taken the files, which says nothing about
 * their arrival; callers wait for that themselves.
 */
async function upload(page: Page, button: string, ...names: string[]): Promise<void> {
  // Listens before the clicks and is awaited after them, as the chooser may open before a later
  // listener would be there.
  const choosing = page.waitForEvent('filechooser')
  await page.getByRole('button', { name: button }).click()
  await page.getByRole('menuitem', { name: 'Upload', exact: true }).click()
  await (await choosing).setFiles(names.map(name => ({ name, mimeType: 'text/plain', buffer: Buffer.from(name) })))
}

/**
 * Waits for both names in the page, so that the connection isn't cut before there is anything to
 * lose.
 */
async function attachPictures(page: Page): Promise<void> {
  const names = ['one.txt', 'two.txt']
  await upload(page, 'Attach', ...names)
  for (const name of names)
    await page.getByRole('main').getByText(name).waitFor()
}

/**
 * The test below writes messages 0 to 29, so 29 is the newest. The pointer has to be over the list
 * for the wheel to scroll it, and the last line proves that it did scroll.
 */
async function readOlderMessages(page: Page): Promise<void> {
  await page.getByText('Message 29').hover()
  await page.mouse.wheel(0, -300)
  await expect(page.getByText('Message 29')).not.toBeInViewport()
}

/**
 * Browsers send storage events to the other windows of an origin, not to the one that writes,
 * hence a second page. A plain text file gives it the right origin without starting another client
 * there.
 */
async function switchElsewhere(page: Page): Promise<void> {
  const other = await page.context().newPage()
  await other.goto('/robots.txt')
  await other.evaluate(() => localStorage.setItem('account', JSON.stringify({ id: 'cleo', token: 'cleos' })))
}

test.describe('a lost connection leaves alone', () => {
  // Title, path, and what Amy does before the connection goes.
  const cases: [string, string, (page: Page) => Promise<unknown>][] = [
    ['a new channel\'s name', '/channels/new', page => page.getByLabel('Name').fill('Otters')],
    ['a new antenna\'s name', '/my/antennas/create', page => page.getByLabel('Name').fill('Otters')],
    ['a name that isn\'t saved', '/settings/profile', page => page.getByLabel('Name', { exact: true }).fill('Otter')],
    ['pictures for the gallery', '/gallery/new', attachPictures],
    ['somebody who reads older messages', '/my/messaging/bob', readOlderMessages],
    ['the tab that somebody has chosen', '/my/notifications', page => page.getByRole('tab', { name: 'Mentions' }).click()],
    ['who is signed in, when another window has switched', '/', switchElsewhere],
  ]
  for (const [what, path, begin] of cases) {
    test(what, async ({ instance, signIn }) => {
      // Both ask for a reload when the connection is lost. Bob has begun nothing, so his page does
      // reload, which proves that the preference works; Amy's page has to hold out under the same
      // one.
      const preferences = { serverDisconnectedBehavior: 'reload' }
      const bob = await signIn('bob', { preferences })
      // Amy exists before she signs in, because the messages need her id and her page should find
      // them when it opens.
      const { id: userId } = instance.addUser({ username: 'amy' }).user
      // The path is part of the loop's condition: 30 rounds for the messaging case, none for the
      // others.
      for (let number = 0; path.includes('messaging') && number < 30; number++)
        await instance.act('bob', 'messaging/messages/create', { userId, text: `Message ${number}` })
      const amy = await signIn('amy', { path, preferences })
      await begin(amy)
      // Counting starts after the page has opened and something was begun, so its first load isn't
      // held against it.
      let loads = 0
      amy.on('load', () => loads++)
      // Bob's load has to be expected before the cut, or it could be over by the time somebody
      // waits.
      const reloaded = bob.waitForEvent('load')
      await loseConnection(instance)
      await reloaded
      // That nothing happens can't be waited for. A second cut and return gives a late reload of
      // Amy's page the time to show in the count.
      await loseConnection(instance)
      expect(loads).toBe(0)
    })
  }
})

test('what is typed outlives a look at many other pages, and whoever would lose it is asked once', async ({ signIn }) => {
  // Three pages are opened over the form while the cache is set to one, so the form has to be held
  // for the sake of its text and not because there was room.
  const page = await signIn('amy', { path: '/settings/webhook/new', preferences: { numberOfPageCache: 1 } })
  // The device keeps no secrets.
  const secret = page.getByLabel('Secret')
  // A secret isn't stored, so finding it again below shows that the form itself was kept, not
  // filled in anew.
  await secret.fill('half a secret')
  const pages = ['General', 'Privacy', 'Profile']
  for (const name of pages)
    await page.getByRole('link', { name, exact: true }).click()
  // One step back for each link followed, which ends at the webhook form.
  for (const _ of pages)
    await page.goBack()
  await expect(secret).toHaveValue('half a secret')

  // Changing this setting needs a reload, which would lose the secret. The question is found by
  // the title of the page at stake, and after a single OK the load has to follow.
  await page.getByRole('link', { name: 'General', exact: true }).click()
  await page.getByText('Classic', { exact: true }).click()
  const question = page.getByRole('dialog').filter({ hasText: 'Create new webhook' })
  const loaded = page.waitForEvent('load')
  await question.getByRole('button', { name: 'OK' }).click()
  await loaded
})

// Each case fills a field, reloads, and expects the text in the same field without having saved
// it.
test.describe('a reload leaves what was typed', () => {
  const openReport = async (page: Page) => {
    await page.locator('main').getByRole('button', { name: 'Menu' }).first().click()
    await page.getByRole('menuitem', { name: 'Report' }).click()
  }
  // The last member is for forms that no path leads to. The report sits behind a menu, so it is
  // opened before typing and again after the reload; the other cases leave it out.
  const cases: [string, string, string, open?: (page: Page) => Promise<unknown>][] = [
    ['about oneself', '/settings/profile', 'Bio'],
    ['about a channel', '/channels/new', 'Description'],
    ['for an antenna', '/my/antennas/create', 'Keywords to listen to'],
    ['about pictures', '/gallery/new', 'Description'],
    ['about the instance', '/admin/settings', 'Instance description'],
    ['to everybody', '/admin/mass-email', 'Text'],
    ['about somebody', '/@bob', 'Details', openReport],
  ]
  for (const [what, path, label, open] of cases) {
    test(what, async ({ instance, signIn }) => {
      // Bob and the admin rights are there for every case, though just some of the paths need
      // them, which keeps the loop free of exceptions.
      instance.addUser({ username: 'bob' })
      const page = await signIn('amy', { path, profile: { isAdmin: true } })
      // A locator looks for its element at each use. It may therefore be made before the report is
      // open, and it finds the new field after the reload.
      const field = page.getByLabel(label, { exact: true }).first()
      await open?.(page)
      await field.fill('Half a thought')
      await page.reload()
      await open?.(page)
      await expect(field).toHaveValue('Half a thought')
    })
  }

  // Stands apart from the cases above because "Add" isn't pressed again after the reload: the
  // unsaved entry has to come back, not just its text.
  test('in a new announcement', async ({ signIn }) => {
    const page = await signIn('amy', { path: '/admin/announcements', profile: { isAdmin: true } })
    await page.getByRole('button', { name: 'Add' }).click()
    await page.getByLabel('Text').fill('Half a thought')
    await page.reload()
    await expect(page.getByLabel('Text')).toHaveValue('Half a thought')
  })
})

test('a file on its way into the drive holds up a reload', async ({ instance, signIn }) => {
  const page = await signIn('amy', { path: '/my/drive' })
  // Set before the upload starts, so that the file is still on its way when the reload is tried.
  instance.hold('drive/files/create')
  await upload(page, 'Menu', 'one.txt')
  await page.getByText('one.txt').first().waitFor()
  // The listener has to be there before the reload. An open dialog blocks the page until it is
  // answered, and dismissing this one means staying.
  const asked = new Promise<string>(resolve => page.once('dialog', (question) => {
    resolve(question.type())
    void question.dismiss()
  }))
  // Reloads from within the page, as page.reload() would wait for a navigation that the dismissal
  // prevents.
  await page.evaluate(() => location.reload())
  expect(await asked).toBe('beforeunload')
  await expect(page.getByText('one.txt').first()).toBeVisible()
})

test('Escape leaves a field, and a window with an unsent text closes only when people say so', async ({ instance, signIn }) => {
  instance.addUser({ username: 'bob' })
  const page = await signIn('amy', { path: '/@bob' })
  await page.locator('main').getByRole('button', { name: 'Menu' }).first().click()
  await page.getByRole('menuitem', { name: 'Report' }).click()
  const report = page.getByRole('dialog', { name: 'Report' })
  const details = report.getByLabel('Details')
  await details.fill('Rude')
  // The first Escape is for the field and takes the focus away; the second, sent to the page, is
  // for the window and brings up the question.
  await details.press('Escape')
  await expect(details).not.toBeFocused()
  await page.keyboard.press('Escape')
  const question = page.getByText('You have unsaved changes')
  await page.getByRole('button', { name: 'Cancel' }).click()
  // The question has to be gone before the window is closed the other way, by its button, which
  // asks again.
  await expect(question).toBeHidden()
  await expect(details).toHaveValue('Rude')
  await report.getByRole('button', { name: 'Close' }).click()
  await page.getByRole('button', { name: 'OK' }).click()
  await expect(report).toBeHidden()
})

test.describe('a post that was begun', () => {
  // Opens the form and types without sending. What happens to the text afterwards is up to each
  // test.
  const write = async (page: Page, text: string) => {
    await page.getByRole('button', { name: 'Pruff', exact: true }).first().click()
    await page.getByRole('dialog').getByRole('textbox').fill(text)
  }

  test('in a widget stays while the widgets are arranged', async ({ instance, signIn }) => {
    // Added ahead of signIn because the key of the stored preferences contains the user's id, and
    // the widgets have to be in storage when the page starts.
    const { user } = instance.addUser({ username: 'amy' })
    const widgets = [{ id: 'a', name: 'postForm', place: null, data: {} }]
    const page = await signIn('amy', { viewport: { width: 1400, height: 900 }, stored: { [`panvex::base::${user.id}`]: { widgets } } })
    const field = page.locator('.ovw-postForm').getByRole('textbox')
    await field.fill('Half a thought')
    await page.getByRole('button', { name: 'Edit widgets' }).click()
    await page.getByRole('button', { name: 'Done' }).last().click()
    await expect(field).toHaveValue('Half a thought')
  })

  test('as another account is posted by that one', async ({ instance, signIn }) => {
    const bob = instance.addUser({ username: 'bob', name: 'Bob' })
    // Bob's token lies among the stored accounts, which lets the form offer him and post in his
    // name while Amy stays signed in.
    const page = await signIn('amy', { stored: { accounts: [{ id: bob.user.id, token: bob.credential, instanceUrl: instance.url }] } })
    await write(page, 'Signed, Bob')
    const form = page.getByRole('dialog')
    await form.getByRole('button', { name: 'Post as another account' }).click()
    await page.getByRole('menuitem', { name: 'Bob' }).click()
    // Unlike the report above, this form closes without a question. After the reload, text and
    // chosen account can come from nowhere but storage.
    await form.getByRole('textbox').press('Escape')
    await expect(form).toHaveCount(0)
    await page.reload()
    await page.getByRole('button', { name: 'Pruff', exact: true }).first().click()
    await expect(form.getByRole('textbox')).toHaveValue('Signed, Bob')
    await form.getByRole('textbox').press('Control+Enter')
    await expect(form).toHaveCount(0)
    // The "i" of a request is the credential it was made with. Amy's here would mean that the text
    // came back but not the choice of account.
    expect(instance.requests.find(({ endpoint }) => endpoint === 'notes/create')?.body.i).toBe(bob.credential)
  })

  for (const hasArrived of [true, false]) {
    test(`and was on its way during a reload is ${hasArrived ? 'not ' : ''}offered again when the server has ${hasArrived ? 'it' : 'not'}`, async ({ instance, signIn }) => {
      const page = await signIn('amy')
      await write(page, 'From the train')
      // Either way the page gets no answer. With hasArrived the request is passed on and its reply
      // kept back; otherwise the handler does nothing, and the server doesn't hear of the post.
      await page.route('**/api/notes/create', route => hasArrived ? route.fetch().then(() => {}) : undefined)
      await page.getByRole('dialog').getByRole('textbox').press('Control+Enter')
      // The reload may come only after the server has the post, or this run would turn into the
      // other one. When nothing is to arrive, there is nothing to wait for.
      if (hasArrived)
        await expect.poll(() => instance.requests.some(({ endpoint }) => endpoint === 'notes/create')).toBe(true)
      await page.reload()
      await page.getByRole('button', { name: 'Pruff', exact: true }).first().click()
      // An empty form if the post arrived, since offering it again would invite posting it twice;
      // "From the train" if it didn't.
      await expect(page.getByRole('dialog').getByRole('textbox')).toHaveValue(hasArrived ? '' : 'From the train')
    })
  }

  test('with two files, of which one is refused, keeps the other', async ({ instance, signIn }) => {
    const page = await signIn('amy')
    await write(page, 'Two pictures')
    // The refusal meets one of the two uploads. Which one isn't settled, so the test counts the
    // files that remain and names none.
    instance.fail('drive/files/create', { message: 'Too big' })
    await upload(page, 'Attach', 'one.txt', 'two.txt')
    // The post form is a dialog as well, so the message is picked by its text.
    await page.getByRole('dialog').filter({ hasText: 'Too big' }).getByRole('button', { name: 'Got it!' }).click()
    await expect(page.getByRole('dialog').getByRole('button', { name: /\.txt/ })).toHaveCount(1)
    await page.getByRole('dialog').getByRole('textbox').press('Control+Enter')
    await expect(page.getByRole('dialog')).toHaveCount(0)
    // The post must carry the id of the file that was kept, and no trace of the refused one.
    expect(instance.requests.find(({ endpoint }) => endpoint === 'notes/create')?.body.fileIds).toHaveLength(1)
  })
})

test.describe('what an account has begun', () => {
  const password = 'a long otter song'
  const openForm = (page: Page) => page.getByRole('button', { name: 'Pruff', exact: true }).first().click()
  // Named, because questions and sign-in forms may be dialogs too.
  const field = (page: Page) => page.getByRole('dialog', { name: 'Pruff' }).getByRole('textbox')
  const write = async (page: Page) => {
    await openForm(page)
    await field(page).fill('Half a thought')
  }
  // Expects the username to be filled in already. Signing in ends in a load, which is awaited from
  // before Enter so that the next step doesn't act on the old page.
  const signInAgain = async (page: Page) => {
    await page.getByLabel('Password', { exact: true }).fill(password)
    const loaded = page.waitForEvent('load')
    await page.keyboard.press('Enter')
    await loaded
  }
  const signOut = async (page: Page) => {
    await page.getByRole('button', { name: 'Account' }).click()
    await page.getByRole('menuitem', { name: 'Sign Out' }).click()
  }

  test('is there again after its credential was renewed elsewhere', async ({ instance, signIn }) => {
    const page = await signIn('amy', { profile: { password } })
    await write(page)
    // The credential is renewed only once the page listens on its main channel; before that, news
    // sent there would reach nobody.
    const isListening = () => instance.frames.some(({ type, body }) => type === 'connect' && body.channel === 'main')
    await expect.poll(isListening).toBe(true)
    // Done past the page, as if from another device, so the page is left with a credential that no
    // longer holds.
    await instance.act('amy', 'i/regenerate_token', { password })
    await page.getByRole('button', { name: 'Sign In' }).first().click()
    await page.getByLabel('Username').fill('amy')
    await signInAgain(page)
    await openForm(page)
    await expect(field(page)).toHaveValue('Half a thought')
  })

  test('is there again after signing in again, which the refusal offers at once', async ({ instance, signIn }) => {
    const page = await signIn('amy', { profile: { password } })
    await write(page)
    instance.fail('notes/create', { status: 401, message: 'Please sign in again.' })
    await field(page).press('Control+Enter')
    // The form knows who was refused, so the name is there without typing. In the test before, it
    // had to be entered.
    await expect(page.getByLabel('Username')).toHaveValue('amy')
    await signInAgain(page)
    await openForm(page)
    await expect(field(page)).toHaveValue('Half a thought')
  })

  test('goes when people sign out and agree to that, also where the network is lost', async ({ signIn }) => {
    const page = await signIn('amy')
    await write(page)
    await field(page).press('Escape')
    await signOut(page)
    // Used for both rounds: first Cancel, which keeps the account signed in, then OK without a
    // network.
    const question = page.getByRole('dialog').filter({ hasText: 'will be deleted' })
    await question.getByRole('button', { name: 'Cancel' }).click()
    await page.context().setOffline(true)
    await signOut(page)
    await question.getByRole('button', { name: 'OK' }).click()
    await expect(page.getByText('Waiting for a connection')).toBeVisible()
    await page.context().setOffline(false)
    await expect(page.getByRole('button', { name: 'Sign Up' })).toBeVisible()
    // Searches the whole storage as one string, so the text would be found under whatever key it
    // was left.
    expect(await page.evaluate(() => JSON.stringify(localStorage))).not.toContain('Half a thought')
  })

  test('is nothing to ask about once it is saved, nor what they only try out', async ({ signIn }) => {
    const page = await signIn('amy', { path: '/channels/new' })
    await page.getByLabel('Name').fill('Otters')
    await page.getByRole('main').getByRole('button', { name: 'Create' }).click()
    // Leaving the address that ends in "new" is the sign that the channel was saved; signing out
    // earlier could still bring up the question.
    await expect(page).not.toHaveURL(/new$/)
    await page.goto('/ofm-cheat-sheet')
    await page.getByLabel('OFM').first().fill('**Otters**')
    await page.getByRole('button', { name: 'Search' }).first().click()
    await page.getByRole('dialog').getByRole('searchbox').fill('Otters')
    // On a busy machine the ground beside it may come a moment later.
    await expect(async () => {
      // Clicks again until the dialog is gone. The inner second is kept short so that several
      // tries fit into the 15 seconds.
      await page.mouse.click(5, 5)
      await expect(page.getByRole('dialog')).toHaveCount(0, { timeout: 1000 })
    }).toPass({ timeout: 15_000 })
    // No question is answered here: if one came up, the page for visitors wouldn't appear and the
    // test would fail.
    await signOut(page)
    await expect(page.getByRole('button', { name: 'Sign Up' })).toBeVisible()
  })

  test('doesn\'t bring it back while another is chosen', async ({ instance, signIn }) => {
    const bob = instance.addUser({ username: 'bob', name: 'Bob' })
    const page = await signIn('amy', { stored: { accounts: [{ id: bob.user.id, token: bob.credential, instanceUrl: instance.url }] } })
    const second = await page.context().newPage()
    await second.goto('/')
    // The second window has a begun post open and must follow the switch all the same.
    await write(second)
    await page.getByRole('button', { name: 'Account' }).click()
    // News about Amy keeps arriving every 5 ms during the switch, so that some of it falls between
    // choosing Bob and leaving Amy. Such a late update must not make her the current account
    // again.
    const news = setInterval(() => instance.send('amy', 'main', 'meUpdated', { name: 'Amy' }), 5)
    await page.getByRole('menuitem', { name: 'Bob' }).click()
    for (const window of [page, second])
      await expect(window.getByRole('button', { name: 'Account' }).getByAltText('bob avatar')).toBeVisible()
    clearInterval(news)
    // Shows that Bob is the one in storage too, not just on the screen.
    await page.reload()
    await expect(page.getByRole('button', { name: 'Account' }).getByAltText('bob avatar')).toBeVisible()
  })
})
