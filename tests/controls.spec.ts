/*
 * Works through the text field, switch, radio buttons, menu and form of the sample page by key
 * presses. The steps share one page, and several rely on where the one before left the focus.
 */
import { expect, test } from './fixture'

test('the sample page works with the keyboard alone', async ({ visit }) => {
  const page = await visit({ path: '/preview' })
  await page.getByLabel('Text', { exact: true }).focus()
  await page.keyboard.type('Typed.')
  await page.keyboard.press('Tab')
  // The switch starts out on, and both keys have to toggle it: Enter turns it off, Space on again.
  await page.keyboard.press('Enter')
  await expect(page.getByText('Switch is now off')).toBeVisible()
  await page.keyboard.press('Space')
  await expect(page.getByText('Switch is now on')).toBeVisible()

  await page.keyboard.press('Tab')
  // Reaching the group by Tab mustn't choose anything yet; the arrow key does that.
  await expect(page.getByRole('radio', { checked: true })).toHaveCount(0)
  await page.keyboard.press('ArrowRight')
  await expect(page.getByRole('radio', { name: 'Mastodon' })).toBeChecked()

  await page.getByRole('button', { name: 'Open menu' }).focus()
  await page.keyboard.press('Enter')
  await expect(page.getByRole('menuitem', { name: 'Create some apples' })).toBeFocused()
  await page.keyboard.press('Escape')
  await expect(page.getByRole('menu')).toHaveCount(0)
  await expect(page.getByRole('button', { name: 'Open menu' })).toBeFocused()

  await page.getByRole('button', { name: 'Open form' }).press('Enter')
  await expect(page.getByLabel('This is a number property')).toHaveValue('300')
  await page.keyboard.press('Escape')
  await expect(page.getByRole('dialog')).toHaveCount(0)
  // The text from the first step is still there, so nothing since has reloaded the page or emptied
  // the field.
  await expect(page.getByLabel('Text', { exact: true })).toHaveValue('Typed.')
})
