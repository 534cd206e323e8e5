/*
 * Puts decorations on through the settings page and asks the instance as the same user what is
 * worn now. The second test leaves the page out and sends updates straight to the API, to see what
 * the server replaces or refuses.
 */
import { expect, test } from './fixture'

test.use({ instanceOptions: { sample: true } })

test('people decorate their picture, change that and take it off again', async ({ instance, signIn }) => {
  const page = await signIn('mira', { path: '/settings/decorations' })
  const worn = async () => (await instance.act('mira', 'i', {})).avatarDecorations
  const dialog = page.getByRole('dialog')
  const places = page.getByRole('main').locator('.worn').getByRole('button')

  await page.getByRole('button', { name: 'Hats' }).click()
  for (const count of [1, 2]) {
    await page.getByRole('button', { name: /^crown/ }).last().click()
    await dialog.getByRole('button', { name: 'Save' }).click()
    await expect(page.getByRole('dialog')).toHaveCount(0)
    // One more takes all off.
    await expect(places).toHaveCount(count + 1)
  }

  // The second one is changed, so the first can show that an edit leaves its neighbour alone.
  await places.nth(1).click()
  await dialog.getByRole('slider', { name: 'Angle' }).press('ArrowLeft')
  await dialog.getByRole('switch', { name: 'Flip' }).press('Space')
  await dialog.getByRole('button', { name: 'Save' }).click()
  // One press moves the slider a step from 0 to -0.025. Polling is needed because the click
  // returns before the save is through.
  await expect.poll(worn).toMatchObject([{ angle: 0 }, { angle: -0.025, flipH: true }])
  await expect(page.getByRole('dialog')).toHaveCount(0)

  await places.first().click()
  await dialog.getByRole('button', { name: 'Delete' }).click()
  // The array must match in length too, so one entry with -0.025 proves that the unturned first
  // went.
  await expect.poll(worn).toMatchObject([{ angle: -0.025 }])
})

test('nobody wears a picture that the instance doesn\'t offer, nor too many', async ({ instance }) => {
  const { id, url } = (await instance.act('mira', 'decorations', { detail: false }))[0]!
  const wear = async (count: number, decoration: { id: string, url: string }) =>
    instance.act('mira', 'i/update', { avatarDecorations: Array.from({ length: count }, () => decoration) })
  const { avatarDecorations } = await wear(1, { id, url: 'https://evil.example/track.png' })
  expect(avatarDecorations?.[0]!.url).toBe(url)
  await expect(wear(1, { id: 'none', url })).rejects.toThrow('There is no such decoration.')
  // The decoration itself is valid, so the count of five is the reason for the refusal.
  await expect(wear(5, { id, url })).rejects.toThrow('You can wear no more decorations.')
  await expect(instance.act('noor', 'admin/deco/delete', { id })).rejects.toThrow('You are not allowed to do this.')
})
