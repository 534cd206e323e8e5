/*
 * Checks which colours the client shows and where they come from: a chosen theme, one installed
 * from text, one made in the editor, the instance's defaults or the phone. Themes are chosen
 * through the settings or put into storage beforehand, and the outcome is read from the custom
 * properties of the root element. Expected values are written as rgb(), so a theme's "#dfe8d8" is
 * looked for as "rgb(223, 232, 216)". As a theme may take a moment to be applied, the colours are
 * mostly polled.
 */
import type { Page } from '@playwright/test'
import { installFakePhone } from './fakePhone'
import { expect, test } from './fixture'

/**
 * The function runs inside the page, where nothing from this scope exists, so the name is handed
 * over as an argument: "bg" reads "--bg".
 */
const color = (page: Page, name: string) => page.evaluate(name => getComputedStyle(document.documentElement).getPropertyValue(`--${name}`), name)
const expectColor = (page: Page, name: string, value: string) => expect.poll(() => color(page, name)).toBe(value)

async function choose(page: Page, field: string, option: string) {
  await page.getByRole('combobox', { name: field }).press('Enter')
  await page.getByRole('menuitem', { name: option }).click()
}

test('a chosen theme colours the open page, and the next start from its first moment', async ({ signIn }) => {
  const page = await signIn('amy', { path: '/settings/theme', colorScheme: 'dark' })
  await expectColor(page, 'bg', 'rgb(25, 25, 25)')

  await choose(page, 'Theme to use in Light Mode', 'Rainy Light')
  await choose(page, 'Theme to use in Dark Mode', 'Ice Dark')
  await expectColor(page, 'panel', 'rgb(40, 45, 46)')

  // Nothing of the client has run yet: the colours come from the host page.
  await page.route('**/assets/**', route => route.abort())
  // Waiting for the document alone is enough, since the scripts are refused.
  await page.reload({ waitUntil: 'domcontentloaded' })
  // The colour is read once and not polled: it has to be there already.
  expect(await color(page, 'panel')).toBe('rgb(40, 45, 46)')
  await page.unroute('**/assets/**')

  await page.reload()
  await page.emulateMedia({ colorScheme: 'light' })
  await expectColor(page, 'bg', 'rgb(246, 248, 249)')
  await expect(page.getByRole('switch', { name: 'Dark', exact: true })).not.toBeChecked()
})

test('a theme is installed from text, chosen, and uninstalled', async ({ signIn }) => {
  const page = await signIn('amy', { path: '/settings/theme/install' })
  const code = page.getByRole('textbox', { name: 'Theme code' })
  const install = async (text: string, answer: string) => {
    await code.fill(text)
    await page.getByRole('button', { name: 'Install' }).click()
    await expect(page.getByRole('dialog')).toContainText(answer)
    await page.getByRole('button', { name: 'Got it!' }).click()
    await expect(page.getByRole('dialog')).toBeHidden()
    // The text stays in the field whatever the answer was, so it can be corrected after a refusal.
    await expect(code).toHaveValue(text)
  }
  const theme = '{ id: "x", name: "Moss", base: "light", props: { bg: "#dfe8d8" } }'
  // The closing brace is missing here. The next text can be read, but its base is "Dark" with a
  // capital letter, and it is refused in the same way.
  await install('{ name: "Moss"', 'The format of this theme is invalid')
  await install('{ id: "x", name: "Moss", base: "Dark", props: {} }', 'The format of this theme is invalid')
  await install(theme, 'Moss has been installed')
  await install(theme, 'This theme is already installed')

  await page.goto('/settings/theme')
  await choose(page, 'Theme to use in Light Mode', 'Moss')
  await expectColor(page, 'bg', 'rgb(223, 232, 216)')

  await page.goto('/settings/theme/manage')
  await choose(page, 'Themes', 'Moss')
  await page.getByRole('button', { name: 'Uninstall' }).click()
  await expect(page.getByRole('button', { name: 'Uninstall' })).toBeHidden()
  // Uninstalling takes the theme off the list, but its colours stay in use.
  await expectColor(page, 'bg', 'rgb(223, 232, 216)')
})

test('a theme is made while the whole client shows it', async ({ signIn }) => {
  const page = await signIn('amy', { path: '/theme-editor' })
  await page.getByRole('button', { name: '#191919' }).click()
  await page.getByRole('button', { name: 'cyan' }).click()
  // This is "#d1e3e4", the foreground that the cyan choice gives. The same value is typed into the
  // code further down.
  await expectColor(page, 'fg', 'rgb(209, 227, 228)')

  await page.getByRole('button', { name: 'Edit code' }).click()
  const code = page.getByRole('textbox', { name: 'Theme code' })
  await expect(code).toHaveValue(/base: 'dark'/)
  await code.fill('{ base: "blue", props: {} }')
  await page.getByRole('button', { name: 'Apply' }).click()
  await page.getByRole('button', { name: 'Got it!' }).click()
  // A refused code is left in the field and not replaced by the theme in use.
  await expect(code).toHaveValue('{ base: "blue", props: {} }')

  // What was typed stays when something else is chosen, also if nobody has applied it.
  await code.fill('{ base: "dark", props: { bg: "#123456", fg: "#d1e3e4" } }')
  // The typed code hasn't been applied, and only an accent is chosen here. Still its background
  // has to show: "#123456" is rgb(18, 52, 86).
  await page.getByRole('button', { name: '#34a1c9' }).click()
  await expectColor(page, 'bg', 'rgb(18, 52, 86)')

  await page.getByRole('button', { name: 'Save as...' }).click()
  await page.getByRole('dialog').getByRole('textbox').fill('Deep sea')
  await page.keyboard.press('Enter')
  await expect(page.getByText('Deep sea has been installed')).toBeVisible()
  await page.reload()
  await expectColor(page, 'fg', 'rgb(209, 227, 228)')
})

test.describe('default themes of the instance', () => {
  // The light default is a whole theme. The dark one is text that can be parsed but holds no
  // theme.
  test.use({ instanceOptions: { meta: {
    defaultLightTheme: '{ id: "house", name: "House", base: "light", props: { bg: "#ffe" } }',
    defaultDarkTheme: 'null',
  } } })

  test('are taken over once, and a broken one is passed over', async ({ signIn }) => {
    const page = await signIn('amy', { path: '/settings/theme' })
    // The short "#ffe" stands for "#ffffee", which gives 255, 255 and 238.
    await expectColor(page, 'bg', 'rgb(255, 255, 238)')
    await choose(page, 'Theme to use in Light Mode', 'Coffee Light')
    await page.reload()
    // The instance still offers its own theme at this start, but the choice made since has to win.
    await expectColor(page, 'bg', 'rgb(245, 243, 243)')
    await page.emulateMedia({ colorScheme: 'dark' })
    // With nothing usable from the instance, the dark background is the same as for somebody who
    // has chosen nothing.
    await expectColor(page, 'bg', 'rgb(25, 25, 25)')
  })

  test('leave alone what somebody has chosen before they are known', async ({ instance, signIn }) => {
    // The answer with the defaults is held back, so the choice is made before the client can know
    // them.
    const release = instance.hold('meta')
    const page = await signIn('amy', { path: '/settings/theme' })
    await choose(page, 'Theme to use in Light Mode', 'Coffee Light')
    await expectColor(page, 'bg', 'rgb(245, 243, 243)')
    release()
    // The stored flag shows that the client is done with the defaults. Without this wait the last
    // check could pass before they had a chance to overwrite the choice.
    await expect.poll(() => page.evaluate(() => localStorage.getItem('panvex::base'))).toContain('"themeInitial":false')
    await expectColor(page, 'bg', 'rgb(245, 243, 243)')
  })
})

test('the client starts whatever stands in place of its theme', async ({ signIn }) => {
  // The first case has no theme at all. In the second the background refers to itself and the
  // foreground is a list, so resolving it must neither run on for ever nor stop the start.
  for (const broken of [null, { id: 'x', base: 'dark', props: { bg: '@bg', fg: [] } }]) {
    const page = await signIn('amy', { path: '/settings/theme', colorScheme: 'dark', stored: { 'orux:darkTheme': broken } })
    await expect(page.getByRole('combobox', { name: 'Theme to use in Dark Mode' })).toBeVisible()
  }

  const moss = { id: 'x', name: 'Moss', base: 'light', props: { bg: '#dfe8d8' } }
  const page = await signIn('amy', { path: '/settings/theme', stored: { 'orux:lightTheme': moss } })
  await expectColor(page, 'bg', 'rgb(223, 232, 216)')
  // The record of the current theme and the list of installed ones are both damaged, while the
  // chosen light theme is left whole. The colour has to be found again from that.
  await page.evaluate(() => {
    localStorage.setItem('theme', '{')
    localStorage.setItem(`themes:${JSON.parse(localStorage.getItem('account')!).id}`, '[null]')
  })
  await page.reload()
  await expectColor(page, 'bg', 'rgb(223, 232, 216)')
  await expect(page.getByRole('combobox', { name: 'Theme to use in Light Mode' })).toBeVisible()
})

test('an Android phone lends its colours and its photos', async ({ instance, signIn }) => {
  const page = await signIn('amy', { path: '/settings/theme' })
  // An ordinary browser has no such colours, so the switch isn't offered there.
  await expect(page.getByRole('switch', { name: 'Enable Material You' })).toBeHidden()

  // An init script runs only when a page loads, hence the reload that follows. Its argument maps
  // each call to the phone onto the answer it gets.
  await page.addInitScript(installFakePhone, {
    'MaterialYouColors.isSupported': { supported: true },
    'MaterialYouColors.getSystemColors': { colors: { primary: '#112233', background: '#ddeeff' } },
    'Camera.pickImages': { photos: [{ webPath: '/static-assets/user-unknown.png', format: 'png' }] },
  })
  await page.reload()
  const materialYou = page.getByRole('switch', { name: 'Enable Material You' })
  await materialYou.press('Space')
  // The phone's primary colour "#112233" becomes the accent, 17, 34 and 51. Switching off has to
  // bring the theme's own accent back.
  await expectColor(page, 'accent', 'rgb(17, 34, 51)')
  await expectColor(page, 'acrylicBg', 'rgba(255, 251, 254, 0.94)')
  await materialYou.press('Space')
  await expectColor(page, 'accent', 'rgb(232, 77, 131)')

  await page.getByRole('button', { name: 'Set wallpaper' }).click()
  await page.getByRole('menuitem', { name: 'Gallery' }).click()
  await expect(page.getByRole('button', { name: 'Remove wallpaper' })).toBeVisible()
  // The photo must have become a file in amy's drive, and the wallpaper has to use that file's
  // address, not the path on the phone.
  const [photo] = await instance.act('amy', 'drive/files', {})
  expect(photo!.name).toMatch(/^media_\d+\.png$/)
  await expect(page.locator('.wallpaper')).toHaveCSS('--wallpaper', `url("${photo!.url}")`)
})
