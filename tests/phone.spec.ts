/*
 * Tries the client as it behaves on a phone, both inside a faked phone app and under a finger on a
 * touch screen. onPhone puts the fake into the page and reloads it; from then on emit plays the
 * phone's events into the page, and calls tells which plugin methods the client has used. So
 * onPhone comes after signIn and before the first emit. The strokes of the finger need no fake:
 * the address, the scroll position and what is visible tell whether a stroke went back, changed a
 * tab, scrolled or refreshed.
 */
import type { Page } from '@playwright/test'
import type { installFakePhone as install } from './fakePhone'
import { installFakePhone } from './fakePhone'
import { drag } from './finger'
import { expect, test } from './fixture'

/**
 * Parameters looks at the last overload of test, which takes a title, details and a body. Index 2
 * is therefore the body, and its first parameter holds the fixtures.
 */
type SignIn = Parameters<Parameters<typeof test>[2]>[0]['signIn']
type FakePhone = ReturnType<typeof install>

/**
 * hasTouch is needed by tap and touchscreen, which Playwright refuses without it.
 */
const touched = { viewport: { width: 375, height: 700 }, hasTouch: true, isMobile: true, userAgent: 'Android Mobile' }

/**
 * Keyed by plugin and method, the form in which calls gives its names, too. The token has to be
 * the one that the registration is checked for below.
 */
const answers = {
  'Device.getLanguageTag': { value: 'en-US' },
  'Device.getId': { identifier: 'phone-1' },
  'FirebaseMessaging.checkPermissions': { receive: 'granted' },
  'FirebaseMessaging.getToken': { token: 'device-token' },
}

/** Opens the page anew, as the phone app would. */
async function onPhone(page: Page): Promise<void> {
  // An init script runs before the page's own scripts, at each load from here on, but not in the
  // page that is already open; hence the reload. The function is sent as source text, so it can
  // use nothing from outside itself except the answers handed to it.
  await page.addInitScript(installFakePhone, answers)
  await page.reload()
}

function emit(page: Page, event: string, body?: unknown) {
  // The inner function runs in the page and can't see emit's variables. evaluate hands over a
  // single argument, so both travel as a pair.
  return page.evaluate(([event, body]) => (globalThis as unknown as { fakePhone: FakePhone }).fakePhone.emit(event as string, body), [event, body])
}

function calls(page: Page) {
  // The result is copied out of the page, so each call is cut down to a plain string such as
  // 'App.exitApp'.
  return page.evaluate(() => (globalThis as unknown as { fakePhone: FakePhone }).fakePhone.calls.map(({ plugin, method }) => `${plugin}.${method}`))
}

test('the phone\'s links, pushes, keyboard and back button reach the client', async ({ instance, signIn }) => {
  const amy = await signIn('amy')
  await onPhone(amy)
  await expect(amy.getByRole('heading', { name: 'Timeline' })).toBeVisible()
  // Nobody has clicked anything: the client has to fetch the token and register it by itself after
  // the load, hence the poll.
  await expect.poll(() => instance.requests.some(({ endpoint, body }) => endpoint === 'firebase/register-token' && body.token === 'device-token')).toBe(true)

  // The full link has to become a step within the client, which keeps its path and query.
  await emit(amy, 'App.appUrlOpen', { url: 'https://example.com/my/notifications?x=1' })
  await expect(amy).toHaveURL('/my/notifications?x=1')
  await emit(amy, 'FirebaseMessaging.notificationActionPerformed', { notification: { data: { route: '/my/favorites' } } })
  await expect(amy).toHaveURL('/my/favorites')

  const body = amy.locator('body')
  await emit(amy, 'Keyboard.keyboardWillShow', { keyboardHeight: 300 })
  await expect(body).toHaveClass(/keyboard-open/)
  await emit(amy, 'Keyboard.keyboardWillHide')
  await expect(body).not.toHaveClass(/keyboard-open/)

  // Notifications and then favorites were opened, so one step back leads to notifications. With
  // canGoBack false there is nowhere left to go, and the app has to be closed instead.
  await emit(amy, 'App.backButton', { canGoBack: true })
  await expect(amy).toHaveURL('/my/notifications?x=1')
  await emit(amy, 'App.backButton', { canGoBack: false })
  await expect.poll(() => calls(amy)).toContain('App.exitApp')
})

test('signing out on a phone withdraws it, and goes on when that fails', async ({ instance, signIn }) => {
  const amy = await signIn('amy')
  await onPhone(amy)
  instance.fail('firebase/unregister-token')
  await amy.getByRole('button', { name: 'Account' }).click()
  await amy.getByRole('menuitem', { name: 'Sign Out' }).click()
  await expect(amy.getByRole('button', { name: 'Sign Up' })).toBeVisible()
  // Read at once, without a poll: when 'Sign Up' shows, the attempt must already have been made.
  // Without this check, a client that never tried would pass.
  expect(instance.requests.some(({ endpoint }) => endpoint === 'firebase/unregister-token')).toBe(true)
})

test('the keyboard covers neither the composer of a chat nor its newest message', async ({ instance, signIn }) => {
  instance.addUser({ username: 'ben' })
  const { user } = instance.addUser({ username: 'amy' })
  // The thirty lines of the first message make the chat tall, so that the newest one has to be
  // scrolled to.
  for (const text of ['first\n'.repeat(30), 'newest'])
    await instance.act('ben', 'messaging/messages/create', { userId: user.id, text })
  const amy = await signIn('amy', { path: '/my/messaging/ben', viewport: { width: 390, height: 800 } })
  await onPhone(amy)
  await expect(amy.getByText('newest')).toBeInViewport()
  await emit(amy, 'Keyboard.keyboardWillShow', { keyboardHeight: 300 })
  const bottomOf = async (part: string) => {
    const { y, height } = (await amy.locator(part).last().boundingBox())!
    return y + height
  }
  // The fake keyboard covers nothing, so the space is reckoned: 800 less 300 leaves 500, and
  // neither part may end below that.
  await expect.poll(() => bottomOf('.chat-input-container')).toBeLessThanOrEqual(500)
  expect(await bottomOf('[data-message-id]')).toBeLessThanOrEqual(500)
})

test.describe('a finger that comes from the left edge', () => {
  test.use({ instanceOptions: { sample: true } })

  /** A page that was reached from another one. */
  async function open(signIn: SignIn, path: string): Promise<Page> {
    const page = await signIn('amy', { path, ...touched })
    // pushState adds a step to the history without loading anything. The address with '?later' is
    // the current page and the bare path the one before it, so a step back shows as the loss of
    // '?later'.
    await page.evaluate(() => history.pushState({}, '', '?later'))
    return page
  }

  test('leads back', async ({ signIn }) => {
    const page = await open(signIn, '/about-pruffo')
    await expect(page.getByRole('main')).toContainText('Pruffo')
    await drag(page, { x: 20, y: 400 }, { x: 300, y: 420 })
    await expect(page).toHaveURL('/about-pruffo')
  })

  test('leads to the tab before, and from the first one back', async ({ signIn }) => {
    const page = await open(signIn, '/my/notifications')
    const isChosen = (name: string) => expect(page.getByRole('tab', { name })).toHaveAttribute('aria-selected', 'true')
    await page.getByRole('tab', { name: 'Mentions' }).tap()
    // From Mentions two strokes lead to Unread and then to All, at different heights, and leave
    // the address alone. Only the third, made on the first tab, takes a step back.
    for (const [tab, y] of [['Unread', 500], ['All', 300]] as const) {
      await drag(page, { x: 20, y }, { x: 300, y })
      await isChosen(tab)
      // A mere tap at the edge is no stroke and must lead nowhere.
      await page.touchscreen.tap(10, 500)
      await expect(page).toHaveURL('/my/notifications?later')
    }
    await drag(page, { x: 20, y: 500 }, { x: 300, y: 500 })
    await expect(page).toHaveURL('/my/notifications')
    await isChosen('All')
    // A button that has just come takes no press yet.
    await expect(async () => {
      // The short limits let toPass try again soon, where one tap could otherwise use up all the
      // time.
      await page.getByRole('button', { name: 'Filter' }).tap({ timeout: 1000 })
      await expect(page.getByRole('menu')).toBeVisible({ timeout: 1000 })
    }).toPass()
  })

  test('stays on the page where it scrolls, or moves a slider', async ({ signIn }) => {
    const page = await open(signIn, '/settings/sounds')
    const volume = page.getByRole('slider').first()
    // Home sets the least value, 0, and puts the thumb at the left end, where the drag takes hold
    // of it 5 pixels in.
    await volume.press('Home')
    const { x, y, height } = (await volume.boundingBox())!
    await drag(page, { x: x + 5, y: y + height / 2 }, { x: x + 200, y: y + height / 2 })
    await expect(volume).not.toHaveAttribute('aria-valuenow', '0')
    // In an arc, as thumbs go
    await drag(page, { x: 20, y: 600 }, { x: 40, y: 400 }, { x: 150, y: 200 })
    // The stroke began at the edge and went 130 pixels to the right, but 400 up. It must count as
    // scrolling, so '?later' stays.
    await expect.poll(() => page.evaluate(() => scrollY)).toBeGreaterThan(0)
    await expect(page).toHaveURL('/settings/sounds?later')
  })

  test('leaves what lies over the page open as it scrolls in there', async ({ signIn }) => {
    const page = await open(signIn, '/')
    await page.getByRole('button', { name: 'Pruff', exact: true }).tap()
    const text = page.getByRole('dialog').getByRole('textbox').first()
    await text.fill('A long story\n'.repeat(100))
    const scrolled = () => text.evaluate(({ scrollTop }) => scrollTop)
    // The text has to be scrolled down already, as a finger that moves down can only lower this
    // value.
    const before = await scrolled()
    await drag(page, { x: 30, y: 200 }, { x: 50, y: 300 }, { x: 170, y: 400 })
    await expect.poll(scrolled).toBeLessThan(before)
    await expect(text).toBeVisible()
  })
})

test('a long code block at the top of a timeline scrolls back, and a pull refreshes', async ({ instance, signIn }) => {
  instance.addUser({ username: 'bob' })
  instance.addNote({ by: 'bob', text: `\`\`\`\n${'line\n'.repeat(80)}\`\`\`` })
  const page = await signIn('amy', touched)
  const code = page.getByRole('article').locator('pre')
  await page.getByRole('button', { name: 'Show more' }).tap()
  await code.evaluate(element => element.scrollTop = 1000)
  // At the top of a page this stroke would pull to reload. Here the block under the finger can
  // still scroll back, so it has to take the stroke.
  await drag(page, { x: 200, y: 200 }, { x: 200, y: 400 })
  await expect.poll(() => code.evaluate(({ scrollTop }) => scrollTop)).toBeLessThan(1000)
  await expect(page.getByText('to reload')).toBeHidden()
  // With the block at its own start there is nothing left to scroll back, and the next stroke has
  // to pull.
  await code.evaluate(element => element.scrollTop = 0)

  // Held, as 'Reloading' might otherwise be gone again before it is looked for.
  const release = instance.hold('notes/hybrid-timeline')
  await drag(page, { x: 200, y: 200 }, { x: 200, y: 500 })
  await expect(page.getByText('Reloading')).toBeVisible()
  release()
  await expect(page.getByText('Reloading')).toBeHidden()
})

test('a mouse marks lines at the top of a timeline, and pulls nothing', async ({ instance, signIn }) => {
  instance.addNote({ by: instance.addUser({ username: 'bob' }).user.username, text: 'one\ntwo\nthree\nfour' })
  const page = await signIn('amy')
  const { x, y, height } = (await page.getByText('one').boundingBox())!
  await page.mouse.move(x + 60, y + 5)
  await page.mouse.down()
  // The many small steps give a pull every chance to set in. The press lands behind the word
  // 'one', which is why the selection begins with an empty line.
  await page.mouse.move(x + 60, y + height - 5, { steps: 20 })
  await page.mouse.up()
  expect(await page.evaluate(() => String(getSelection()).split('\n'))).toEqual(['', 'two', 'three', 'four'])
})
