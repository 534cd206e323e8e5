/*
 * Tests for using the client without a mouse: moving between notes, where the focus goes when
 * something opens, closes, loads or disappears, and which layer gets the keys. Much of it depends
 * on timing, so answers and scripts are held back until the test lets them go, and a key is
 * pressed in between. Checks of the focus that wait and retry follow a key before the next is
 * pressed, except where fast typing is itself the point.
 */
import type { Locator } from '@playwright/test'
import { expect, test } from './fixture'

test('notes are read, entered and left with the keys, and a page gives back the place on it', async ({ instance, signIn }) => {
  instance.addUser({ username: 'ben' })
  // Added from the last to the first, because the profile puts the newest on top: "first" is
  // written last and stands highest.
  for (const text of ['seventh', 'sixth', 'fifth', 'fourth', 'third', 'second', 'first'])
    instance.addNote({ by: 'ben', text })
  const page = await signIn('amy', { path: '/@ben' })
  // The lookahead refuses a word that is followed by a bracket, so "second" doesn't match a time
  // such as "5 second(s)" on another card.
  const card = (text: string) => page.locator('[data-note-id]', { hasText: new RegExp(`${text}(?!\\()`) })
  const { keyboard } = page

  await card('first').getByRole('button', { name: 'Reply' }).focus()
  // Inside a card, Tab goes from button to button. Once a card itself has the focus, as after "j",
  // Tab goes on to the next card.
  await keyboard.press('Tab')
  await expect(card('first').getByRole('button', { name: 'Echo' })).toBeFocused()
  await keyboard.press('j')
  await expect(card('second')).toBeFocused()
  await keyboard.press('Tab')
  await expect(card('third')).toBeFocused()

  await keyboard.press('Enter')
  await expect(page).toHaveURL(/\/pruffs\//)
  // The new page takes the focus, and its title is put into a status region, which is how a screen
  // reader hears of the change.
  await expect(page.getByRole('main')).toBeFocused()
  await expect(page.getByRole('status').getByText('Pruff', { exact: true })).toBeAttached()
  await page.goBack()
  // Going back has to find the card again that was entered, and not start over at the top.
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
  // Reacting removes the pressed button. Unless its successor takes the focus, the browser drops
  // it to the body and the next Enter does nothing.
  await expect(page.getByRole('button', { name: 'Take back reaction' })).toBeFocused()
  await page.keyboard.press('Enter')
  await expect(page.getByRole('button', { name: 'Like' })).toBeFocused()
})

test('the keyboard finds its way on after buttons, menus, sections and lists', async ({ instance, signIn }) => {
  instance.addUser({ username: 'ben', name: 'Ben' })
  for (let index = 1; index <= 45; index++)
    instance.addNote({ by: 'ben', text: `Number ${index}.` })
  // Without infinite scroll the list ends in a button, which a later step needs.
  const page = await signIn('amy', { path: '/@ben', preferences: { enableInfiniteScroll: false } })
  const { keyboard } = page
  const card = page.getByRole('article', { name: 'Ben' }).first()

  // An entry that arrives late keeps the focus. The menu and the picker give it back to their buttons.
  const more = card.getByRole('button', { name: 'More!' })
  // Keeps back the answer that one entry of the menu depends on, until the returned function is
  // called.
  const release = instance.hold('notes/state')
  await more.focus()
  await keyboard.press('Enter')
  await expect(page.getByRole('menuitem', { name: 'Copy contents' })).toBeFocused()
  // Walks down to the entry that still shows dots. The count is read at once without waiting, so
  // the loop ends on the first press that reaches it.
  while (!await page.locator(':focus', { hasText: '...' }).count())
    await keyboard.press('ArrowDown')
  release()
  await expect(page.getByRole('menuitem', { name: 'Add to favorites' })).toBeFocused()
  await keyboard.press('Escape')
  await expect(more).toBeFocused()
  await card.getByRole('button', { name: 'Reaction' }).focus()
  await keyboard.press('Enter')
  await page.getByPlaceholder('Search').fill('party popper')
  await keyboard.press('Enter')
  // Enter takes the emoji found. The button that opened the picker has been replaced by then, so
  // the focus belongs to the new one.
  await expect(card.getByRole('button', { name: 'Take back reaction' })).toBeFocused()

  // The first of what "Load more" brings is next.
  await page.reload()
  await expect(page.getByText('Number 45.')).toBeVisible()
  // Counted before loading. Places count from 0, so with 10 cards shown, nth(10) is the eleventh,
  // the first new one.
  const count = await page.getByRole('article').count()
  await page.getByRole('button', { name: 'Load more' }).focus()
  await keyboard.press('Enter')
  await expect(page.getByRole('article').nth(count)).toBeFocused()

  // Backwards, nothing lies under the header.
  const { height } = (await page.locator('.pageHeader').first().boundingBox())!
  for (let index = 0; index < 12; index++) {
    await keyboard.press('Shift+Tab')
    // A focused element must begin below the header's lower edge. One pixel is allowed for
    // rounding.
    expect((await page.locator(':focus').boundingBox())!.y).toBeGreaterThan(height - 1)
  }

  for (const [path, name] of [['/settings/general', 'Security'], ['/settings/security', 'Privacy']] as const) {
    await page.goto(path)
    await page.getByRole('main').getByRole('link', { name, exact: true }).focus()
    await keyboard.press('Enter')
    // On a settings page it is the heading of the new section that takes the focus, and the status
    // region names it.
    await expect(page.getByRole('heading', { name, exact: true })).toBeFocused()
    await expect(page.getByRole('status').getByText(name, { exact: true })).toBeAttached()
  }
})

test('the keyboard begins with what a popup is about', async ({ signIn }) => {
  const page = await signIn('amy')
  const { keyboard } = page
  await page.getByRole('navigation').getByRole('button', { name: 'More!' }).press('Enter')
  await expect(page.getByRole('navigation', { name: 'More!' }).getByRole('link').first()).toBeFocused()
  await keyboard.press('Escape')

  await page.getByRole('button', { name: 'Pruff', exact: true }).press('Enter')
  await page.getByRole('button', { name: 'Visibility: Public' }).press('Enter')
  // The list of choices begins at the current one, so a single step down reaches "Home", and Enter
  // takes it and returns to the button.
  await expect(page.getByRole('radio', { name: 'Public' })).toBeFocused()
  await keyboard.press('ArrowDown')
  await keyboard.press('Enter')
  await expect(page.getByRole('button', { name: 'Visibility: Home' })).toBeFocused()
})

test('whoever chooses a page from a menu of another one goes on in it', async ({ signIn }) => {
  const page = await signIn('amy')
  await page.getByRole('button', { name: 'Lists' }).press('Enter')
  await page.getByRole('menuitem', { name: 'Manage lists' }).press('Enter')
  await expect(page).toHaveURL('/my/lists')
  // The button that opened the menu belongs to the page that was left. The focus must not stay on
  // something that is gone, and the next Tab must land in the new page's main part.
  await expect(page.locator(':focus')).toBeVisible()
  await page.keyboard.press('Tab')
  await expect(page.locator('main :focus')).toBeVisible()
})

test('whoever tabs on through a list that loads by itself passes nothing, however slow the server', async ({ instance, signIn }) => {
  instance.addUser({ username: 'ben' })
  for (let index = 1; index <= 30; index++)
    instance.addNote({ by: 'ben', text: `Number ${index}.` })
  const page = await signIn('amy', { path: '/@ben' })
  let release = () => {}
  // The promise runs its function at once, so the real release is in place before a request can
  // wait for it.
  const isReleased = new Promise<void>(resolve => release = resolve)
  await page.route('**/api/users/notes', async (route) => {
    // Requests with "untilId" ask for older notes. They wait, while the first part of the list
    // comes through.
    if (route.request().postDataJSON().untilId)
      await isReleased
    await route.continue()
  })
  await page.reload()
  await page.getByRole('article').first().focus()
  // As with a key that is held, none waits for what the last one did.
  await Promise.all(Array.from({ length: 30 }, () => page.keyboard.press('Tab')))
  // With the next part held back, the focus stops at the sign that it is loading. Passing it would
  // leave the list and miss the notes to come.
  await expect(page.getByRole('progressbar')).toBeFocused()
  release()
  // Place 10 is the eleventh note, the one after those that were there at first. The presses left
  // over must not have carried the focus further.
  await expect(page.getByRole('article').nth(10)).toBeFocused()
})

test('whoever stands at the end of a list stays there, whatever is new above', async ({ instance, signIn }) => {
  instance.addUser({ username: 'amy' })
  const mute = (username: string) => instance.act('amy', 'mute/create', { userId: instance.addUser({ username }).user.id })
  // From 10 to 20 makes eleven muted users, enough for the list to have a button for more.
  for (let number = 10; number <= 20; number++)
    await mute(`number${number}`)
  const page = await signIn('amy', { path: '/settings/mute-block', preferences: { enableInfiniteScroll: false }, viewport: { width: 1040, height: 1600 } })
  const more = page.getByRole('button', { name: 'Load more' })
  await more.focus()
  // Loading more fails once. The button stays for another try and has to keep the focus.
  instance.fail('mute/list')
  await page.keyboard.press('Enter')
  await expect(more).toBeFocused()
  await mute('newcomer')
  // The new entry was made on the server by another way. Dropping the sockets makes the page
  // reconnect, and the list then shows it at the top without moving the focus.
  instance.dropSockets()
  await expect(page.getByText('@newcomer')).toBeVisible()
  await expect(more).toBeFocused()
})

test('what the mouse drags, the arrow keys move', async ({ signIn }) => {
  const page = await signIn('amy', { path: '/settings/reaction' })
  const emojis = page.locator('.palette button')
  // The alternative text tells which emoji it is. After the key the same one must stand in second
  // place, with the focus still on it.
  const first = await emojis.first().locator('img').getAttribute('alt')
  await emojis.first().focus()
  await page.keyboard.press('ArrowRight')
  await expect(emojis.nth(1).locator('img')).toHaveAttribute('alt', first!)
  await expect(emojis.nth(1)).toBeFocused()
})

test('with high contrast, what is on or chosen can still be told', async ({ signIn }) => {
  // Forced colours replace the page's own backgrounds, so a switch drawn by colour alone could
  // become one flat area.
  const page = await signIn('amy', { path: '/settings/general', forcedColors: 'active' })
  const knob = page.locator('.switch .knob').first()
  await expect(knob).toBeVisible()
  const colours = await page.evaluate(() => {
    const [knob, track] = ['.switch .knob', '.switch .track'].map(name => getComputedStyle(document.querySelector(name)!))
    return [knob!.backgroundColor, track!.backgroundColor]
  })
  expect(colours[0]).not.toBe(colours[1])
  // The link to the current page can't rely on its background either, so an outline marks it.
  await expect(page.getByRole('link', { name: 'General' })).toHaveCSS('outline-style', 'solid')
})

test('a key counts from the moment when there is something to see', async ({ signIn }) => {
  const page = await signIn('amy')
  await page.addInitScript(() => {
    // Presses "p" from within the page in the moment when the first heading appears, sooner than
    // the test could from outside. The observer stops first, so that one key is sent, and the
    // event bubbles to reach listeners on the window too.
    new MutationObserver((_, observer) => {
      if (!document.querySelector('h1'))
        return
      observer.disconnect()
      document.dispatchEvent(new KeyboardEvent('keydown', { code: 'KeyP', bubbles: true, cancelable: true }))
    }).observe(document, { childList: true, subtree: true })
  })
  await page.reload()
  await expect(page.getByRole('dialog').locator('textarea')).toBeFocused()
})

test('letters typed before the form is there open nothing else', async ({ signIn }) => {
  const page = await signIn('amy', { path: '/my/notifications' })
  let letGo = () => {}
  const isTyped = new Promise<void>(resolve => letGo = resolve)
  // Holds back the script of the form. "p" asks for it, and "a", "d" and "s" are pressed while
  // nothing is there yet to take them.
  await page.route(/OvPostFormDialog/, async (route) => {
    await isTyped
    await route.continue()
  })
  await page.reload()
  await expect(page.getByText('No notifications')).toBeVisible()
  for (const letter of 'pads')
    await page.keyboard.press(letter)
  letGo()
  await expect(page.getByRole('dialog').locator('textarea')).toBeFocused()
  // The later letters must have opened no second dialog besides the form.
  await expect(page.getByRole('dialog')).toHaveCount(1)
})

test('what has been waited for takes the focus from nobody who writes elsewhere', async ({ instance, signIn }) => {
  const { user } = instance.addUser({ username: 'amy' })
  instance.addUser({ username: 'ben', name: 'Ben' })
  instance.addNote({ by: 'ben', text: 'Between the two of us?' })
  const widgets = [{ id: 'a', name: 'postForm', place: null, data: {} }]
  // The widgets are stored under the user's id, so amy has to exist before signing in.
  const page = await signIn('amy', { path: '/@ben', viewport: { width: 1280, height: 900 }, stored: { [`panvex::base::${user.id}`]: { widgets } } })
  const widget = page.locator('.ovw-postForm textarea')
  const answer = page.getByRole('dialog').locator('textarea')

  // First case: the widget is disabled while its note is being sent. Meanwhile a reply is opened,
  // and when the widget is enabled again it must leave the focus there.
  const post = instance.hold('notes/create')
  await widget.fill('Sunrise')
  await widget.press('Control+Enter')
  await expect(widget).toBeDisabled()
  await page.getByRole('article').getByRole('button', { name: 'Reply' }).click()
  await expect(answer).toBeFocused()
  post()
  await expect(widget).toBeEnabled()
  await page.keyboard.type('Between us')
  // Checks the end of the text and leaves open what the reply form may have put before it.
  await expect(answer).toHaveValue(/Between us$/)
  await page.keyboard.press('Escape')

  // Second case: the field for a message becomes usable when the list has arrived. By then
  // somebody writes in the form above, and the whole sentence has to end up there.
  const list = instance.hold('messaging/messages')
  await page.goto('/my/messaging/ben')
  await expect(page.getByText('Loading messages')).toBeVisible()
  await page.getByRole('button', { name: 'Pruff', exact: true }).press('Enter')
  await expect(answer).toBeFocused()
  list()
  const message = page.getByRole('textbox', { name: 'Message', exact: true })
  await expect(message).toBeEnabled()
  await page.keyboard.type('Good morning, world')
  await expect(answer).toHaveValue('Good morning, world')
})

test('what has lain over the page leaves the keyboard where it was', async ({ instance, signIn }) => {
  instance.world.meta.description = 'By the river'
  const page = await signIn('amy', { path: '/admin/settings', profile: { isAdmin: true } })
  const description = page.getByLabel('Instance description')
  await description.fill('oops')
  await page.reload()
  // The unsaved text survives the reload, and the page now starts with nothing focused.
  await expect(description).toHaveValue('oops')
  // Where nothing had the focus, the blank scrolls the page and presses nothing on it.
  for (let round = 0; round < 2; round++) {
    await page.keyboard.press('n')
    await expect(page.getByRole('dialog').locator('textarea')).toBeFocused()
    await page.keyboard.press('Escape')
    // The blank has to wait until the form is gone, or it would still be typed into it.
    await expect(page.locator('.modal')).toHaveCount(0)
    // Had the focus gone to the button for a new note, the blank would press it and open the form
    // again.
    await page.keyboard.press('Space')
    await expect(page.getByRole('dialog')).toHaveCount(0)
  }

  // Where it was may have gone with what the dialog has done.
  await page.getByRole('button', { name: 'Back to what is saved' }).press('Enter')
  await page.getByRole('dialog').getByRole('button', { name: 'OK' }).press('Enter')
  await expect(description).toHaveValue('By the river')
  // The button that started this went away with the unsaved text, so the focus goes to a field of
  // the same form.
  await expect(page.getByLabel('Instance name')).toBeFocused()
})

test('what lies over the page keeps its keys', async ({ instance, signIn }) => {
  instance.addUser({ username: 'ben' })
  instance.addNote({ by: 'ben', text: 'hello' })
  const page = await signIn('amy')
  const card = page.locator('[data-note-id]', { hasText: 'hello' })
  const form = page.getByRole('dialog')

  // Opens a layer by Enter, waits until it shows and types letters that are shortcuts on the page
  // below. Afterwards nothing in the main part may have the focus.
  async function typeAfter(button: Locator, opened: Locator) {
    await button.press('Enter')
    await expect(opened).toBeVisible()
    // "t" would lead to the note, and "e" react to it.
    await page.keyboard.type('tea')
    await expect(page.locator('main :focus')).toHaveCount(0)
  }
  await typeAfter(card.getByRole('button', { name: 'More!' }), page.getByRole('menu'))
  await page.keyboard.press('Escape')
  await typeAfter(page.getByRole('button', { name: 'Pruff', exact: true }), form)
  await form.getByRole('button', { name: 'Poll' }).press('Enter')
  // A third choice is added to the poll. The button was pressed inside the form, so the letters
  // still belong to the form.
  await typeAfter(form.getByRole('button', { name: 'Add' }), form.getByPlaceholder('Choice 3'))
  await typeAfter(form.getByRole('button', { name: /^Visi/ }), page.getByRole('radiogroup'))
  // That placeholder is the emoji picker's, so the "e" has opened none.
  await expect(page.getByPlaceholder('Search')).toHaveCount(0)
})

test('"t" leads to the newest note, also when some wait above', async ({ instance, signIn }) => {
  instance.addUser({ username: 'ben' })
  for (let number = 1; number <= 20; number++)
    instance.addNote({ by: 'ben', text: `Number ${number}.` })
  const page = await signIn('amy')
  // Scrolled down to an older note, the list doesn't insert what arrives but offers it behind a
  // button. The key has to fetch it and then focus it.
  await page.getByText('Number 12.').scrollIntoViewIfNeeded()
  instance.addNote({ by: 'ben', text: 'Breaking news' })
  await expect(page.getByRole('button', { name: 'There are new pruffs!' })).toBeVisible()
  await page.keyboard.press('t')
  await expect(page.locator('[data-note-id]:focus')).toContainText('Breaking news')
})

// An input method ends a word with Enter, and browsers report this in two orders. If the key comes
// first, the composition is still open. If the word comes first, the composition is already over
// when the key arrives, so asking whether one is running isn't enough.
for (const [browser, steps] of [['Chromium', ['key', 'word']], ['Safari', ['word', 'key']]] as const) {
  test(`the Enter that takes a composed word sends nothing, in the order of ${browser}`, async ({ signIn }) => {
    const page = await signIn('amy', { path: '/my/lists' })
    const inputMethod = await page.context().newCDPSession(page)
    async function compose(text: string) {
      // Puts the caret behind the word: for two characters, both ends of the selection are 2.
      await inputMethod.send('Input.imeSetComposition', { text, selectionStart: text.length, selectionEnd: text.length })
      for (const step of steps) {
        await (step === 'word'
          ? inputMethod.send('Input.insertText', { text })
          : inputMethod.send('Input.dispatchKeyEvent', { type: 'rawKeyDown', key: 'Enter', code: 'Enter', windowsVirtualKeyCode: 229 }))
      }
    }

    await page.getByRole('button', { name: 'Create list' }).click()
    const name = page.getByRole('dialog').getByRole('textbox')
    await expect(name).toBeFocused()
    // Two words in a row show that the dialog survives the first Enter. A plain Enter then sends
    // the name.
    await compose('東京')
    await compose('友達')
    await expect(name).toHaveValue('東京友達')
    await name.press('Enter')
    await expect(page.getByRole('link', { name: '東京友達' })).toBeVisible()
  })
}

test('the keys scroll what has been pressed last, or has been opened', async ({ instance, signIn }) => {
  for (const username of ['amy', 'ben'])
    instance.addUser({ username })
  for (let number = 1; number <= 20; number++)
    instance.addNote({ by: 'ben', text: `Number ${number}.` })
  const columns = [{ id: 'a', type: 'tl', tl: 'social', name: 'Social', width: 400 }]
  // The deck's layout is saved on the server before signing in, so the client starts with this one
  // column.
  await instance.act('amy', 'i/registry/set', { scope: ['client', 'deck', 'profiles'], key: 'default', value: { columns, layout: [['a']] } })
  const page = await signIn('amy', { stored: { ui: 'deck' } })

  // Compares an element's place before and after Page Down. More than 200 pixels must lie between,
  // and polling gives a smooth scroll the time for it.
  async function scroll(element: Locator) {
    const place = () => element.evaluate(element => element.getBoundingClientRect().top)
    const before = await place()
    await page.keyboard.press('PageDown')
    await expect.poll(async () => Math.abs(await place() - before)).toBeGreaterThan(200)
  }

  const { x, y } = (await page.locator('[data-note-id]').first().boundingBox())!
  // Four pixels to the left of the note lies the column itself. Pressing there chooses what to
  // scroll without opening a note.
  await page.mouse.click(x - 4, y)
  await scroll(page.getByText('Number 20.'))

  await page.getByRole('link', { name: 'Settings' }).click()
  const shown = page.getByRole('dialog').getByRole('document')
  // Settings open in a dialog above the deck, and from then on the keys belong to it, although the
  // column was pressed last.
  await expect(shown).toBeFocused()
  const entry = shown.getByRole('link', { name: 'General' })
  await entry.waitFor()
  // Pressed near its left edge, the shown page still has to be what Page Down moves.
  await shown.click({ position: { x: 8, y: 200 } })
  await scroll(entry)
})
