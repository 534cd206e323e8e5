/*
 * Checks that the client starts and keeps working when something it relies on fails: damaged or
 * full storage, a refused credential, scripts that can't be loaded, a lost connection. The pages
 * come from signIn or visit, while the instance stands for the server: it adds users and notes,
 * drops sockets, holds back answers and records requests and frames. What the client made of it is
 * read from the page, from localStorage or from those records. Faults are put in place before the
 * reload or click that has to meet them, since a route or a cookie changes nothing that is loaded
 * already.
 */
import type { Page } from '@playwright/test'
import type { Instance } from '../instance'
import { expect, test, untilLoadedAhead } from './fixture'

test('the client starts for a visitor and for somebody signed in', async ({ visit, signIn }) => {
  for (const page of [await visit(), await signIn('amy')])
    await expect(page).toHaveTitle(/Pruffo/)
})

test('damaged entries and a full storage don\'t keep the client from starting', async ({ signIn }) => {
  const page = await signIn('amy')
  await page.evaluate(() => {
    for (const key of ['instance', 'panvex::base', 'orux:darkTheme', 'orux:lightTheme', 'theme', 'accounts', 'lastVersion'])
      localStorage.setItem(key, '{"broken')
    // Entries of 4,194,304 characters are written until one no longer fits, then entries of half
    // that size, and so on down to 1. This fills the gaps that larger entries leave, so that
    // hardly a byte is free when the client starts.
    for (let size = 2 ** 22; size >= 1; size = Math.floor(size / 2)) {
      try {
        // The loop has no condition of its own: it ends when setItem throws because the quota is
        // used up, and the next smaller size follows.
        for (let i = 0; ; i++)
          localStorage.setItem(`filler ${size} ${i}`, 'x'.repeat(size))
      }
      catch {}
    }
  })
  await page.reload()
  await expect(page.getByRole('heading', { name: 'Timeline' })).toBeVisible()
  await page.getByRole('link', { name: 'Notifications' }).click()
  await expect(page).toHaveTitle('Notifications | Pruffo')
})

test('an address with a stored account\'s id switches to it, and says so no longer', async ({ instance, signIn }) => {
  const bob = instance.addUser({ username: 'bob' })
  // Bob is stored beside amy as an account of this browser, which is what lets his id in an
  // address switch to him.
  const page = await signIn('amy', { stored: { accounts: [{ id: bob.user.id, token: bob.credential, instanceUrl: instance.url }] } })
  await expect(page.getByRole('heading', { name: 'Timeline' })).toBeVisible()
  const account = () => page.evaluate(() => JSON.parse(localStorage.getItem('account')!).username)

  // Whoever answers an app does so with their own account.
  await page.goto(`/orauth/s1?name=Otter&loginId=${bob.user.id}`)
  // The address names bob's id here as well, but amy has to stay the one who answers.
  await expect(page.getByText(`@amy@`)).toBeVisible()

  await page.goto(`/my/notifications?loginId=${bob.user.id}`)
  // Bob's record is stored before the page reloads for him: going on at once would cross that reload.
  // The word about it soon goes.
  await expect(page.getByText('You are signed in as @bob').first()).toBeVisible()
  await expect(page.getByAltText('bob avatar').first()).toBeVisible()
  await expect(page).toHaveURL('/my/notifications')
  // No stored account has this id. The page opens all the same, the parameter leaves the address,
  // and bob, who was switched to before, stays signed in.
  await page.goto('/my/favorites?loginId=nobody')
  await expect(page).toHaveTitle('Favorites | Pruffo')
  await expect(page).toHaveURL('/my/favorites')
  expect(await account()).toBe('bob')
})

test('a credential left in a cookie signs in, and a refused one is tried once', async ({ instance, visit }) => {
  const { credential } = instance.addUser({ username: 'amy' })
  const page = await visit()
  const leave = (value: string) => page.context().addCookies([{ name: 'igi', value, url: instance.url }])
  await leave('refused')
  await page.reload()
  await expect(page.locator('#err')).toHaveText('Oops!')
  // The cookie isn't set again before this reload. A client that tried the refused value once more
  // would end at the error again, and the visitor could never get in.
  await page.reload()
  await expect(page.locator('#pruffo_app')).toBeAttached()
  await expect(page.locator('#err')).toBeHidden()
  // An earlier refusal must not keep a new value from being tried.
  await leave(credential)
  await page.reload()
  await expect(page.getByRole('heading', { name: 'Timeline' })).toBeVisible()
})

test('a page opened with "?zen" comes without a frame', async ({ signIn }) => {
  const page = await signIn('amy', { path: '/my/notifications?zen' })
  await expect(page.getByText('No notifications')).toBeVisible()
  await expect(page.getByRole('navigation')).toBeHidden()
  // Only "?zen" standing alone takes the frame away. With a further parameter, as in "?zen&x=1",
  // the navigation is there.
  await page.goto('/my/notifications?zen&x=1')
  await expect(page.getByRole('navigation')).toBeVisible()
})

test('a page whose code can\'t be loaded says why, and the rest goes on', async ({ signIn }) => {
  const page = await signIn('amy')
  await expect(page.getByRole('heading', { name: 'Timeline' })).toBeVisible()
  // Only scripts requested from now on fail. The timeline has been loaded before, so it can still
  // be shown after the settings couldn't be.
  await page.route('**/assets/*.js', route => route.abort())
  await page.getByRole('link', { name: 'Settings' }).click()
  await expect(page.getByText('An error occurred loading the page.')).toBeVisible()
  await page.getByRole('link', { name: 'Timeline' }).click()
  await expect(page.getByRole('heading', { name: 'Timeline' })).toBeVisible()
  await page.unroute('**/assets/*.js')
  // The same link is tried again without a reload, so a failed load must not be remembered as
  // final.
  await page.getByRole('link', { name: 'Settings' }).click()
  await expect(page.getByRole('heading', { name: 'Settings', exact: true })).toBeVisible()
})

test('what people open every day opens in a tunnel, too', async ({ instance, signIn }) => {
  const page = await signIn('amy')
  instance.addNote({ by: 'amy', text: 'Into the dark' })
  const note = page.getByRole('article', { name: 'amy' })
  await expect(note).toBeVisible()
  // This has to come before the connection goes: whatever hasn't been fetched by then can't be
  // opened offline.
  await untilLoadedAhead(page)
  await page.context().setOffline(true)

  await note.getByRole('button', { name: 'More!' }).click()
  await page.getByRole('menuitem', { name: 'Copy link' }).press('Escape')
  await note.getByRole('button', { name: 'Like' }).click()
  // Without a connection the like is answered by a dialog, which has to be closed before the link
  // can be clicked.
  await page.getByRole('dialog').getByRole('button', { name: 'Got it!' }).click()
  await page.getByRole('link', { name: 'Notifications' }).click()
  await expect(page.getByRole('heading', { name: 'Notifications' })).toBeVisible()
})

test('a client that can\'t be loaded says so, and can be tried again', async ({ signIn }) => {
  const page = await signIn('amy')
  await page.route('**/assets/*.js', route => route.abort())
  await page.reload()
  // The scripts are all refused, so this message has to come without them.
  await expect(page.getByRole('alert')).toContainText('Please check your connection')
  await page.unroute('**/assets/*.js')
  await page.getByRole('link', { name: 'Refresh' }).click()
  await expect(page.getByRole('heading', { name: 'Timeline' })).toBeVisible()
})

test.describe('a lost connection', () => {
  const lose = 'Connection to server has been lost'

  /** Lets the connection go, and come back once the function is called that this gives. */
  async function loseStream(page: Page, instance: Instance): Promise<() => Promise<void>> {
    let isLost = false
    // A route applies only to sockets opened after it is set, so the page has to be loaded anew
    // below. The handler reads isLost for each new socket: while it is true, attempts to reconnect
    // are closed at once.
    await page.routeWebSocket(/streaming/, socket => void (isLost ? socket.close() : socket.connectToServer()))
    await page.goto('about:blank')
    // The old page is gone by now, so a frame found after this must come from the new connection,
    // and the poll below can't be satisfied by an old one.
    instance.frames.splice(0)
    await page.goto('/')
    await expect.poll(() => instance.frames.length).toBeGreaterThan(0)
    // This is set before the sockets are dropped, or a quick attempt to reconnect would still get
    // through.
    isLost = true
    instance.dropSockets()
    return () => {
      isLost = false
      return page.evaluate(() => void dispatchEvent(new Event('online')))
    }
  }

  test('is asked about once at a time', async ({ instance, signIn }) => {
    const page = await signIn('amy', { preferences: { serverDisconnectedBehavior: 'dialog' } })
    await loseStream(page, instance)
    // The connection stays lost, so further attempts fail as well, and still there is a single
    // question.
    await expect(page.getByText(lose)).toHaveCount(1)
    await page.getByRole('button', { name: 'Cancel' }).click()
    await expect(page.getByText(lose)).toBeHidden()
  })

  test('is mentioned quietly until it is back, or ignored', async ({ instance, signIn }) => {
    for (const isIgnored of [false, true]) {
      const page = await signIn('amy', { preferences: { serverDisconnectedBehavior: 'quiet' } })
      const comeBack = await loseStream(page, instance)
      await expect(page.getByText(lose)).toBeVisible()
      // The word can go in two ways: in the first round the connection comes back, in the second
      // it stays lost and the button is clicked.
      await (isIgnored ? page.getByRole('button', { name: 'Ignore' }).click() : comeBack())
      await expect(page.getByText(lose)).toBeHidden()
    }
  })

  test('hides nothing that happened meanwhile', async ({ instance, signIn }) => {
    instance.addUser({ username: 'bob' })
    const page = await signIn('amy', { path: '/settings/privacy' })
    const keepsWarnings = page.getByRole('switch', { name: 'Keep content warnings' })
    await expect(keepsWarnings).toBeChecked()
    // The main channel must be connected first. Otherwise the changes below could be learnt from
    // an ordinary start instead of being caught up on after a break.
    await expect.poll(() => instance.frames.some(({ type, body }) => type === 'connect' && body.channel === 'main')).toBe(true)

    instance.dropSockets()
    instance.addNote({ by: 'bob', text: 'Where are you, @amy?' })
    await instance.act('amy', 'i/registry/set', { scope: ['client', 'base'], key: 'keepCw', value: false })
    await expect(keepsWarnings).not.toBeChecked()
    // Bob's note mentions amy, so it has to leave an unread notification in the record kept under
    // her account id.
    await expect.poll(() => page.evaluate(() => JSON.parse(localStorage.getItem(`accountNews:${JSON.parse(localStorage.getItem('account')!).id}`)!).hasUnreadNotification)).toBe(true)
  })

  test('is found out when the device wakes, though nobody has told', async ({ instance, signIn }) => {
    const page = await signIn('amy', { preferences: { serverDisconnectedBehavior: 'quiet' } })
    await page.clock.install()
    let forget = () => {}
    await page.routeWebSocket(/streaming/, (socket) => {
      let isForgotten = false
      // Each new socket puts its own function here. Once it is called, messages from the server
      // are swallowed while the socket stays open, so the page gets no sign that anything is
      // wrong. A socket opened later works again.
      forget = () => void (isForgotten = true)
      socket.connectToServer().onMessage(message => isForgotten || socket.send(message))
    })
    instance.addNote({ by: 'amy', text: 'Out of the pocket' })
    // What is under way as the device falls asleep stands in nobody's way later.
    const release = instance.hold('i')
    // Without this, the poll below could find a request for "i" from before the reload and not
    // wait for the one being held.
    instance.requests.splice(0)
    await page.reload()
    const like = page.getByRole('button', { name: 'Like' })
    await expect(like).toBeVisible()
    forget()
    await expect.poll(() => instance.requests.some(({ endpoint }) => endpoint === 'i')).toBe(true)
    // The clock jumps half an hour ahead while the request for "i" is still unanswered; it is
    // released only afterwards.
    await page.clock.fastForward('30:00')
    release()
    await like.click()
    await expect(page.getByRole('button', { name: 'Take back reaction' })).toBeVisible()
    // Nobody has to read what is over by then.
    await expect(page.getByText(lose)).toHaveCount(0, { timeout: 1 })
  })

  test('reloads a page that nobody has touched, and not again soon', async ({ instance, signIn }) => {
    const page = await signIn('amy', { preferences: { serverDisconnectedBehavior: undefined } })
    const connections = () => instance.frames.filter(({ type }) => type === 'connect').length
    await expect.poll(connections).toBeGreaterThan(0)
    // The wait begins before the sockets drop, as the load event could otherwise pass unseen.
    const reloaded = page.waitForEvent('load')
    instance.dropSockets()
    await reloaded

    let loads = 0
    page.on('load', () => loads++)
    for (const _ of ['once', 'twice']) {
      // Counted before the drop, so that a higher number proves a new connection. The page has to
      // manage that twice without loading again.
      const before = connections()
      await expect(page.getByRole('heading', { name: 'Timeline' })).toBeVisible()
      instance.dropSockets()
      await expect.poll(connections).toBeGreaterThan(before)
    }
    expect(loads).toBe(0)
  })

  test('leaves nothing broken once it is back', async ({ instance, signIn }) => {
    const page = await signIn('amy')
    instance.addNote({ by: 'amy', text: 'Out of the tunnel' })
    // One pattern covers the avatar's picture and the request for the timeline, so both are
    // missing after the reload.
    const lost = /user-unknown\.png|recommended-timeline/
    await page.route(lost, route => route.abort())
    await page.reload()
    await expect(page.getByText('An error has occurred')).toBeVisible()
    const avatar = page.getByAltText('amy avatar').first()
    const width = () => avatar.evaluate((image: HTMLImageElement) => image.naturalWidth)
    // A picture that couldn't be loaded has a natural width of 0.
    expect(await width()).toBe(0)

    await page.unroute(lost)
    // Nothing is reloaded by hand here: coming back from the dropped connection has to fetch both
    // the notes and the picture again.
    instance.dropSockets()
    await expect(page.getByText('Out of the tunnel')).toBeVisible()
    await expect.poll(width).toBeGreaterThan(0)
  })
})
