import { expect, test } from './fixture'

test('notes are read, entered and left with the keys, and a page gives back the place on it', async ({ instance, signIn }) => {
  instance.addUser({ username: 'ben' })
  for (const text of ['seventh', 'sixth', 'fifth', 'fourth', 'third', 'second', 'first'])
    instance.addNote({ by: 'ben', text })
  const page = await signIn('amy', { path: '/@ben' })
  const card = (text: string) => page.locator('[data-note-id]', { hasText: new RegExp(`${text}(?!\\()`) })
  const { keyboard } = page

  await card('first').getByRole('button', { name: 'Reply' }).focus()
  await keyboard.press('Tab')
  await expect(card('first').getByRole('button', { name: 'Echo' })).toBeFocused()
  await keyboard.press('j')
  await expect(card('second')).toBeFocused()
  await keyboard.press('Tab')
  await expect(card('third')).toBeFocused()

  await keyboard.press('Enter')
  await expect(page).toHaveURL(/\/pruffs\//)
  await expect(page.getByRole('main')).toBeFocused()
  await expect(page.getByRole('status').getByText('Pruff', { exact: true })).toBeAttached()
  await page.goBack()
  await expect(card('third')).toBeFocused()

  for (const text of ['fourth', 'fifth', 'sixth', 'seventh']) {
    await keyboard.press('j')
    await expect(card(text)).toBeFocused()
  }
  await keyboard.press('Shift+Tab')
  await expect(card('sixth')).toBeFocused()
})

test('what takes the place of a pressed button gets its focus', async ({ instance, signIn }) => {
  instance.addUser({ username: 'ben' })
  instance.addNote({ by: 'ben', text: 'hello' })
  const page = await signIn('amy', { path: '/@ben' })
  await page.getByRole('button', { name: 'Like' }).press('Enter')
  await expect(page.getByRole('button', { name: 'Take back reaction' })).toBeFocused()
  await page.keyboard.press('Enter')
  await expect(page.getByRole('button', { name: 'Like' })).toBeFocused()
})
