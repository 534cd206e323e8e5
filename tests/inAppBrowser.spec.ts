import type { Locator } from '@playwright/test'
import { expect, test } from './fixture'

test('opens a link above its note, and Back leads where it would have led before', async ({ instance, signIn }) => {
  // The loopback address has another name, and so the page is one from outside.
  const address = `${instance.url.replace('localhost', '127.0.0.1')}/sample/player.html`
  instance.addUser({ username: 'bob' })
  const before = instance.addNote({ by: 'bob', text: 'Before' })
  const { id } = instance.addNote({ by: 'bob', text: `Look: ${address}`, renoteId: before.id })
  // Two visits build the history that the rest relies on: first the page of the quoted note, then
  // that of the note with the link. One Back from the second has to lead to the first.
  const amy = await signIn('amy', { path: `/notes/${before.id}` })
  await amy.goto(`/notes/${id}`)

  // Both layers are dialogs. The browser is told by its name, which begins with the host, and the
  // question by its Cancel button.
  const browser = amy.getByRole('dialog', { name: /^127\.0\.0\.1/ })
  const question = amy.getByRole('dialog').filter({ has: amy.getByRole('button', { name: 'Cancel' }) })
  const open = async (answer: string) => {
    await amy.getByRole('link', { name: /player\.html/ }).first().click()
    await question.getByRole('button', { name: answer }).click()
    await expect(question).toHaveCount(0)
  }

  // Refusing comes first, so that the second call also shows that a refused link can be asked
  // about again.
  await open('Cancel')
  await open('OK')
  await expect(browser.getByText('Look:')).toBeVisible()
  // Back takes away the browser and leaves the note's page beneath it, so opening must have added
  // an entry of its own to the history.
  await amy.goBack()
  await expect(browser).toHaveCount(0)
  await expect(amy).toHaveURL(`/notes/${id}`)

  // A page of the app that is opened from here shows in the browser's place.
  await open('OK')
  await browser.getByText('Before').click()
  await expect(browser).toHaveCount(0)
  await expect(amy).toHaveURL(`/pruffs/${before.id}`)
  // From the quoted note, Back skips the browser and returns to the page that it was opened from.
  await amy.goBack()
  await expect(amy).toHaveURL(`/notes/${id}`)

  await open('OK')
  // Closing by the button has to remove the browser's history entry too. If that stayed behind,
  // the next Back would still end at the linking note and not at the one before it.
  await browser.getByRole('button', { name: 'Leave' }).click()
  await expect(browser).toHaveCount(0)
  await amy.goBack()
  await expect(amy).toHaveURL(`/notes/${before.id}`)

  await amy.goto('/')
  await open('OK')
  await expect(browser.getByText('Look:')).toBeVisible()

  await browser.getByRole('button', { name: 'Pruff', exact: true }).first().click()
  const form = amy.getByRole('dialog').locator('textarea')
  // Escape closes the topmost layer, the form, and the browser below it has to stay.
  await form.press('Escape')
  await expect(form).toHaveCount(0)
  await expect(browser).toBeVisible()
})

test('says who echoed the note, and leaves out the app that it came from', async ({ instance, signIn }) => {
  instance.addUser({ username: 'bob', name: 'Bob' })
  instance.addUser({ username: 'carol', name: 'Carol' })
  const { id } = instance.addNote({ by: 'bob', text: `Look: ${instance.url.replace('localhost', '127.0.0.1')}/sample/player.html`, pruffoFor: 'Pruffo for Web' })
  instance.addNote({ by: 'carol', renoteId: id })
  const amy = await signIn('amy', { path: '/@carol' })
  await amy.getByRole('link', { name: /player\.html/ }).first().click()
  await amy.getByRole('button', { name: 'OK' }).click()
  const browser = amy.getByRole('dialog', { name: /^127\.0\.0\.1/ })
  await expect(browser.getByText('Carol')).toBeVisible()
  await expect(browser.getByText('Look:')).toBeVisible()
  // A text that isn't there counts as hidden as well, so this check means something because the
  // lines above have waited for the note to show.
  await expect(browser.getByText('Pruffo for Web')).toBeHidden()
})

test('a page can\'t send the bar with its address away', async ({ instance, signIn }) => {
  instance.addUser({ username: 'bob' })
  const { id } = instance.addNote({ by: 'bob', text: `${instance.url.replace('localhost', '127.0.0.1')}/sample/player.html` })
  const amy = await signIn('amy', { path: `/notes/${id}` })
  // The replaced page tells its parent every 20 ms that somebody is scrolling down, which could
  // make a client that believes it slide its bar away. The route has to be in place before the
  // link opens.
  await amy.route('**/sample/player.html', route => route.fulfill({
    contentType: 'text/html',
    body: '<h1>Please sign in again</h1><script>setInterval(() => parent.postMessage({ type: "iframe-scroll", direction: "down", scrollY: 99 }, "*"), 20)</script>',
  }))
  await amy.getByRole('link', { name: /player\.html/ }).first().click()
  await amy.getByRole('button', { name: 'OK' }).click()
  const browser = amy.getByRole('dialog', { name: /^127\.0\.0\.1/ })
  await expect(browser.frameLocator('iframe').getByRole('heading')).toBeVisible()
  // Waits inside the client's window until one such message has arrived. Without this the bar
  // might be checked before the page has tried anything.
  await amy.evaluate(() => new Promise(resolve => window.addEventListener('message', resolve, { once: true })))
  await expect(browser.locator('header').first()).toBeInViewport({ ratio: 1 })
  await expect(browser.getByRole('button', { name: 'Leave' })).toBeVisible()
})

test('no page in a frame gets what is written into a field of the client', async ({ instance, signIn }) => {
  instance.addUser({ username: 'bob' })
  const { id } = instance.addNote({ by: 'bob', text: `https://example.com/films/river ${instance.url.replace('localhost', '127.0.0.1')}/sample/player.html` })
  const amy = await signIn('amy', { path: `/notes/${id}` })
  // This page grabs the focus for its own input every 30 ms. The star at the end of the pattern
  // also lets in addresses with something after the file name.
  await amy.route('**/sample/player.html*', route => route.fulfill({
    contentType: 'text/html',
    body: '<input id="field"><script>setInterval(() => field.focus(), 30)</script>',
  }))
  const frame = amy.locator('iframe')
  const hasTakenFocus = () => expect(frame).toBeFocused()
  // Waits until the frame has the focus, which proves that the page is at work, and then opens a
  // form over it. While the form is open the frame has to be hidden, and afterwards it has to be
  // back with an empty input.
  const write = async (button: Locator) => {
    await hasTakenFocus()
    await button.click()
    const field = amy.getByRole('dialog').locator('textarea')
    // Its first try comes sooner than anybody's first letter, and is its last.
    await expect(frame).toBeHidden()
    await expect(field).toBeFocused()
    // 18 characters at 30 ms apart take about 540 ms, time for some 18 attempts of the page. One
    // that succeeded would leave letters missing from the field.
    await amy.keyboard.type('Between you and me', { delay: 30 })
    await expect(field).toHaveValue('Between you and me')
    await field.fill('')
    await field.press('Escape')
    await expect(field).toHaveCount(0)
    await expect(frame).toBeVisible()
    await expect(frame.contentFrame().locator('input')).toHaveValue('')
  }

  await amy.getByRole('button', { name: 'Open video player' }).click()
  await write(amy.getByRole('button', { name: 'Pruff' }).first())
  // The player has to go before the link opens, since the frame's locator must match a single
  // iframe.
  await amy.getByRole('button', { name: 'Close video player' }).click()

  await amy.getByRole('link', { name: /player\.html/ }).first().click()
  await amy.getByRole('button', { name: 'OK' }).click()
  await write(amy.getByRole('dialog').getByRole('button', { name: 'Reply' }))
})
