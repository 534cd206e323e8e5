/*
 * Checks whether pages serve people who see little, use no mouse, read from the right or hold a
 * phone. For some tests axe searches the finished page, and its findings are soft expectations, so
 * that a run goes on to the next page and reports them together. The others measure boxes, scroll
 * widths and focus after real input. A phone's keyboard is played by lowering the viewport, since
 * none opens in the test's browser.
 */
import type { Page } from '@playwright/test'
import { readFileSync } from 'node:fs'
import { expect, test } from './fixture'

/**
 * Kept as text because it's run inside the page. A new document knows nothing of it, so
 * seriousFindings() puts it in again at each call.
 */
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
    // The impact that axe assigns decides, except for three rules on headings and landmarks, which
    // count whatever their impact. Each element gets an entry of its own, with its HTML cut to 200
    // characters to keep the report readable.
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
        // This and the next expectation retry until the page has settled. axe looks only once and
        // would judge a half-built page otherwise.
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
    // A right click in an open part of the drive brings up its menu; the checkbox item shows that
    // it's there before axe runs.
    await amy.locator('main').click({ button: 'right', position: { x: 300, y: 500 } })
    await expect(amy.getByRole('menuitemcheckbox')).toBeVisible()
    expect.soft(await seriousFindings(amy), 'a menu').toEqual([])
    await amy.goto(`/notes/${note!.id}`)
    await expect(amy.getByRole('article').first()).toBeVisible()
    expect.soft(await seriousFindings(amy), 'a note').toEqual([])
    // The size changes before the navigation, so the profile starts out at a phone's width.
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
  for (const text of ['כתבתי עם **TypeScript** היום!', '**חשוב:** TypeScript 6 יצא היום', '#שלום ~~עולם~~'])
    instance.addNote({ by: 'dana', text })
  const amy = await signIn('amy')
  // Each word picks one of the three notes by its text.
  for (const word of ['כתבתי', 'חשוב', 'שלום']) {
    // Some parts are bare text nodes, which have no box of their own to ask for; a range around
    // their contents has one.
    const places = await amy.locator('.markup', { hasText: word }).evaluate((text) => {
      const range = document.createRange()
      return [...text.childNodes].map((part) => {
        range.selectNodeContents(part)
        return range.getBoundingClientRect().x
      })
    })
    // A single part would be in order whatever its direction, so there must be more.
    expect(places.length).toBeGreaterThan(1)
    // The first part to be read stands furthest right, so the left edges have to fall, as in 300,
    // 180, 40. toSorted() returns a copy and leaves the measured order as it is.
    expect(places).toEqual(places.toSorted((a, b) => b - a))
  }
  // The Hebrew name mustn't turn its surroundings around: the time still follows to its right.
  const [name, time] = await Promise.all([amy.getByRole('article').getByText('דנה'), amy.getByRole('article').locator('time')].map(part => part.first().boundingBox()))
  expect(name!.x).toBeLessThan(time!.x)
})

test.describe('above a phone\'s keyboard', () => {
  const phone = { hasTouch: true, isMobile: true, viewport: { width: 390, height: 800 }, userAgent: 'Android Mobile' }

  test('emoji can be searched, for a chat and for a reaction', async ({ instance, signIn }) => {
    instance.addUser({ username: 'ben' })
    instance.addNote({ by: 'ben', text: 'Hello' })
    const amy = await signIn('amy', phone)
    // The const assertion keeps each entry a pair of path and pattern; otherwise both would have
    // the type of either.
    for (const [path, button] of [['/my/messaging/ben', /emoji/i], ['/@ben', /^React/]] as const) {
      await amy.goto(path)
      await amy.getByRole('button', { name: button }).first().tap()
      await amy.getByRole('searchbox').tap()
      await amy.setViewportSize({ width: 390, height: 420 })
      // Finds the popup by the search field inside it. A ratio of 1 demands that all of it is in
      // view, not just an edge.
      const picker = amy.locator('._popup', { has: amy.getByRole('searchbox') })
      await expect(picker).toBeInViewport({ ratio: 1 })
      await amy.keyboard.type('otter')
      await expect(amy.getByRole('button', { name: 'otter' }).first()).toBeInViewport({ ratio: 1 })
      // The next round opens its picker at full height again, as before a keyboard appears.
      await amy.setViewportSize(phone.viewport)
    }
  })

  test('people see what they write, also when the phone lies on its side and when the text is long', async ({ signIn }) => {
    const amy = await signIn('amy', { ...phone, viewport: { width: 740, height: 360 } })
    await amy.getByRole('button', { name: 'Pruff' }).first().tap()
    // From 360 pixels the keyboard leaves 150. After ten lines the field has to begin within the
    // first 60 and end before the 150, so that it has neither slid away nor grown beneath the
    // keyboard.
    await amy.setViewportSize({ width: 740, height: 150 })
    const text = amy.getByRole('dialog').locator('textarea')
    await text.pressSequentially('word\n'.repeat(10))
    const { y, height } = (await text.boundingBox())!
    expect(y).toBeLessThan(60)
    expect(y + height).toBeLessThan(150)

    // The bar below the page stays above the keyboard.
    await amy.setViewportSize({ width: 390, height: 420 })
    await amy.goto('/settings/custom-css')
    const css = amy.locator('main textarea')
    // Made far taller than the screen, the field has no need to scroll inside, so the page has to
    // follow the caret.
    await css.evaluate(field => field.style.height = '2000px')
    await css.pressSequentially('\n'.repeat(40))
    const lastLine = await css.evaluate(field => field.getBoundingClientRect().y + 41 * Number.parseFloat(getComputedStyle(field).lineHeight))
    expect(lastLine).toBeLessThan((await amy.locator('.bottomBar').boundingBox())!.y)
  })
})

test('with everything four times as large, the menu and the choice of readers lead everywhere', async ({ signIn }) => {
  // A window of 1280 by 800 has this much room left when everything is four times as large.
  const amy = await signIn('amy', { viewport: { width: 320, height: 200 } })
  await amy.getByRole('button', { name: 'Menu' }).click()
  const menu = amy.getByRole('dialog', { name: 'Menu' })
  // The entries have to begin above the button that ends the menu, even at this height.
  const { y: entry } = (await menu.getByRole('link', { name: 'Notifications' }).boundingBox())!
  const { y: end } = (await menu.getByRole('button', { name: 'Pruff', exact: true }).boundingBox())!
  expect(entry).toBeLessThan(end)
  await menu.getByRole('button', { name: 'Pruff', exact: true }).click()
  await amy.getByRole('button', { name: /^Visi/ }).click()
  await amy.getByRole('radio', { name: /^Direct/ }).click()
  // The button's name has to tell the choice, for those who don't see its icon change.
  await expect(amy.getByRole('button', { name: /^Visi/ })).toHaveAccessibleName(/Direct/)

  await amy.addStyleTag({ content: ':root { font-size: 24px !important }' })
  await amy.getByRole('button', { name: 'Poll' }).click()
  await amy.getByRole('button', { name: /: Choice 1$/ }).waitFor()
  // What the content is wider than its box would be cut off or need scrolling sideways; 0 means
  // that all fits.
  const cut = await amy.locator('.postForm .body').evaluate(body => body.scrollWidth - body.clientWidth)
  expect(cut).toBe(0)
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
  // One undo has to bring back exactly what was typed, so the suggestion must enter the field as
  // an edit. A value assigned by script leaves no such step in the browser's history.
  await text.press('Control+z')
  await expect(text).toHaveValue('Hello @th')

  await form.getByRole('button', { name: 'Hide content' }).click()
  // Whoever opens an extra field wants to write in it, so the focus moves there from the button;
  // the poll and the dialogs below are held to the same.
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
