/*
 * Checks what surrounds the pages: history and scrolling, navigation at all widths, the widget
 * column, windows and notifications. The tests run in a wide window by default, and those for
 * phones hand `phone` to `signIn` or `visit`, which opens a new browser context with it. Many
 * assertions come in pairs, where the first makes sure of a state without which the second would
 * prove nothing.
 */
import type { Page } from '@playwright/test'
import { expect, test } from './fixture'

/**
 * Rounded, since browsers may scroll by fractions of a pixel and the tests compare with whole
 * numbers.
 */
const scrollY = (page: Page) => page.evaluate(() => Math.round(window.scrollY))
// Wide enough for the widget column.
test.use({ viewport: { width: 1280, height: 900 } })

const phone = { viewport: { width: 375, height: 800 }, hasTouch: true, isMobile: true }

test('back, forward and reload show the same page, where it was left', async ({ instance, signIn }) => {
  instance.addUser({ username: 'bob' })
  for (let i = 1; i <= 20; i++)
    instance.addNote({ by: 'bob', text: `note ${i}` })
  const page = await signIn('amy', { path: '/@bob' })
  // The notes have to be there before the scrolling, as a page that is still short would stop
  // before 600.
  await page.getByText('note 20').scrollIntoViewIfNeeded()
  await page.evaluate(() => window.scroll(0, 600))
  const notifications = page.getByRole('navigation').getByRole('link', { name: 'Notifications' })
  await notifications.click()
  await expect(page).toHaveTitle('Notifications | Pruffo')
  await expect(notifications).toHaveClass(/active/)
  // Without this, the 600 after Back could be a position that had never changed.
  await expect.poll(() => scrollY(page)).toBe(0)

  await page.goBack()
  await expect(page).toHaveTitle(/@bob/)
  await expect.poll(() => scrollY(page)).toBe(600)
  await page.goForward()
  await expect(page).toHaveTitle('Notifications | Pruffo')
  await page.reload()
  await expect(page).toHaveTitle('Notifications | Pruffo')
})

test('nothing is cut off or out of reach at any width', async ({ signIn }) => {
  const page = await signIn('amy')
  // The widths lie on both sides of the limits. At 500 there is a Menu button, at 501 the Account
  // button. At 1090 the widgets are behind a button, at 1100 they have a column.
  for (const width of [320, 500, 501, 800, 1090, 1100, 1279, 1280, 1920]) {
    await page.setViewportSize({ width, height: 700 })
    await test.step(`${width}px`, async () => {
      const post = page.getByRole('button', { name: 'Pruff', exact: true })
      await expect(post).toBeInViewport({ ratio: 1 })
      await expect(page.getByRole('navigation').getByRole('button', { name: width <= 500 ? 'Menu' : 'Account' })).toBeInViewport({ ratio: 1 })
      const widgets = width > 1090 ? page.getByText('Trending', { exact: true }) : page.getByRole('button', { name: 'Widgets' })
      // Up to 500 this turns round: the Widgets button must then be hidden.
      await expect(widgets).toBeVisible({ visible: width > 500 })
      // How far the page could be pushed sideways. More than 0 means that something sticks out.
      expect(await page.evaluate(() => document.documentElement.scrollWidth - window.innerWidth)).toBeLessThanOrEqual(0)
    })
  }
})

test('on a phone the drawer leads to the other pages and closes behind', async ({ signIn }) => {
  const page = await signIn('amy', phone)
  await page.getByRole('button', { name: 'Menu' }).tap()
  const favorites = page.getByRole('link', { name: 'Favorites' })
  await favorites.tap()
  await expect(page).toHaveTitle('Favorites | Pruffo')
  await expect(favorites).toBeHidden()
  await page.getByRole('button', { name: 'Home' }).tap()
  await expect(page).toHaveTitle('Timeline | Pruffo')

  await page.getByRole('button', { name: 'Menu' }).tap()
  await page.getByRole('button', { name: 'Search' }).tap()
  await page.getByRole('dialog').getByRole('searchbox').fill('tea')
  await page.keyboard.press('Enter')
  await expect(page).toHaveTitle(/^Search: tea/)
  // The focus returns to the button that opened the drawer, although the search came in between.
  await expect(page.getByRole('button', { name: 'Menu' })).toBeFocused()
})

test('a visitor who has scrolled still reaches the menu and the page\'s tabs', async ({ instance, visit }) => {
  instance.addUser({ username: 'bob' })
  for (let i = 1; i <= 10; i++)
    instance.addNote({ by: 'bob', text: `note ${i}` })
  const page = await visit({ ...phone, path: '/@bob' })
  // The first note is the furthest down. `exact` is needed because `note 1` is also part of `note
  // 10`.
  await page.getByText('note 1', { exact: true }).scrollIntoViewIfNeeded()
  await page.getByRole('tab', { name: 'Overview' }).tap()
  await page.getByRole('button', { name: 'Menu' }).first().tap()
  await page.getByRole('button', { name: 'Sign Up' }).tap()
  await expect(page.getByLabel('Username')).toBeVisible()
})

test('widgets are added, set and removed, and stay so after a reload', async ({ signIn }) => {
  const page = await signIn('amy')
  await page.getByRole('button', { name: 'Edit widgets' }).click()
  await page.getByRole('combobox').selectOption('Sticky pruffs')
  await page.getByRole('button', { name: 'Add' }).click()
  await page.locator('.item', { hasText: 'Trending' }).getByRole('button', { name: 'Delete' }).click()
  await page.getByRole('button', { name: 'Done' }).click()
  await page.getByRole('textbox', { name: 'Sticky pruffs' }).fill('buy milk')
  // The memo also has a Save button, but nobody clicks it here: the typed text has to last without
  // it.
  await page.reload()
  await expect(page.getByRole('textbox', { name: 'Sticky pruffs' })).toHaveValue('buy milk')
  await expect(page.getByText('Trending', { exact: true })).toBeHidden()
})

test('widgets are sorted by dragging and set in a form', async ({ signIn }) => {
  const page = await signIn('amy')
  // Matches both widgets in the order of the page, so `first()` tells which one is on top.
  const titles = page.locator('.ovw-notifications, .ovw-trends')
  await expect(titles).toHaveCount(2)
  await page.getByRole('button', { name: 'Edit widgets' }).click()
  await page.locator('.handle', { hasText: 'Trending' }).first().dragTo(page.locator('.handle', { hasText: 'Notifications' }).first())
  await expect(titles.first()).toHaveClass(/ovw-trends/)
  const grip = page.locator('.item', { hasText: 'Trending' }).getByRole('button', { name: 'Drag' })
  await grip.press('ArrowDown')
  await expect(titles.first()).toHaveClass(/ovw-notifications/)
  // Moving the item must not take the focus from its grip, since the next key goes to whatever has
  // the focus.
  await expect(grip).toBeFocused()
  await page.keyboard.press('ArrowUp')
  await expect(titles.first()).toHaveClass(/ovw-trends/)
  await page.locator('.item', { hasText: 'Trending' }).getByRole('button', { name: 'Settings' }).click()
  await page.getByRole('dialog').getByText('Show the header').click()
  await page.getByRole('dialog').getByRole('button', { name: 'OK' }).click()
  await page.reload()
  // Both the order and the header that was switched off have to outlast the reload.
  await expect(titles.first()).toHaveClass(/ovw-trends/)
  await expect(titles.first().getByText('Trending', { exact: true })).toBeHidden()
})

test('two browsers of one account end with the same memo, however fast they write', async ({ instance, signIn }) => {
  const { user } = instance.addUser({ username: 'amy' })
  // The key contains the user's id, so amy has to exist before she signs in. Both browsers get the
  // same widget with the same id, and thus write to one memo.
  const stored = { [`panvex::base::${user.id}`]: { widgets: [{ name: 'memo', id: 'm', place: null, data: {} }] } }
  const pages = [await signIn('amy', { stored }), await signIn('amy', { stored })]
  const memos = pages.map(page => page.getByRole('textbox', { name: 'Sticky pruffs' }))
  for (let round = 0; round < 5; round++) {
    await Promise.all(memos.map((memo, index) => memo.fill(`round ${round} of ${index}`)))
    // `dispatchEvent` doesn't wait until the button can be clicked as `click` does, so the two
    // saves come as close together as possible.
    await Promise.all(pages.map(page => page.getByRole('button', { name: 'Save' }).dispatchEvent('click')))
  }
  // Which text wins is left open. A set of size 1 means that both browsers show the same.
  await expect.poll(async () => new Set(await Promise.all(memos.map(memo => memo.inputValue()))).size).toBe(1)
})

test('a page in a window keeps its own way back, and returns to the main page', async ({ instance, signIn }) => {
  instance.addUser({ username: 'bob' })
  instance.addNote({ by: 'bob', text: 'hello from bob' })
  const page = await signIn('amy', { path: '/@bob' })
  await page.getByRole('link', { name: 'Notifications' }).click({ modifiers: ['Shift'] })
  // The dialog in the page, not the browser's own `window`. The main page keeps its title while it
  // is open.
  const window = page.getByRole('dialog')
  await expect(window).toContainText('No notifications')
  await expect(page).toHaveTitle(/@bob/)
  await window.getByRole('button', { name: 'Show in page' }).click()
  await expect(page).toHaveTitle('Notifications | Pruffo')
  await expect(window).toBeHidden()
})

test('a notification that arrives is shown and marked as read', async ({ instance, signIn }) => {
  const page = await signIn('amy')
  // The page has to stand before bob writes. Otherwise the note could be there from the start, and
  // nothing would arrive.
  await page.getByText('Trending', { exact: true }).waitFor()
  instance.addUser({ username: 'bob' })
  instance.addNote({ by: 'bob', text: 'hello @amy' })
  await expect(page.locator('.toast')).toContainText('hello')
  await expect.poll(() => instance.frames.some(({ type }) => type === 'readNotification')).toBe(true)
})

test('a tall widget column shows its end on the way down and its beginning on the way up', async ({ instance, signIn }) => {
  // Ten notes of twenty lines give the page a long way to scroll in a window that is only 300
  // high.
  for (let i = 1; i <= 10; i++)
    instance.addNote({ by: instance.addUser({ username: `user${i}` }).user.username, text: 'word\n'.repeat(20) })
  const page = await signIn('amy', { viewport: { width: 1280, height: 300 } })
  // Notes and widgets both have to be there before the wheel turns, as they decide how far it can
  // go.
  await expect(page.getByText('word').first()).toBeVisible()
  await expect(page.getByText('Nothing is trending right now')).toBeVisible()
  const top = () => page.locator('.ovw-notifications').boundingBox().then(box => box!.y)
  await page.mouse.move(600, 200)
  await page.mouse.wheel(0, 2000)
  await expect(page.getByRole('button', { name: 'Edit widgets' })).toBeInViewport()
  // `top` is measured from the edge of the window, so a negative value means that the column's
  // beginning has gone out above it.
  await expect.poll(top).toBeLessThan(0)
  // Goes back by half of what was scrolled down. The beginning must show up already then, not only
  // at the top of the page.
  await page.mouse.wheel(0, -1000)
  await expect.poll(top).toBeGreaterThan(0)
  await page.evaluate(() => window.scroll(0, 0))
  await page.setViewportSize({ width: 1280, height: 900 })
  // At the top of a window that is now higher, the column stands 16 pixels below the edge, give or
  // take less than 2.
  await expect.poll(async () => Math.abs(await top() - 16)).toBeLessThan(2)
})
