import { expect, test } from './fixture'

test('what is typed into the cheat sheet shows at once, whatever it is', async ({ visit }) => {
  const page = await visit({ path: '/ofm-cheat-sheet', preferences: { animatedOfm: false } })
  const bold = page.locator('section', { has: page.getByRole('heading', { name: 'Bold', exact: true }) })
  const result = bold.locator('.markup')
  const write = (text: string) => bold.getByRole('textbox').fill(text)

  await write('```js\nconst a = "<img src=x onerror=alert(1)>"\n```\n\\(x^2\\)')
  await expect(result.locator('.token.keyword')).toHaveText('const')
  await expect(result.locator('.katex')).toBeVisible()
  await expect(result.locator('img')).toHaveCount(0)

  await write('\\(x^2\\)')
  await write('\\[x^2\\]')
  await expect(result.locator('.katex-display')).toBeVisible()

  // Laid out as a formula, it would bring the browser down.
  const deepFormula = `${'\\sqrt{'.repeat(200)}a${'}'.repeat(200)}`
  await write(`\\(${deepFormula}\\)`)
  await expect(result).toHaveText(deepFormula)

  await write('$[x2 ['.repeat(2000))
  await expect(result).toContainText('$[x2 [$[x2 [')
  await write('')
  await expect(result).toHaveText('')
})

test('a link shows its page, and plays it in a frame that can\'t leave the app', async ({ instance, signIn }) => {
  instance.addUser({ username: 'bob' })
  const { id } = instance.addNote({ by: 'bob', text: 'https://example.com/films/river' })
  const amy = await signIn('amy', { path: `/notes/${id}` })
  await expect(amy.getByText('A river, without commentary')).toBeVisible()
  await amy.getByRole('button', { name: 'Open video player' }).click()
  const player = amy.locator('iframe')
  await expect(player).toHaveAttribute('src', /autoplay=1/)
  await expect(player).toHaveAttribute('sandbox', /^(?!.*top-navigation)/)
  await amy.getByRole('button', { name: 'Close video player' }).click()
  await expect(amy.getByText('A river, without commentary')).toBeVisible()
})
