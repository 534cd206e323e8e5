/*
 * Takes one chart through a failed load, a retry, a hover and a change of colour scheme.
 */
import { expect, test } from './fixture'

test('a chart comes after a second try, tells its figures, and takes them away though its colours have changed', async ({ instance, signIn }) => {
  instance.fail('charts/user/notes')
  const page = await signIn('amy', { path: '/@amy' })
  await page.getByRole('button', { name: 'Retry' }).click()
  const chart = page.locator('canvas').last()
  await chart.hover()
  const figures = page.getByText('Replies: 0')
  await expect(figures).toBeVisible()
  // The scheme changes while the figures are showing, so the redrawn chart must still hide them.
  await page.emulateMedia({ colorScheme: 'dark' })
  await expect(page.locator('html')).toHaveCSS('color-scheme', 'dark')
  await page.mouse.move(0, 0)
  await expect(figures).toBeHidden()
})
