import { expect, test } from './fixture'

test.use({ instanceOptions: { sample: true } })

test('the instance\'s ads show in their places, and people say which they want to see less, or that they want none', async ({ instance, signIn }) => {
  const post = `/gallery/${[...instance.world.db.galleryPosts][0]!.id}`
  const page = await signIn('mira')
  // A slot draws once, from what is known of the instance by then.
  await page.waitForFunction(() => localStorage.instance?.includes('boats'))
  await page.goto(post)
  const picture = page.getByRole('img', { name: 'Ads' })
  const seen = await picture.getAttribute('src')
  expect(seen).toMatch(/boats|concert/)
  const other = seen!.includes('boats') ? /concert/ : /boats/
  const openMenu = () => page.getByRole('button', { name: 'About', exact: true }).click()
  const showLess = page.getByRole('button', { name: 'Show this ad less often' })

  await openMenu()
  await showLess.click()
  await expect(picture).toHaveAttribute('src', other)
  await page.reload()
  await expect(picture).toHaveAttribute('src', other)
  await openMenu()
  await showLess.click()
  // One of them shows all the same, as there is no other left.
  await openMenu()
  await expect(page.getByText('Ads by')).toBeVisible()
  await expect(showLess).toBeHidden()

  await page.goto('/settings/general')
  await page.getByText('Show ads').click()
  await page.getByRole('button', { name: 'OK' }).click()
  await page.goto(post)
  await expect(page.getByRole('button', { name: 'Share with pruff' })).toBeVisible()
  await expect(picture).toBeHidden()
})

test('the staff sees an ad as it will be, and an address that isn\'t one leads nowhere', async ({ instance, signIn }) => {
  instance.addUser({ username: 'staff', isModerator: true })
  const page = await signIn('staff', { path: '/admin/ads' })
  await page.getByRole('button', { name: 'Add' }).click()
  const ad = page.locator('section').filter({ has: page.getByRole('textbox', { name: 'Memo' }) }).first()
  const picture = ad.getByRole('img', { name: 'Ads' })
  await ad.getByRole('textbox', { name: 'URL' }).first().fill(`${instance.url}/explore`)
  await ad.getByRole('textbox', { name: 'Image URL' }).fill(`${instance.url}/sample/sea.webp`)
  await expect(ad.getByRole('link')).toHaveAttribute('href', `${instance.url}/explore`)
  await expect(picture).toHaveCSS('height', '200px')
  await ad.getByRole('radio', { name: 'horizontal', exact: true }).press('Space')
  await expect(picture).toHaveCSS('height', '80px')

  await ad.getByRole('textbox', { name: 'URL' }).first().fill('javascript:alert(1)')
  await expect(picture).toBeVisible()
  await expect(ad.getByRole('link')).toHaveCount(0)
  await ad.getByRole('textbox', { name: 'Image URL' }).fill('javascript:alert(1)')
  await expect(picture).toHaveCount(0)
})
