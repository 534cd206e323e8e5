/*
 * Checks that lists and counts follow what people do: notifications become read, muted people
 * vanish, and a page keeps its height while it's scrolled. Changes made by others go in through
 * instance.act or addNote while Amy's page is open, so the tests first wait until it is ready to
 * hear of them.
 */
import { expect, test } from './fixture'

test('what arrives stays unread while nobody is there, and the list is read once it is left', async ({ instance, signIn }) => {
  const page = await signIn('amy')
  // A note added before the main channel is connected might not reach the page as a toast.
  await expect.poll(() => instance.frames.some(({ type, body }) => type === 'connect' && body.channel === 'main')).toBe(true)
  instance.addUser({ username: 'bob' })
  const isRead = async () => (await instance.act('amy', 'i/notifications', { limit: 10 })).map(({ isRead }) => isRead)

  // Six minutes without any input pass for the page at one stroke. Only the date is fixed; timers
  // run on, so the toast still goes away by itself.
  await page.clock.setFixedTime(Date.now() + 6 * 60_000)
  instance.addNote({ by: 'bob', text: 'Are you there, @amy?' })
  await expect(page.locator('.toast')).toContainText('Are you there')
  await expect(page.locator('.toast')).toHaveCount(0)
  expect(await isRead()).toEqual([false])

  await page.getByRole('link', { name: 'Notifications' }).click()
  await page.getByRole('tab', { name: 'Unread' }).click()
  await expect(page.locator('#maincontent article')).toContainText('Are you there')
  await page.getByRole('link', { name: 'Timeline' }).click()
  await expect.poll(isRead).toEqual([true])
})

test('whoever is muted leaves the open lists at once', async ({ instance, signIn }) => {
  instance.addUser({ username: 'bob' })
  instance.addNote({ by: 'bob', text: 'Mine, mine, mine' })
  const page = await signIn('amy')
  instance.addNote({ by: 'amy', text: 'Quiet, please' })
  await page.getByText('Mine, mine, mine').waitFor()
  await page.getByRole('link', { name: 'bob' }).first().click()
  await page.getByRole('main').getByRole('button', { name: 'Menu' }).first().click()
  await page.getByRole('menuitem', { name: 'Mute' }).click()
  await page.getByRole('dialog').getByRole('button', { name: 'OK' }).click()
  await expect(page.getByRole('dialog')).toHaveCount(0)
  // On his own profile Bob's note stays visible after the mute; it's the timeline that has to drop
  // it.
  await expect(page.getByText('Mine, mine, mine')).toBeVisible()
  await page.goBack()
  // Amy's note shows that the timeline is there again. Without this wait, an empty page would also
  // count zero notes of Bob's.
  await expect(page.getByText('Quiet, please')).toBeVisible()
  await expect(page.getByText('Mine, mine, mine')).toHaveCount(0)
})

test('a short page holds still beside its columns', async ({ signIn }) => {
  const page = await signIn('amy', { viewport: { width: 1300, height: 700 }, stored: { ui: 'classic' }, path: '/my/favorites' })
  await expect(page).toHaveTitle(/^Favorites/)
  const heights = new Set<number>()
  for (const distance of [200, -200, 200]) {
    await page.mouse.wheel(0, distance)
    // Three turns of the wheel with ten frames each give 30 measurements. A page that keeps
    // growing and shrinking would collect more than the two different heights allowed.
    for (let frame = 0; frame < 10; frame++)
      heights.add(await page.evaluate(() => new Promise<number>(resolve => requestAnimationFrame(() => resolve(document.documentElement.scrollHeight)))))
  }
  expect(heights.size).toBeLessThan(3)
})
