/*
 * Types markup into the cheat sheet in a real browser and checks what comes out, then does the
 * same for the preview of a link in a note. The cheat sheet tests pick a section by its exact
 * heading, fill the textbox in it and look at the result in that same section, so each fill
 * replaces the text before it. The last test needs a note on the instance and a signed-in reader
 * instead.
 */
import { expect, test } from './fixture'

test('what is typed into the cheat sheet shows at once, whatever it is', async ({ visit }) => {
  const page = await visit({ path: '/ofm-cheat-sheet', preferences: { animatedOfm: false } })
  const bold = page.locator('section', { has: page.getByRole('heading', { name: 'Bold', exact: true }) })
  const result = bold.locator('.markup')
  const write = (text: string) => bold.getByRole('textbox').fill(text)

  // The tag stands inside a code block, so it has to come out as highlighted text. An img element
  // in the result would mean that typed text had become HTML.
  await write('```js\nconst a = "<img src=x onerror=alert(1)>"\n```\n\\(x^2\\)')
  await expect(result.locator('.token.keyword')).toHaveText('const')
  await expect(result.locator('.katex')).toBeVisible()
  await expect(result.locator('img')).toHaveCount(0)

  // Only the delimiters differ between these two texts. The inline form comes first, so the
  // display form has to replace a formula that is already drawn.
  await write('\\(x^2\\)')
  await write('\\[x^2\\]')
  await expect(result.locator('.katex-display')).toBeVisible()

  // Laid out as a formula, it would bring the browser down.
  const deepFormula = `${'\\sqrt{'.repeat(200)}a${'}'.repeat(200)}`
  // 200 nested roots are shown as their source, without the delimiters around them.
  await write(`\\(${deepFormula}\\)`)
  await expect(result).toHaveText(deepFormula)

  // 2000 openings of six characters each, 12,000 in all, and none is ever closed, so they have to
  // stay plain text.
  await write('$[x2 ['.repeat(2000))
  await expect(result).toContainText('$[x2 [$[x2 [')
  await write('')
  await expect(result).toHaveText('')
})

test('an address is cut only where it fits into no line', async ({ visit }) => {
  const page = await visit({ path: '/ofm-cheat-sheet' })
  const bold = page.locator('section', { has: page.getByRole('heading', { name: 'Bold', exact: true }) })
  await bold.getByRole('textbox').fill('Look at this: https://example.com/dawn')
  const lines = await bold.locator('.markup').evaluate((text) => {
    // A width has no effect on an inline element.
    text.style.display = 'block'
    return [250, 260, 270, 280, 290, 300, 310, 320, 330, 340].map((width) => {
      text.style.width = `${width}px`
      // An inline link has one rectangle for each line it runs over, so 1 means that it is
      // unbroken. All ten widths have to give 1 for the set to shrink to a single value.
      return text.querySelector('a')!.getClientRects().length
    })
  })
  expect(new Set(lines)).toEqual(new Set([1]))
})

test('only the first few functions of a text move, and only while somebody can see them', async ({ visit }) => {
  const page = await visit({ path: '/ofm-cheat-sheet', preferences: { animatedOfm: true }, reducedMotion: 'no-preference' })
  // Gives one section heading for each running animation, so a section with three of them is named
  // three times.
  const moving = () => page.evaluate(() => document.getAnimations()
    .filter(({ playState, effect }) => playState === 'running' && (effect as KeyframeEffect).target?.closest('.markup'))
    .map(({ effect }) => (effect as KeyframeEffect).target!.closest('section')!.querySelector('h2, h3')!.textContent!.trim()))
  const section = (name: string) => page.locator('section', { has: page.getByRole('heading', { name, exact: true }) })
  const count = async (name: string) => (await moving()).filter(moved => moved === name).length

  await section('Bold').getByRole('textbox').fill('$[rainbow a]'.repeat(249))
  await expect.poll(() => count('Bold')).toBeGreaterThan(0)
  expect(await count('Bold')).toBeLessThan(20)
  await section('Bold').getByRole('textbox').fill('$[sparkle a]'.repeat(249))
  await expect.poll(() => section('Bold').locator('svg').count()).toBeGreaterThan(0)
  // Counts elements, not animations: fewer than 20 of the 249 may sparkle.
  expect(await section('Bold').locator('.sparkle').count()).toBeLessThan(20)

  await section('Sparkle').scrollIntoViewIfNeeded()
  await expect.poll(moving).toContain('Sparkle')
  // Scrolling to another section has to stop what moves in the one left behind, and coming back
  // has to start it again.
  await expect.poll(() => count('Bold')).toBe(0)
  await section('Bold').scrollIntoViewIfNeeded()
  await expect.poll(() => count('Bold')).toBeGreaterThan(0)
  await expect.poll(() => count('Sparkle')).toBe(0)
})

test('a link shows its page, and plays it in a frame that can\'t leave the app', async ({ instance, signIn }) => {
  instance.addUser({ username: 'bob' })
  const { id } = instance.addNote({ by: 'bob', text: 'https://example.com/films/river' })
  const amy = await signIn('amy', { path: `/notes/${id}` })
  await expect(amy.getByText('A river, without commentary')).toBeVisible()
  await amy.getByRole('button', { name: 'Open video player' }).click()
  const player = amy.locator('iframe')
  await expect(player).toHaveAttribute('src', /autoplay=1/)
  // The lookahead refuses a sandbox that grants top navigation in any form, wherever it stands in
  // the list.
  await expect(player).toHaveAttribute('sandbox', /^(?!.*top-navigation)/)
  await amy.getByRole('button', { name: 'Close video player' }).click()
  await expect(amy.getByText('A river, without commentary')).toBeVisible()
})
