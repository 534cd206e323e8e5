import { expect, test } from './fixture'

test('opens a link above its note, and Back leads where it would have led before', async ({ instance, signIn }) => {
  // The loopback address has another name, and so the page is one from outside.
  const address = `${instance.url.replace('localhost', '127.0.0.1')}/sample/player.html`
  instance.addUser({ username: 'bob' })
  const { id } = instance.addNote({ by: 'bob', text: `Look: ${address}` })

  const amy = await signIn('amy', { path: '/ofm-cheat-sheet' })
  await amy.goto(`/notes/${id}`)

  const link = amy.getByRole('link', { name: /player\.html/ }).first()
  const browser = amy.getByRole('dialog', { name: /^127\.0\.0\.1/ })
  await link.click()
  await amy.getByRole('dialog').getByRole('button', { name: 'Cancel' }).click()
  await expect(browser).toHaveCount(0)

  const open = async () => {
    await link.click()
    await amy.getByRole('dialog').getByRole('button', { name: 'OK' }).click()
    await expect(browser.frameLocator('iframe').locator('body')).toBeVisible()
    await expect(browser.getByText('Look:')).toBeVisible()
  }

  await open()
  await amy.goBack()
  await expect(browser).toHaveCount(0)
  await expect(amy).toHaveURL(`/notes/${id}`)

  await open()
  await browser.getByRole('button', { name: 'Leave' }).click()
  await expect(browser).toHaveCount(0)
  await amy.goBack()
  await expect(amy).toHaveURL('/ofm-cheat-sheet')
})
