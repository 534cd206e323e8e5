import type { Page } from '@playwright/test'
import { readFileSync } from 'node:fs'
import { expect, test } from './fixture'

const axe = readFileSync(new URL('../node_modules/axe-core/axe.min.js', import.meta.url), 'utf8')

/** What people who see little, or use no mouse, would stumble over. */
async function seriousFindings(page: Page): Promise<string[]> {
  await page.evaluate(axe)
  return page.evaluate(async () => {
    // A hashtag within a text is known by its sign.
    const { violations } = await (window as any).axe.run({ exclude: [['.hashtag']] }, {
      resultTypes: ['violations'],
      // Colours are the theme's, and people choose among many.
      rules: { 'color-contrast': { enabled: false } },
    })
    return violations
      .filter(({ id, impact }: any) => ['serious', 'critical'].includes(impact) || ['heading-order', 'landmark-one-main', 'page-has-heading-one'].includes(id))
      .flatMap(({ id, nodes }: any) => nodes.map(({ html, failureSummary }: any) => `${id}: ${html.slice(0, 200)} ${failureSummary}`))
  })
}

test.describe('with the sample people', () => {
  test.use({ instanceOptions: { sample: true } })

  // One of each kind.
  for (const [kind, paths] of Object.entries({
    'to read': ['/', '/@mira', '/my/notifications', '/explore', '/search', '/announcements', '/about', '/instance-info/far.example'],
    'with people\'s things': ['/my/drive', '/my/messaging', '/my/messaging/noor', '/my/lists', '/my/antennas/create', '/channels', '/gallery', '/pages', '/pages/new'],
    'to set something': ['/settings/general', '/settings/security', '/settings/plugin', '/registry', '/scratchpad', '/theme-editor', '/api-console'],
    'of the staff': ['/admin/overview', '/admin/settings', '/admin/files', '/admin/emojis', '/admin/queue', '/admin/abuses'],
    'that cover the rest': ['/quib-creator', '/pruffstack', '/golive/'],
  })) {
    test(`pages ${kind} are made for everybody`, async ({ signIn }) => {
      const mira = await signIn('mira')
      for (const path of paths) {
        await mira.goto(path)
        await expect(mira.locator('main').getByRole('status')).toHaveCount(0)
        await expect(mira.locator('h1').first()).toBeAttached()
        expect.soft(await seriousFindings(mira), path).toEqual([])
      }
    })
  }

  test('notes, menus and layouts are made for everybody', async ({ instance, signIn, visit }) => {
    const amy = await signIn('amy')
    const [note] = instance.world.db.notes
    await amy.goto('/my/drive')
    await amy.locator('main').click({ button: 'right', position: { x: 300, y: 500 } })
    await expect(amy.getByRole('menuitemcheckbox')).toBeVisible()
    expect.soft(await seriousFindings(amy), 'a menu').toEqual([])
    await amy.goto(`/notes/${note!.id}`)
    await expect(amy.getByRole('article').first()).toBeVisible()
    expect.soft(await seriousFindings(amy), 'a note').toEqual([])
    await amy.setViewportSize({ width: 390, height: 800 })
    await amy.goto('/@amy')
    await expect(amy.locator('.profile')).toBeVisible()
    expect.soft(await seriousFindings(amy), 'on a phone').toEqual([])
    const visitor = await visit({ path: `/notes/${note!.id}`, viewport: { width: 1400, height: 900 } })
    await expect(visitor.getByRole('article').first()).toBeVisible()
    expect.soft(await seriousFindings(visitor), 'a visitor\'s').toEqual([])
    for (const ui of ['deck', 'classic']) {
      const noor = await signIn('noor', { stored: { ui }, viewport: { width: 1500, height: 900 } })
      await expect(noor.locator('h1').first()).toBeAttached()
      expect.soft(await seriousFindings(noor), ui).toEqual([])
    }
  })
})

test('Hebrew reads from the right in an English client, and leaves what stands beside it alone', async ({ instance, signIn }) => {
  instance.addUser({ username: 'dana', name: 'דנה' })
  instance.addNote({ by: 'dana', text: 'כתבתי עם **TypeScript** היום!' })
  const amy = await signIn('amy')
  const text = amy.getByText('כתבתי עם')
  const places = await text.evaluate((element) => {
    const range = document.createRange()
    const words = [element.firstChild!, element.querySelector('b, strong')!, element.lastChild!]
    return words.map((word) => {
      range.selectNodeContents(word)
      return range.getBoundingClientRect().x
    })
  })
  expect(places).toEqual(places.toSorted((a, b) => b - a))
  const [name, time] = await Promise.all([amy.getByRole('article').getByText('דנה'), amy.getByRole('article').locator('time')].map(part => part.first().boundingBox()))
  expect(name!.x).toBeLessThan(time!.x)
})

test('the focus is where people go on to write, and what was suggested can be undone', async ({ instance, signIn }) => {
  instance.addUser({ username: 'theo' })
  const page = await signIn('amy')
  await page.getByRole('button', { name: 'Pruff', exact: true }).first().click()
  const form = page.getByRole('dialog')
  const text = form.locator('textarea')
  await text.pressSequentially('Hello @th')
  await page.getByRole('option').filter({ hasText: '@theo' }).click()
  await expect(text).toHaveValue('Hello @theo ')
  await text.press('Control+z')
  await expect(text).toHaveValue('Hello @th')

  await form.getByRole('button', { name: 'Hide content' }).click()
  await expect(form.getByPlaceholder('Content warning')).toBeFocused()
  await form.getByRole('button', { name: 'Poll' }).click()
  await expect(form.getByPlaceholder('Choice 1')).toBeFocused()
  await page.keyboard.press('Escape')

  await page.goto('/@theo')
  await page.locator('main').getByRole('button', { name: 'Menu' }).first().click()
  await page.getByRole('menuitem', { name: 'Report' }).click()
  await expect(page.getByRole('dialog').getByRole('textbox')).toBeFocused()

  await page.goto('/my/clips')
  await page.getByRole('button', { name: 'Add' }).click()
  await expect(page.getByRole('dialog').getByLabel('Name')).toBeFocused()
})
