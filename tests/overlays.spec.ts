/*
 * Drives menus, dialogs and windows in a browser and checks where the focus goes, which press
 * closes what, and what stays in the DOM. A test gets its page from visit or signIn; where the
 * server matters, it changes, delays or refuses answers through instance or page.route. The
 * waiting assertions between the actions are part of the order: the next key has to meet an
 * overlay that has arrived or gone. The last group plays pseudo-random steps against a small model
 * of the expected state.
 */
import { devices } from '@playwright/test'
import { drop } from './drop'
import { expect, test } from './fixture'

test('menus and dialogs take the focus, keep it and give it back', async ({ visit }) => {
  const page = await visit({ path: '/preview' })
  const openMenu = page.getByRole('button', { name: 'Open menu' })
  await openMenu.press('Enter')
  await expect(page.getByRole('menuitem', { name: 'Create some apples' })).toBeFocused()
  // The check comes after all three keys, so their sum counts. If Tab left the menu, as it would
  // by default, the letter after it would no longer reach an item.
  await page.keyboard.press('ArrowDown')
  await page.keyboard.press('Tab')
  await page.keyboard.press('j')
  await expect(page.getByRole('menuitem', { name: 'Delete some bananas' })).toBeFocused()
  await page.keyboard.press('Escape')
  await expect(openMenu).toBeFocused()

  const openForm = page.getByRole('button', { name: 'Open form' })
  await openForm.press('Enter')
  const form = page.getByRole('dialog')
  await expect(form.getByRole('textbox')).toBeVisible()
  // contains() is also true for the dialog itself, so focus on its own element passes. Focus on
  // the body or on a control of the page behind it fails.
  for (let stop = 0; stop < 10; stop++) {
    await page.keyboard.press('Tab')
    expect(await form.evaluate(dialog => dialog.contains(document.activeElement))).toBe(true)
  }
  // Some have Escape on another key.
  await form.dispatchEvent('keydown', { key: 'Escape', code: 'CapsLock' })
  // The key and the code of that event differ, which is why it is dispatched by hand. Only a
  // handler that goes by the key closes the form.
  await expect(form).toBeHidden()
  await expect(openForm).toBeFocused()
})

for (const animation of [true, false]) {
  test(`nothing stays behind after many openings, animation ${animation ? 'on' : 'off'}`, async ({ visit }) => {
    test.slow()
    const page = await visit({ path: '/preview', preferences: { animation } })
    const menu = page.getByRole('menu')
    const dialog = page.getByRole('dialog')
    const openAndClose = async () => {
      await page.getByRole('button', { name: 'Open menu' }).click()
      await menu.getByText('Read some oranges').click()
      // The rounds must not overlap: without this wait the next click could meet a menu that is
      // still closing.
      await expect(menu).toHaveCount(0)
      await page.getByRole('button', { name: 'Open dialog' }).click()
      await dialog.getByRole('button', { name: 'Got it!' }).click()
      await expect(dialog).toHaveCount(0)
    }
    const countElements = () => page.locator('body *').count()

    // One round goes before the count, so that whatever the first opening creates once and keeps
    // is already in it. The eight rounds after it then show only growth: one element left per
    // round would make before + 8.
    await openAndClose()
    const before = await countElements()
    for (let round = 0; round < 8; round++)
      await openAndClose()
    // Fewer, once the ripples of the first clicks are gone.
    await expect.poll(countElements).toBeLessThanOrEqual(before)
  })
}

test('a dialog that fades away is one no longer', async ({ signIn }) => {
  const page = await signIn('amy', { reducedMotion: 'no-preference' })
  // Stretches the fade far beyond the time an assertion waits, so the checks below surely run in
  // the middle of it. Without motion there would be no such moment to look at.
  await page.addStyleTag({ content: '.window-leave-active { transition-duration: 60s !important }' })
  const dialog = page.getByRole('dialog')
  await page.getByRole('link', { name: 'Favorites' }).click({ modifiers: ['Shift'] })
  await dialog.getByRole('button', { name: 'Close' }).click()
  // getByRole passes over what the accessibility tree doesn't hold, a class locator doesn't. So
  // the window can be visible below and yet count as no dialog here.
  await expect(dialog).toHaveCount(0)
  await expect(page.locator('.window')).toBeVisible()
})

test('on a phone a menu is a drawer that a tap beside it closes', async ({ visit }) => {
  // defaultBrowserType chooses a browser and is no option of a page, so it is taken out before the
  // rest is spread.
  const { defaultBrowserType: _, ...phone } = devices['Pixel 5']
  const page = await visit({ path: '/preview', ...phone })
  await page.getByRole('button', { name: 'Open menu' }).tap()
  const menu = page.getByRole('menu')
  // The box is null while there is nothing to measure, hence the poll. The full width of the
  // screen is what tells the drawer from an ordinary menu.
  await expect.poll(async () => (await menu.boundingBox())?.width).toBe(phone.viewport.width)
  await page.touchscreen.tap(50, 20)
  await expect(menu).toHaveCount(0)
})

test('whoever presses beside what they are writing writes on, if it stays open', async ({ signIn }) => {
  const page = await signIn('amy', { path: '/my/lists' })
  await page.getByRole('button', { name: 'Create' }).click()
  const dialogs = page.getByRole('dialog')
  await dialogs.getByRole('textbox').fill('Otters')
  // The corner lies outside the dialog. As something is written, this press doesn't close the form
  // but brings a second dialog, and Escape then has to take only that one away.
  await page.mouse.click(5, 5)
  await expect(dialogs).toHaveCount(2)
  await page.keyboard.press('Escape')
  await expect(dialogs).toHaveCount(1)
  await expect(dialogs.getByRole('textbox')).toBeFocused()
})

test('a window follows its title, fills the screen at a double press, and closes with Escape', async ({ signIn }) => {
  const page = await signIn('amy')
  const link = page.getByRole('link', { name: 'Favorites' })
  await link.click({ modifiers: ['Shift'] })
  const window = page.getByRole('dialog')
  const title = window.getByText('Favorites').first()
  await expect(title).toBeVisible()
  const { width, height } = page.viewportSize()!
  // Hovering puts the pointer on the middle of the title, so the window moves by the way from
  // there to x and y. The steps make several moves of it, as a hand would.
  const drag = async (x: number, y: number) => {
    await title.hover()
    await page.mouse.down()
    await page.mouse.move(x, y, { steps: 3 })
    await page.mouse.up()
  }
  const box = () => window.boundingBox()

  await drag(10, 10)
  await expect.poll(box).toMatchObject({ x: 0, y: 0, width: 500 })
  await title.dblclick()
  await expect.poll(box).toEqual({ x: 0, y: 0, width, height })
  // Dragged from full screen, the window takes its old size again and stops at the edges. In a
  // viewport of 1280 by 720 that would be x 780 and y 220.
  await drag(width - 1, height - 1)
  await expect.poll(box).toEqual({ x: width - 500, y: height - 500, width: 500, height: 500 })

  await window.getByRole('button', { name: 'Show in page' }).hover()
  await expect(page.getByRole('tooltip')).toHaveText('Show in page')
  // The pointer still rests on the button, so no leaving of the pointer can end the tooltip. It
  // has to go along with the window.
  await page.keyboard.press('Escape')
  await expect(window).toHaveCount(0)
  await expect(page.getByRole('tooltip')).toHaveCount(0)
})

test('on a phone Back closes one window after the other, the topmost first', async ({ signIn }) => {
  const { defaultBrowserType: _, ...phone } = devices['Pixel 5']
  const page = await signIn('amy', { ...phone, stored: { ui: 'deck' } })
  const windows = page.locator('.window')
  await page.getByRole('button', { name: 'Notifications' }).tap()
  await expect(windows).toContainText(['No notifications'])
  await page.getByRole('button', { name: 'Menu' }).tap()
  await page.getByRole('link', { name: 'Favorites' }).tap()
  await expect(windows).toContainText(['No notifications', 'Favorites'])
  await page.goBack()
  await expect(windows).toContainText(['No notifications'])
  await page.goBack()
  await expect(windows).toHaveCount(0)
  // Two Backs closed two windows, so neither was left over to change the address.
  await expect(page).toHaveURL('/')
})

test('a dialog that comes by itself lets people finish what they write', async ({ instance, signIn }) => {
  instance.world.meta.description = 'By the river'
  const page = await signIn('amy', { path: '/admin/settings', profile: { isAdmin: true } })
  const description = page.getByLabel('Instance description')
  await description.fill('By the')
  // The form was loaded with the older description and doesn't know of this one. That makes the
  // save below a conflict, which brings the question.
  instance.world.meta.description = 'By the sea'
  const answer = instance.hold('admin/meta')
  await page.getByRole('button', { name: 'Save', exact: true }).click()
  // Save has taken the focus with the click. This puts it back, with the caret at the end, before
  // the held answer is let go.
  await description.press('End')
  await page.keyboard.type(' old')
  answer()
  const question = page.getByRole('dialog').filter({ hasText: 'saved elsewhere' })
  await question.waitFor()
  await page.keyboard.type(' mill ')
  await expect(description).toHaveValue('By the old mill ')

  // After a pause the keyboard is in the dialog, letters and blanks still aren't.
  await expect(question.getByRole('button', { name: 'Yes' })).toBeFocused()
  // The field ends in a blank and this begins with one, hence the two blanks below. Neither may
  // press Yes, though that button has the focus.
  await page.keyboard.type(' and its pond')
  await expect(description).toHaveValue('By the old mill  and its pond')
  await expect(question.getByRole('button', { name: 'Yes' })).toBeFocused()
  // Tab ends the writing. From here on a blank belongs to the focused button again.
  await page.keyboard.press('Tab')
  await page.keyboard.press('Space')
  await expect(question).toHaveCount(0)
})

for (const key of ['Control+Enter', 'Escape']) {
  test(`an error over the form takes ${key} before that does`, async ({ instance, signIn }) => {
    const page = await signIn('amy')
    const dialogs = page.getByRole('dialog')
    const error = dialogs.filter({ hasText: 'No room' })
    const text = dialogs.locator('textarea')
    // The promise below runs its function at once, so refuse is the real resolver before anything
    // can call it. The upload then fails just when the test wants, after the typing.
    let refuse = () => {}
    const isRefused = new Promise<void>(resolve => refuse = resolve)
    await page.route('**/drive/files/create', async (route) => {
      await isRefused
      await route.fulfill({ status: 400, json: { error: { message: 'No room', code: 'NO_ROOM', id: 'x1' } } })
    })
    await page.getByRole('button', { name: 'Pruff' }).first().click()
    await drop(text, { file: 'package.json' })
    await text.click()
    await page.keyboard.type('Look at this')
    refuse()
    await error.waitFor()
    await page.keyboard.press(key)
    // Escape closes the error directly. Control+Enter only moves the focus into it, so a second
    // key has to confirm.
    if (key !== 'Escape') {
      await expect(error.getByRole('button')).toBeFocused()
      await page.keyboard.press('Enter')
    }
    await expect(error).toHaveCount(0)
    await expect(text).toBeFocused()
    await expect(text).toHaveValue('Look at this')
    // Had either key passed through to the form, Control+Enter would have posted the text.
    expect(instance.requests.filter(({ endpoint }) => endpoint === 'notes/create')).toEqual([])
  })
}

// Where does the next letter go, and what do the other keys do?
for (let story = 1; story <= 6; story++) {
  test(`errors that come while somebody writes take none of the words, and let none out (${story})`, async ({ instance, signIn }) => {
    // The story's number is the seed, so a failing story repeats step by step. The product stays
    // below 2^53 and is exact. Story 1 gives 48271 first, and 48271 % 12 is 7, a pause; the next
    // number is even, so it lasts 300 ms.
    let seed = story
    const random = (below: number) => {
      seed = (seed * 48271) % 2147483647
      return seed % below
    }
    const { user } = instance.addUser({ username: 'ben' })
    instance.addUser({ username: 'amy' })
    for (const text of ['one', 'two', 'three', 'four', 'five'])
      await instance.act('amy', 'messaging/messages/create', { userId: user.id, text })
    const page = await signIn('amy', { path: '/my/messaging/ben' })
    const awaited: (() => void)[] = []
    // Each request is parked as a function that refuses it when called. pop() shortens the list
    // before the call, so the errors read "Not now 4", then 3, down to 0, and can be told apart.
    await page.route('**/messages/delete', route => void awaited.push(() => {
      route.fulfill({ status: 400, json: { error: { message: `Not now ${awaited.length}`, code: 'NOT_NOW', id: 'x1' } } })
    }))
    await expect(page.getByRole('article')).toHaveCount(5)
    for (const message of await page.getByRole('article').all()) {
      await message.hover()
      await message.getByRole('button', { name: 'Delete' }).click()
    }
    await expect.poll(() => awaited.length).toBe(5)

    // Only after the five requests are parked does the page's time stop. From then on its timers
    // run just in runFor, so a slow machine can't turn quick typing into a pause.
    await page.clock.install()
    await page.clock.pauseAt(Date.now() + 60_000)
    const field = page.getByRole('textbox', { name: 'Message', exact: true })
    const errors = page.getByRole('dialog')
    await field.click()

    let written = ''
    const sent: string[] = []
    let open = 0
    // Whether keys still belong to the text while an error is open. Together with written, sent
    // and open it is the model that the page is compared with after every step.
    let isWriting = false
    /** the last thing that they did: a blank belongs to it */
    let hasWritten = false
    let quiet = 0
    const write = async (words: string, keys = () => page.keyboard.type(words)) => {
      written += words
      isWriting = hasWritten = true
      quiet = 0
      await keys()
    }
    for (let step = 0; step < 60; step++) {
      const action = random(12)
      if (action < 4) {
        // Words that begin with a blank are drawn only when the last thing done was writing.
        // Otherwise that blank could press a button of the dialog.
        await write(['sand ', 'news ', ' pads', ' a'][random(hasWritten ? 4 : 2)]!)
      }
      else if (action < 6 && awaited.length) {
        awaited.pop()!()
        // An error that arrives over none, right after writing, leaves the keyboard with the text,
        // even if an earlier pause had ended the writing.
        isWriting ||= !open && hasWritten
        open++
        quiet = 0
      }
      else if (action < 8) {
        // With an error open, writing ends after 1000 quiet milliseconds: one pause of 1100 is
        // enough, three of 300 make 900 and aren't.
        const time = [300, 1100][random(2)]!
        await page.clock.runFor(time)
        quiet += time
        // By then they have seen what has come.
        isWriting &&= !open || quiet < 1000
      }
      else if (action === 8 && open) {
        await page.keyboard.press('Tab')
        isWriting = hasWritten = false
      }
      else if (action === 9 && open) {
        // It closes them all.
        await page.keyboard.press('Escape')
        open = 0
      }
      else if (open && isWriting) {
        // While they write, Enter must neither close the error nor send the message, so it can
        // only be a new line.
        await write('\n', () => page.keyboard.press('Enter'))
      }
      else {
        // With an error open this closes one of them, by Space only if that can't belong to the
        // text. With none open, Enter sends what is written and empties the field.
        await page.keyboard.press(open && !hasWritten ? 'Space' : 'Enter')
        isWriting = hasWritten = false
        if (open) {
          open--
        }
        else {
          sent.push(written.trim())
          written = ''
        }
      }
      await expect(errors).toHaveCount(open)
      await expect(field).toHaveValue(written)
    }
    await page.clock.resume()
    // Enter in an empty field adds an empty text to sent, for which no request may come, so those
    // are filtered out.
    await expect.poll(() => instance.requests.filter(({ endpoint }) => endpoint === 'messaging/messages/create').map(({ body }) => body.text)).toEqual(sent.filter(Boolean))
  })
}
