/*
 * Watches notifications arrive, sound, get answered and become read, often in several windows of
 * one account. Events are made on the instance by another user, and the tests then compare what
 * the windows show with the requests and frames that the instance has recorded. Whether something
 * counts as read depends on somebody having seen it, so several tests control the clock, the mouse
 * or the moment an answer comes.
 */
import { expect, test } from './fixture'

test('what happens to somebody shows at once, in every window, and is read once it is seen', async ({ instance, signIn }) => {
  const page = await signIn('amy', { path: '/my/notifications' })
  const other = await signIn('amy', { path: '/my/notifications' })
  instance.addUser({ username: 'bob' })
  await expect(page.getByText('No notifications')).toBeVisible()
  await expect(other.getByText('No notifications')).toBeVisible()

  const mine = instance.addNote({ by: 'amy', text: 'Mine.' })
  await instance.act('bob', 'notes/reactions/create', { noteId: mine.id, reaction: '🎉' })
  await instance.act('bob', 'notes/create', { text: 'An answer.', replyId: mine.id })
  for (const window of [page, other]) {
    await expect(window.locator('article', { hasText: 'An answer.' })).toBeVisible()
    await expect(window.locator('.notification.full', { hasText: 'Mine.' })).toBeVisible()
  }
  // Asks the server whether both are read, since the page showing them doesn't prove that it has
  // said so.
  await expect.poll(async () => (await instance.act('amy', 'i/notifications', { limit: 10 })).every(({ isRead }) => isRead)).toBe(true)
})

test('a notification sounds in one of the windows, also beside some that the browser keeps silent', async ({ instance, signIn }) => {
  // This window is never clicked, so the browser's autoplay rules can keep it silent. The volume
  // of 1 makes an audible sound easy to tell from a muted one.
  const untouched = await signIn('amy', { stored: { 'orux:sound_notification': { type: 'peldo/poi1', volume: 1 } } })
  const context = untouched.context()
  const volumes: number[] = []
  await context.exposeFunction('tellVolume', (volume: number) => void volumes.push(volume))
  // Init scripts run before those of the page, but only in documents loaded from now on. That is
  // why the first window, too, is opened again below.
  await context.addInitScript(() => {
    const { play } = HTMLMediaElement.prototype
    HTMLMediaElement.prototype.play = function () {
      // Reports a sound only when it has played to its end, so one that the browser blocks is
      // never counted.
      this.onended = () => (window as any).tellVolume(this.volume)
      // Browsers put the first sound of a window off for as long as it lies behind others.
      return new Promise(resolve => setTimeout(resolve, location.hash === '#behind' ? 3500 : 0)).then(() => play.call(this))
    }
  })
  const windows = [untouched, await context.newPage(), await context.newPage(), await context.newPage(), await context.newPage()]
  for (const [index, window] of windows.entries()) {
    // Forgets the frames of earlier windows, so the wait below can only end with the connection of
    // this one.
    instance.frames.splice(0)
    await window.goto(index === 1 ? '/#behind' : '/')
    await expect.poll(() => instance.frames.some(({ type, body }) => type === 'connect' && body.channel === 'main')).toBe(true)
    // A click counts as a user's gesture, after which the browser lets the window play sounds.
    if (window !== untouched)
      await window.getByRole('heading', { name: 'Timeline' }).click()
  }
  instance.addUser({ username: 'bob' })
  for (const time of [1, 2]) {
    instance.addNote({ by: 'bob', text: 'Where are you, @amy?' })
    // Four of the five windows play each time, but only one at a volume above zero. After the
    // second note that makes eight sounds, two of them audible.
    await expect.poll(() => volumes.length).toBe(4 * time)
    expect(volumes.filter(volume => volume)).toHaveLength(time)
  }
})

test('a refused answer to a follow request is told, and can be given again', async ({ instance, signIn }) => {
  // A locked account turns a follow into a request that has to be answered.
  const page = await signIn('amy', { path: '/my/notifications', profile: { isLocked: true } })
  const elsewhere = await signIn('amy', { path: '/my/notifications' })
  await expect(elsewhere.getByText('No notifications')).toBeVisible()
  const { user } = instance.addUser({ username: 'bob' })
  await instance.act('bob', 'following/create', { userId: instance.signIn('amy')!.user.id })
  const accept = page.getByRole('button', { name: 'Accept' })
  await expect(elsewhere.getByRole('button', { name: 'Accept' })).toBeVisible()

  instance.fail('following/requests/accept', { message: 'Not now.' })
  await accept.click()
  await expect(page.getByText('Not now.')).toBeVisible()
  await page.getByRole('button', { name: /ok|got it/i }).click()
  await accept.click()
  await expect(accept).toBeHidden()
  // The other window has to drop its button as well, though the answer was given elsewhere.
  await expect(elsewhere.getByRole('button', { name: 'Accept' })).toBeHidden()
  // Both the refused and the repeated answer are recorded, which makes two.
  await expect.poll(() => instance.requests.filter(({ endpoint, body }) => endpoint === 'following/requests/accept' && body.userId === user.id).length).toBe(2)
})

test('the list can be narrowed to one type', async ({ instance, signIn }) => {
  const page = await signIn('amy', { path: '/my/notifications' })
  instance.addUser({ username: 'bob' })
  await instance.act('bob', 'notes/create', { text: 'Hello @amy!' })
  await instance.act('bob', 'following/create', { userId: instance.signIn('amy')!.user.id })
  // Seen before the filter is set, so its absence afterwards is the filter's doing and not a late
  // arrival.
  await expect(page.locator('#maincontent').getByText('followed you')).toBeVisible()

  await page.getByRole('button', { name: 'Filter' }).click()
  await page.getByRole('menuitem', { name: 'Mentions' }).click()
  await expect(page.getByRole('article').getByText('Hello')).toBeVisible()
  await expect(page.locator('#maincontent').getByText('followed you')).toBeHidden()
})

test('what came while nobody was there stays unread when the page reloads or goes, until somebody is back', async ({ instance, signIn }) => {
  const page = await signIn('amy', { path: '/my/notifications' })
  const marks = () => instance.requests.filter(({ endpoint }) => endpoint === 'notifications/mark-all-as-read').length
  await expect.poll(() => instance.frames.some(({ type, body }) => type === 'connect' && body.channel === 'main')).toBe(true)
  await expect(page.getByText('No notifications')).toBeVisible()
  // Puts the time six minutes ahead, 360,000 ms, while timers go on running. To the page, its last
  // input is now that long ago.
  await page.clock.setFixedTime(Date.now() + 6 * 60_000)
  instance.addUser({ username: 'bob' })
  instance.addNote({ by: 'bob', text: 'Are you there, @amy?' })
  const mention = page.locator('#maincontent').getByText('Are you there')
  await expect(mention).toBeVisible()
  await page.reload()
  await expect(mention).toBeVisible()
  await page.reload()
  await expect(mention).toBeVisible()
  // Neither the two reloads nor the time on the page may have marked anything as read.
  expect(marks()).toBe(0)

  // The movement shows that somebody is back, so leaving the page may now mark the mention, and
  // exactly once.
  await page.mouse.move(200, 200)
  await page.goto('about:blank')
  await expect.poll(marks).toBe(1)
  expect((await instance.act('amy', 'i/notifications', { limit: 10 })).map(({ isRead }) => isRead)).toEqual([true])
})

test('nothing counts as read whose list never came', async ({ instance, signIn }) => {
  const page = await signIn('amy')
  instance.addUser({ username: 'bob' })
  instance.addNote({ by: 'bob', text: 'Are you there, @amy?' })
  // Goes to the notifications, waits for whatever open checks, and leaves again through the
  // timeline.
  const visit = async (open: () => Promise<unknown>) => {
    await page.getByRole('link', { name: /^Notifications/ }).first().click()
    await open()
    await page.getByRole('link', { name: 'Timeline' }).first().click()
    await expect(page.getByRole('heading', { name: 'Timeline' })).toBeVisible()
  }
  const marks = () => instance.requests.filter(({ endpoint }) => endpoint === 'notifications/mark-all-as-read').length
  const release = instance.hold('i/notifications')
  // Leaves once the list has been asked for but not answered, so nothing was there to be seen.
  await visit(() => expect.poll(() => instance.requests.some(({ endpoint }) => endpoint === 'i/notifications')).toBe(true))
  expect(marks()).toBe(0)
  release()
  // On the second visit the mention is really shown, and only this one may lead to a mark.
  await visit(() => expect(page.locator('#maincontent').getByText('Are you there').last()).toBeVisible())
  await expect.poll(marks).toBe(1)
})

test('a mention that somebody has liked further down is still liked after a reload', async ({ instance, signIn }) => {
  instance.addUser({ username: 'amy' })
  instance.addUser({ username: 'bob' })
  for (let number = 0; number < 10; number++)
    instance.addNote({ by: 'bob', text: `Are you there, @amy? ${number}` })
  const page = await signIn('amy', { path: '/my/notifications' })
  // The numbers run from 0 to 9, so this text fits one card only. Seven newer mentions put it
  // further down the list.
  const card = page.getByRole('article').filter({ hasText: 'Are you there, @amy? 2' })
  await card.getByRole('button', { name: 'Like' }).click()
  await expect(card.getByRole('button', { name: '⭐' })).toBeVisible()
  await page.reload()
  await expect(card.getByRole('button', { name: '⭐' })).toBeVisible()
})

test('notifications that have failed once are there for whoever comes back to them', async ({ instance, signIn }) => {
  instance.addUser({ username: 'bob' })
  const amy = await signIn('amy')
  await instance.act('bob', 'following/create', { userId: instance.signIn('amy')!.user.id })
  // Only the first request for the list fails. Coming back through the history has to ask again
  // and not bring back the old error.
  instance.fail('i/notifications')
  await amy.getByRole('navigation').getByRole('link', { name: 'Notifications' }).click()
  await expect(amy.getByRole('main').getByRole('button', { name: 'Retry' })).toBeVisible()
  await amy.goBack()
  await expect(amy).toHaveTitle(/Timeline/)
  await amy.goForward()
  await expect(amy.getByRole('main')).toContainText('bob')
})
