/*
 * Checks the classic layout in the browser: its navigation as a side or top bar, the full view of
 * a page, settings in a dialog, and widgets on both sides. The first test gets there through the
 * settings page, while the others put `ui: 'classic'` into the browser's storage, which the app
 * reads when a page loads. Window width decides what is on offer, so tests run at 1280 pixels
 * unless they set another size themselves.
 */
import { expect, test } from './fixture'

test.use({ viewport: { width: 1280, height: 800 } })

test('people choose the classic layout and how it shows the navigation, until the window is too narrow', async ({ signIn }) => {
  const page = await signIn('amy', { path: '/settings/general' })
  const choose = async (group: string, name: string) => {
    await page.getByRole('radiogroup', { name: group }).getByRole('radio', { name, exact: true }).press('Space')
    // The choice takes effect only once this question is answered, so the caller may look at the
    // layout right after `choose` returns.
    await page.getByRole('button', { name: 'OK' }).click()
  }
  await choose('Change the layout', 'Classic')
  const navigation = page.getByRole('navigation', { name: 'Menu' })
  await expect(navigation).toHaveCSS('width', '78px')
  await choose('Display', 'Top')
  await expect(navigation).toHaveCSS('height', '60px')
  await navigation.getByRole('button', { name: 'More!' }).hover()
  await expect(page.getByRole('tooltip')).toHaveText('More!')

  // The page's own header stays below the bar.
  await page.evaluate(() => window.scroll(0, 300))
  // A header at y 0 would lie under the bar, which was just measured to be 60 high.
  await expect.poll(async () => (await page.getByRole('banner').or(page.locator('.pageHeader')).first().boundingBox())?.y).toBe(60)

  await page.setViewportSize({ width: 1000, height: 800 })
  // Classic was chosen at 1280 pixels. Loading anew at 1000 makes the app decide again, with the
  // stored choice still there.
  await page.reload()
  await expect(page.getByRole('radio', { name: 'Desktop' }).first()).toBeChecked()
  await expect(page.getByRole('radio', { name: 'Classic' })).toHaveCount(0)
  // No other layout has a bar at the top.
  await page.goto('/settings/navbar')
  await expect(page.getByRole('radio', { name: 'Side', exact: true })).toBeChecked()
})

test('a page takes the whole window, and gives it back', async ({ instance, signIn }) => {
  instance.addUser({ username: 'bob' })
  instance.addNote({ by: 'bob', text: 'hello' })
  const page = await signIn('amy', { stored: { ui: 'classic' } })
  const main = page.getByRole('main')
  await expect(main).toHaveCSS('width', '750px')
  await main.getByText('hello').waitFor()
  // The position counts from the top left corner of `main`, so it stays valid when `main` widens,
  // as long as `main` is more than 700 pixels high.
  const openMenu = () => main.click({ button: 'right', position: { x: 10, y: 700 } })
  await openMenu()
  await page.getByRole('menuitem', { name: 'Full view' }).click()
  await expect(page.getByRole('navigation')).toHaveCount(0)
  expect((await main.boundingBox())!.width).toBeGreaterThan(1200)
  await openMenu()
  await page.getByRole('menuitem', { name: 'Exit full view' }).click()
  await expect(page.getByRole('navigation')).toBeVisible()
})

test('where there is room, the settings open in a window of their own', async ({ signIn }) => {
  const page = await signIn('amy', { stored: { ui: 'classic' }, viewport: { width: 1500, height: 800 } })
  await page.getByRole('navigation').getByRole('link', { name: 'Settings' }).click()
  await expect(page.getByRole('dialog', { name: 'Settings' }).getByRole('textbox', { name: 'Name' })).toBeVisible()
})

test('the widgets of the other layout stand on the right', async ({ signIn }) => {
  const page = await signIn('amy')
  const widgets = page.getByRole('complementary', { name: 'Widgets' })
  await expect(widgets).toContainText(/Notifications.*Trending/s)
  await page.evaluate(() => localStorage.setItem('ui', 'classic'))
  await page.reload()
  // The widgets' text would match in the former layout too, so this width has to prove first that
  // the classic one is showing.
  await expect(page.getByRole('main')).toHaveCSS('width', '750px')
  await expect(widgets).toContainText(/Notifications.*Trending/s)
})

test('the widgets on either side are kept apart', async ({ signIn }) => {
  const page = await signIn('amy', { stored: { ui: 'classic' }, preferences: { menuDisplay: 'top' } })
  // If there were one sidebar for both, first and last would be the same element, and the final
  // expectation would fail on 'Activity'.
  const [left, right] = [page.getByRole('complementary').first(), page.getByRole('complementary').last()]
  await left.getByRole('button', { name: 'Edit widgets' }).click()
  for (const name of ['Sticky pruffs', 'Activity']) {
    await left.getByRole('combobox').selectOption(name)
    await left.getByRole('button', { name: 'Add' }).click()
  }
  // A new widget goes on top, so the list is now Activity, Sticky pruffs. Moving the first one
  // down gives the order expected after the reload.
  await left.getByRole('button', { name: 'Drag, or press' }).first().press('ArrowDown')
  await left.getByRole('button', { name: 'Done' }).click()
  await page.reload()
  await expect(left).toContainText(/Sticky pruffs.*Activity/s)
  await expect(right).toContainText(/Notifications.*Trending/s)
  await expect(right).not.toContainText('Activity')
})

test('beside a long page the widgets stay below the bar', async ({ signIn }) => {
  const page = await signIn('amy', { stored: { ui: 'classic' }, preferences: { menuDisplay: 'top' }, path: '/settings/general' })
  // Until the settings are there, the page may be too short to scroll by 600.
  await expect(page.getByRole('radio', { name: 'Desktop' }).first()).toBeVisible()
  await page.evaluate(() => window.scroll(0, 600))
  const widgets = page.getByRole('complementary').first()
  await expect.poll(async () => (await widgets.boundingBox())!.y).toBeGreaterThanOrEqual(60)
})
