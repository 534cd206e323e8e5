/*
 * Plays the game in a browser by key presses and taps. The first test follows one game from its
 * menu to the leaderboard, stopping the page's clock on the way to tell the player's moves from
 * the piece's own fall. The second measures whether board and controls fit a low, wide touch
 * screen.
 */
import { expect, test } from './fixture'

test('a game is played by keys, takes none from a dialog, and its score reaches the leaderboard', async ({ instance, signIn }) => {
  const page = await signIn('amy')
  // Installed before the game opens, so that the game's timers run on the clock that is paused and
  // resumed later.
  await page.clock.install()
  // The game has no other door. The first press opens a menu.
  await page.locator('nav .instance').click({ clickCount: 5 })
  await expect(page.getByRole('menu')).toBeHidden()
  await page.getByRole('button', { name: 'Play' }).click()
  const board = page.getByRole('img', { name: 'Pruffstack' })
  const picture = () => board.evaluate((canvas: HTMLCanvasElement) => canvas.toDataURL())

  // The form opens over the running game. Space, letters and Enter must all reach its text, though
  // Enter drops pieces later on.
  await page.keyboard.press('n')
  const postForm = page.getByRole('dialog').getByRole('textbox').first()
  await postForm.fill('c c')
  await page.keyboard.press('Enter')
  await expect(postForm).toHaveValue('c c\n')
  await page.keyboard.press('Escape')
  await expect(page.getByRole('dialog')).toBeHidden()

  // While time stands still the piece doesn't fall by itself.
  await page.clock.pauseAt(Date.now() + 60_000)
  // Two equal pictures show that the board stands still, so the change after ArrowLeft comes from
  // the key.
  const before = await picture()
  expect(await picture()).toBe(before)
  await page.keyboard.press('ArrowLeft')
  expect(await picture()).not.toBe(before)
  await page.clock.resume()
  const over = page.getByRole('alertdialog')
  // isVisible answers at once without waiting; 40 bounds the loop should the game never end.
  for (let drops = 0; drops < 40 && !await over.isVisible(); drops++)
    await page.keyboard.press('Enter')
  await expect(over).toContainText('Game Over!')

  // Exactly one request: the score must not be sent twice.
  await expect.poll(() => instance.requests.filter(({ endpoint }) => endpoint === 'pruffstack/submit-score')).toHaveLength(1)
  await page.getByRole('dialog').getByText('Your rank: #1').waitFor()
  await page.getByRole('button', { name: 'Got it!' }).click()
  await page.getByRole('button', { name: 'Return to Menu' }).click()
  await page.getByRole('button', { name: 'Leaderboard' }).click()
  await expect(page.getByRole('dialog').getByRole('listitem')).toHaveCount(1)
})

test('on a phone held sideways the whole game is in view', async ({ signIn }) => {
  const page = await signIn('amy', { path: '/pruffstack', hasTouch: true, isMobile: true, viewport: { width: 667, height: 375 } })
  await page.getByRole('button', { name: 'Play' }).tap()
  const parts = [page.getByRole('img', { name: 'Pruffstack' }), page.getByText('Score'), ...['Left', 'Hold', 'Drop'].map(name => page.getByRole('button', { name, exact: true }))]
  for (const part of parts)
    await expect(part).toBeInViewport({ ratio: 1 })
  // Nor does the header cover any of it.
  expect(await page.evaluate(() => window.scrollY)).toBe(0)
})
