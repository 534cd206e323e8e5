/*
 * Walks gallery posts through their life in a browser. The first test puts two drive files
 * straight into the instance's records, then publishes, likes, changes and deletes one post
 * through the page, so each step needs the post as the step before left it. The second creates its
 * posts by API calls and looks at them without signing in.
 */
import { samplePictures } from '../instance/drive/samplePictures'
import { expect, test } from './fixture'

test('pictures are published, liked, changed and deleted, and every list knows', async ({ instance, signIn }) => {
  const { user: { id: userId } } = instance.addUser({ username: 'amy' })
  // dawn becomes file0 and night file1; the check of the stored post relies on these ids.
  for (const [index, name] of ['dawn', 'night'].entries())
    instance.world.db.files.add({ ...samplePictures[name]!.file, id: `file${index}`, userId, createdAt: new Date().toISOString() })
  const amy = await signIn('amy', { path: '/gallery' })
  await amy.getByRole('tab', { name: 'My Gallery' }).click()
  await amy.getByRole('link', { name: 'Create new gallery post' }).click()

  await amy.getByRole('textbox', { name: 'Title' }).fill('Ridges')
  await amy.getByRole('button', { name: 'Publish' }).click()
  await amy.getByRole('dialog').filter({ hasText: 'Please attach a picture.' }).getByRole('button', { name: 'Got it!' }).click()
  const attach = async (...names: string[]) => {
    await amy.getByRole('button', { name: 'Attach files' }).click()
    await amy.getByRole('menuitem', { name: 'From Drive' }).click()
    const dialog = amy.getByRole('dialog')
    for (const name of names)
      await dialog.getByText(name).click()
    await dialog.getByRole('button', { name: 'OK' }).click()
  }
  await attach('dawn.webp')
  // dawn.webp is chosen a second time and must not be listed twice: dawn and night less one leaves
  // the single Delete button expected below, while a duplicate would leave two.
  await attach('dawn.webp', 'night.webp')
  await amy.getByRole('button', { name: 'Delete: dawn.webp' }).first().click()
  await expect(amy.getByRole('button', { name: /^Delete: / })).toHaveCount(1)
  await amy.getByRole('button', { name: 'Publish' }).click()
  await expect(amy.getByRole('heading', { name: 'Ridges' }).first()).toBeVisible()
  expect([...instance.world.db.galleryPosts]).toMatchObject([{ title: 'Ridges', fileIds: ['file1'] }])

  // Without exact, 'Like' would also match 'Remove like'.
  await amy.getByRole('button', { name: 'Like', exact: true }).click()
  const unlike = amy.getByRole('button', { name: 'Remove like' })
  await expect(unlike).toHaveText('1')
  // The refused unlike has to leave the count at 1 once its message is dismissed.
  instance.fail('gallery/posts/unlike', { message: 'Not now' })
  await unlike.click()
  await amy.getByRole('dialog').filter({ hasText: 'Not now' }).getByRole('button', { name: 'Got it!' }).click()
  await expect(unlike).toHaveText('1')

  await amy.getByRole('button', { name: 'Edit' }).first().click()
  await amy.getByRole('textbox', { name: 'Title' }).fill('High ridges')
  await amy.getByRole('button', { name: 'Save' }).click()
  await expect(amy.getByRole('heading', { name: 'High ridges' }).first()).toBeVisible()
  await amy.getByRole('button', { name: 'Edit' }).first().click()
  await amy.getByRole('button', { name: 'Delete', exact: true }).click()
  await amy.getByRole('dialog').getByRole('button', { name: 'OK' }).click()
  await expect(amy).toHaveURL(/\/gallery$/)
  // Waits until the list is drawn, since toBeHidden would also pass on a page still empty. The
  // pattern ignores case and so covers both the old and the new title.
  await expect(amy.getByRole('link', { name: 'Create new gallery post' })).toBeVisible()
  await expect(amy.getByRole('link', { name: /ridges/i })).toBeHidden()
})

test('visitors look at the gallery, and are asked to sign in to like something', async ({ instance, visit }) => {
  const { user: { id: userId } } = instance.addUser({ username: 'amy' })
  instance.world.db.files.add({ ...samplePictures.dawn!.file, id: 'file', userId, createdAt: new Date().toISOString() })
  // The title must appear literally, tags included, whereas the description's asterisks turn into
  // formatting.
  const post = { title: '<b>Dawn</b>', description: 'With **mist**', fileIds: ['file'], isSensitive: false }
  await instance.act('amy', 'gallery/posts/create', post)
  await instance.act('amy', 'gallery/posts/create', { ...post, title: 'Covered', isSensitive: true })
  const page = await visit({ path: '/@amy/gallery' })
  await expect(page.getByRole('link', { name: 'Covered' }).locator('img[src*="dawn"]')).toHaveCount(0)
  await page.getByRole('link', { name: '<b>Dawn</b>' }).click()
  await expect(page.getByText('With mist')).toBeVisible()
  await page.getByRole('button', { name: 'Like', exact: true }).click()
  await expect(page.getByRole('dialog')).toBeVisible()
})
