/*
 * Changes settings through their pages and looks for the result where it has to arrive: in a
 * second window, in the registry or profile on the instance, in localStorage, or in the calls that
 * a fake phone has recorded. The instance fixture also plays the other side, by writing as another
 * device would, refusing a call or holding it back. Several steps first wait for a dialog to go or
 * a value to show, because the next check would otherwise meet the state before it.
 */
import { installFakePhone } from './fakePhone'
import { expect, test } from './fixture'

test('people fill their navigation bar, in every window', async ({ signIn }) => {
  const page = await signIn('amy', { path: '/settings/navbar' })
  // A page of the same context shares localStorage with the first, so a change can reach it
  // without a second sign-in.
  const other = await page.context().newPage()
  await other.goto('/settings/navbar')
  const items = page.getByRole('textbox', { name: 'Navigation bar' })
  // Cancel turns the offered reload down, so the checks that follow see the running page and not a
  // fresh one.
  const cancel = page.getByRole('dialog').filter({ hasText: 'Reload now' }).getByRole('button', { name: 'Cancel' })

  await page.getByRole('button', { name: 'Default' }).click()
  // Spaces around a name and empty lines are dropped on saving: of these six lines three remain,
  // and the dash counts as an item.
  await items.fill('\n notifications\n\n-\nexplore\n')
  await page.getByRole('button', { name: 'Save' }).click()
  await cancel.click()
  await expect(items).toHaveValue('notifications\n-\nexplore')
  await expect(other.getByRole('textbox', { name: 'Navigation bar' })).toHaveValue('notifications\n-\nexplore')

  await page.getByRole('button', { name: 'Add an item' }).click()
  // OK without a choice adds nothing and offers no reload, hence no dialog is left and the list is
  // the same.
  await page.getByRole('dialog').getByRole('button', { name: 'OK' }).click()
  await expect(page.getByRole('dialog')).toHaveCount(0)
  await expect(items).toHaveValue('notifications\n-\nexplore')

  // Adding builds on the saved list, not on the text in the field, so this half typed line is lost
  // and favorites follows explore.
  await items.fill('something half typed')
  await page.getByRole('button', { name: 'Add an item' }).click()
  await page.getByRole('dialog').getByRole('combobox').press('Enter')
  await page.getByRole('menuitem', { name: 'Favorites' }).click()
  await page.getByRole('dialog').getByRole('button', { name: 'OK' }).click()
  await cancel.click()
  await expect(items).toHaveValue('notifications\n-\nexplore\nfavorites')

  await expect(page.getByRole('dialog')).toHaveCount(0)
  // Default is stored at once here: the offer to reload comes without a click on Save.
  await page.getByRole('button', { name: 'Default' }).click()
  await cancel.click()
  await expect(page.getByRole('dialog')).toHaveCount(0)
  await expect(items).toHaveValue('notifications\nfollowRequests\nmessaging\nexplore\nfavorites\nchannels\nsearch')
})

test('a phone changes the icon of the app', async ({ signIn }) => {
  const page = await signIn('amy')
  // An init script runs from the next navigation on, so the page has to be opened again after this
  // for the app to find the phone.
  await page.addInitScript(installFakePhone, { 'AppIcon.isSupported': { value: true }, 'AppIcon.getName': { value: 'lime' } })
  await page.goto('/settings/app-icon')
  await page.getByRole('button', { name: 'graffiti' }).click()
  // A name is matched as a substring unless it's exact, so another icon with pink in its name
  // would match too.
  await page.getByRole('button', { name: 'pink', exact: true }).click()
  const calls = () => page.evaluate(() => (globalThis as any).fakePhone.calls.filter(({ plugin, method }: any) => plugin === 'AppIcon' && ['change', 'reset'].includes(method)).map(({ method, options }: any) => [method, options]))
  // Choosing pink calls reset instead of change. The fake keeps answering lime as the current
  // icon, so both calls disable lime, even the one after graffiti.
  await expect.poll(calls).toEqual([
    ['change', { name: 'graffiti', disable: ['lime'], suppressNotification: false }],
    ['reset', { disable: ['lime'], suppressNotification: false }],
  ])
})

test('the reactions at hand follow other devices, and a refused change is taken back', async ({ instance, signIn }) => {
  const page = await signIn('amy', { path: '/settings/reaction' })
  const palette = page.getByRole('main').getByRole('img')
  await expect(palette).toHaveCount(11)
  // Writes to the registry past the page, as another device of the same user would.
  const set = (value: string[]) => instance.act('amy', 'i/registry/set', { scope: ['client', 'base'], key: 'reactions', value })
  await set(['👍', '🎉'])
  await expect(palette).toHaveCount(2)

  // The refusal is used up by one call: the first Delete meets it and both reactions stay, the
  // second goes through.
  instance.fail('i/registry/set', { message: 'Not now' })
  await page.getByRole('button', { name: '👍' }).click()
  await page.getByRole('menuitem', { name: 'Delete' }).click()
  await page.getByRole('dialog').filter({ hasText: 'Not now' }).getByRole('button', { name: 'Got it!' }).click()
  await expect(palette).toHaveCount(2)

  await page.getByRole('button', { name: '👍' }).click()
  await page.getByRole('menuitem', { name: 'Delete' }).click()
  // After a reload the count comes from what was stored and no longer from the page's memory.
  await page.reload()
  await expect(palette).toHaveCount(1)
})

test('a profile gets its style letter by letter, and keeps the rest of the page as it is', async ({ instance, signIn }) => {
  const page = await signIn('amy', { path: '/settings/css-editor', profile: { name: 'Amy' } })
  const css = async () => (await instance.act('amy', 'i', {})).profileCss
  await page.getByRole('button', { name: 'Dark Mode' }).click()
  await expect.poll(css).toContain('#2ecc71')

  await page.getByRole('tab', { name: 'Custom' }).click()
  // Updates are held while the thirteen characters are typed, so whatever comes back for an early
  // one arrives after the last. It must not put a shorter text back into the field.
  const release = instance.hold('i/update')
  const border = page.getByRole('textbox', { name: 'Avatar border' })
  await border.fill('')
  await border.pressSequentially('5px solid red')
  release()
  await expect(border).toHaveValue('5px solid red')
  await expect.poll(css).toContain('border: 5px solid red;')
  await expect(page.locator('.profileStylePreview .avatar').first()).toHaveCSS('border-top-width', '5px')

  await page.getByRole('tab', { name: 'Code' }).click()
  // The leading brace would close a block wrapped around this text, and the body rule would then
  // colour the whole page.
  await page.getByRole('textbox', { name: 'CSS' }).fill('} body { color: red } .name { color: rgb(1, 2, 3) }')
  await page.getByRole('button', { name: 'Save' }).first().click()
  await expect(page.locator('.profileStylePreview .name').first()).toHaveCSS('color', 'rgb(1, 2, 3)')
  // A negative check passes at once if nothing has happened yet. It means something here because
  // the colour of the name has shown that the style is in place.
  await expect(page.locator('body')).not.toHaveCSS('color', 'rgb(255, 0, 0)')
})

test('a status bar is set up, also when the lists come late', async ({ instance, signIn }) => {
  const page = await signIn('amy', { path: '/settings/statusbar' })
  const main = page.getByRole('main')
  const { id: ownerId } = await instance.act('amy', 'i', {})
  // The list goes into the database when the page is already open.
  instance.world.db.lists.add({ id: 'friends', name: 'Friends', ownerId, userIds: [] })
  await main.getByRole('button', { name: 'Add' }).click()
  await main.getByRole('button', { name: 'Not set' }).click()
  const choose = (field: string, choice: string) => main.getByRole('combobox', { name: field }).selectOption(choice)
  await choose('Type', 'RSS')
  await main.getByRole('textbox', { name: 'URL' }).fill('https://news.example/feed')
  await main.getByRole('button', { name: 'Save' }).click()

  // The first request for the lists fails, so the choice of a list has to wait for Retry.
  instance.fail('users/lists/list')
  const label = main.getByRole('textbox', { name: 'Label' })
  await label.fill('Typed before')
  await choose('Type', 'User list timeline')
  // A new type brings its own label, which replaces even one that was typed.
  await expect(label).toHaveValue('LIST TL')
  await main.getByRole('button', { name: 'Retry' }).click()
  await choose('Lists', 'Friends')
  // Home takes the slider to its lowest value, stored as a marqueeDuration of 5. Save isn't
  // pressed again: edits after the first Save are stored as they are made.
  await main.getByRole('slider', { name: 'Speed' }).press('Home')
  // The pattern allows a single word after the base prefix, which leaves out keys with further
  // parts. The bars of each matching entry end up in one flat array.
  const stored = () => page.evaluate(() => Object.entries(localStorage)
    .filter(([key]) => /^panvex::base::\w+$/.test(key))
    .flatMap(([, text]) => JSON.parse(text).statusbars))
  // The feed's url survives the change of type, next to the userListId that the new type needs.
  expect(await stored()).toMatchObject([{
    type: 'userList',
    name: 'LIST TL',
    size: 'medium',
    props: { url: 'https://news.example/feed', marqueeDuration: 5, refreshIntervalSec: 120, userListId: 'friends' },
  }])
  await main.getByRole('button', { name: 'Delete' }).click()
  expect(await stored()).toEqual([])
})
