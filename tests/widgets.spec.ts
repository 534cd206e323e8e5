/*
 * Opens pages whose widgets and status bars are already in storage, and checks what they show,
 * what they ask of the server and what they leave behind. The user is added first, since the
 * storage key contains the id; the layout then goes in with signIn, before the client starts.
 * After that the tests act on the page or on the instance, and read the result from the page or
 * from the recorded frames and requests.
 */
import { expect, test } from './fixture'

/**
 * Each name serves twice: as the widget's name in the preferences and, after ".ovw-", as the class
 * it is found by.
 */
const kinds = ['calendar', 'clock', 'digitalClock', 'unixClock', 'rss', 'rssTicker', 'photos', 'slideshow', 'federation', 'instanceCloud', 'serverMetric', 'onlineUsers', 'jobQueue']
const layout = (id: string, preferences: object) => ({ [`panvex::base::${id}`]: preferences })

test('widgets of every kind stand twice, with emptied settings, and leave nothing behind', async ({ instance, signIn }) => {
  const { user } = instance.addUser({ username: 'amy' })
  // Holds the settings of different kinds together, so every widget also gets nulls for settings
  // that it may not have.
  const emptied = { url: null, height: null, fontSize: null, duration: null, refreshIntervalSec: null, size: null, view: null }
  // "clock" becomes the widgets "clock" with no settings and "clock2" with emptied ones, so the 13
  // kinds make 26 widgets.
  const widgets = kinds.flatMap(name => [{ name, id: name, place: null, data: {} }, { name, id: `${name}2`, place: null, data: emptied }])
  const page = await signIn('amy', { viewport: { width: 1280, height: 900 }, stored: layout(user.id, { widgets }) })
  for (const name of kinds)
    await expect(page.locator(`.ovw-${name}`)).toHaveCount(2)
  await expect(page.locator('.ovw-serverMetric').first()).toContainText('MEM')
  await expect(page.locator('.ovw-onlineUsers').first()).toHaveText('1 users are online')

  // Gives texts such as "connect 7". It is a function because the frames keep coming in.
  const channels = () => instance.frames.filter(({ body }) => ['serverStats', 'queueStats'].includes(String(body.channel))).map(({ type, body }) => `${type} ${body.id}`)
  // Widgets of a kind share their channel, and leave it with the last one.
  expect(channels()).toHaveLength(2)
  await page.getByRole('button', { name: 'Edit widgets' }).click()
  // Each name stands twice because each kind does: once the first widget is deleted, first() finds
  // the second.
  for (const name of ['Server metrics', 'Job Queue', 'Server metrics', 'Job Queue'])
    await page.locator('.item', { hasText: name }).first().getByRole('button', { name: 'Delete' }).press('Enter')
  await page.getByRole('button', { name: 'Done' }).click()
  // Takes the "7" out of "connect 7". Leaving is recognised by this id, so the two disconnects
  // must belong to the channels that were joined above.
  const ids = channels().map(frame => frame.split(' ')[1])
  await expect.poll(() => instance.frames.filter(({ type, body }) => type === 'disconnect' && ids.includes(String(body.id))).length).toBe(2)
})

test('a feed shows its news as they are, and a new address is asked at once', async ({ instance, signIn }) => {
  const { user } = instance.addUser({ username: 'amy' })
  // Has characters that mean something within an address. Were it encoded wrongly on its way, the
  // server would be asked for a different one.
  const url = 'https://news.example/feed?a=1&b=2#c+d'
  // Preferences from a backup may hold anything.
  const props = { url, refreshIntervalSec: 120, display: 'marquee', marqueeDuration: 100, innerHTML: 'hostile' }
  // Widget and first bar share the address. The second bar has no type and no settings, and must
  // still show its name.
  const page = await signIn('amy', { viewport: { width: 1280, height: 900 }, stored: layout(user.id, {
    widgets: [{ name: 'rss', id: 'r', place: null, data: { url } }],
    statusbars: [{ id: 's', type: 'rss', name: 'NEWS', size: 'veryLarge', black: true, props }, { id: 'n', type: null, name: 'EMPTY', props: {} }],
  }) })
  const feed = page.locator('.ovw-rss')
  await expect(feed.getByRole('link')).toHaveCount(6)
  await expect(feed.getByRole('link').first()).toHaveAttribute('rel', 'nofollow noopener')
  const asked = () => instance.requests.filter(({ endpoint }) => endpoint === 'fetch-rss').map(({ body }) => body.url)
  // Compared as sets, since widget and bar may each ask; what counts is that no other spelling of
  // the address was requested.
  expect(new Set(asked())).toEqual(new Set([url]))
  await expect(page.locator('.bar').first()).toContainText('NEWSThe ferry runs on time')
  await expect(page.locator('.bar').nth(1)).toHaveText('EMPTY')

  await feed.getByRole('button', { name: 'Settings' }).click()
  await page.getByRole('dialog').getByRole('textbox').fill('https://other.example/')
  // Set before OK, so that the request for the new address fails. Retry then has to ask for that
  // one and not for the old feed.
  instance.fail('fetch-rss')
  await page.getByRole('dialog').getByRole('button', { name: 'OK' }).click()
  await feed.getByRole('button', { name: 'Retry' }).click()
  await expect(feed.getByRole('link').first()).toContainText('other.example')
})

test('the notes of a list run through their bar', async ({ instance, signIn }) => {
  const { user } = instance.addUser({ username: 'amy' })
  const bob = instance.addUser({ username: 'bob' }).user
  // Put straight into the instance's data, with Bob as a member, so that his note belongs to the
  // list.
  instance.world.db.lists.add({ id: 'friends', name: 'Friends', ownerId: user.id, userIds: [bob.id] })
  // Written before the page opens: with 120 seconds between refreshes, it has to come with the
  // first request.
  const { id } = instance.addNote({ by: 'bob', text: 'hello from the list' })
  const props = { userListId: 'friends', refreshIntervalSec: 120, display: 'marquee', marqueeDuration: 100 }
  const page = await signIn('amy', { stored: layout(user.id, { statusbars: [{ id: 's', type: 'userList', name: 'LIST TL', props }] }) })
  const note = page.locator('.bar').getByRole('link', { name: 'hello from the list' })
  // The text runs through the bar, so this waits until it has come into sight.
  await expect(note.getByText('hello')).toBeInViewport()
  await expect(note).toHaveAttribute('href', `/pruffs/${id}`)
})

test('a picture that goes up appears among the photos', async ({ instance, signIn }) => {
  const { user, credential } = instance.addUser({ username: 'amy' })
  const page = await signIn('amy', { viewport: { width: 1280, height: 900 }, stored: layout(user.id, { widgets: [{ name: 'photos', id: 'p', place: null, data: {} }] }) })
  // Waits until the widget has loaded and found nothing. Otherwise the picture could come with the
  // first load and prove nothing.
  await expect(page.locator('.ovw-photos')).toContainText('nothing to see')
  const form = new FormData()
  form.set('i', credential)
  form.set('file', new Blob(['<svg xmlns="http://www.w3.org/2000/svg"/>'], { type: 'image/svg+xml' }), 'dot.svg')
  // Uploaded past the page, which therefore has to learn of the picture without having sent it.
  await fetch(`${instance.url}/api/drive/files/create`, { method: 'POST', body: form })
  await expect(page.locator('.ovw-photos').getByRole('img', { name: 'dot.svg' })).toBeVisible()
})

test('the settings of a slideshow open by right click on its picture', async ({ instance, signIn }) => {
  const { user, credential } = instance.addUser({ username: 'amy' })
  const folder = await instance.act('amy', 'drive/folders/create', { name: 'Pictures' }) as { id: string }
  const form = new FormData()
  form.set('i', credential)
  // Puts the picture into the folder that the widget's settings name below; the slideshow is given
  // no other.
  form.set('folderId', folder.id)
  form.set('file', new Blob(['<svg xmlns="http://www.w3.org/2000/svg" width="9" height="9"><rect width="9" height="9"/></svg>'], { type: 'image/svg+xml' }), 'dot.svg')
  await fetch(`${instance.url}/api/drive/files/create`, { method: 'POST', body: form })
  const page = await signIn('amy', { viewport: { width: 1280, height: 900 }, stored: layout(user.id, { widgets: [{ name: 'slideshow', id: 's', place: null, data: { folderId: folder.id } }] }) })
  const picture = page.locator('.ovw-slideshow img')
  // The picture has to be there before the click, as the menu is meant to open with it in place.
  await expect(picture.first()).toBeVisible()
  await page.locator('.ovw-slideshow').click({ button: 'right' })
  await page.getByRole('menuitem', { name: 'Settings' }).click()
  // The stored settings name nothing but the folder, so 300 is what the widget fills in for a
  // missing number.
  await expect(page.getByRole('dialog', { name: 'Slideshow' }).getByRole('spinbutton')).toHaveValue('300')
})

test('the console keeps its program, and stops it', async ({ instance, signIn }) => {
  const { user } = instance.addUser({ username: 'amy' })
  const page = await signIn('amy', { viewport: { width: 1280, height: 900 }, stored: layout(user.id, { widgets: [{ name: 'lumiscript', id: 'l', place: null, data: {} }] }) })
  const widget = page.locator('.ovw-lumiscript')
  // Repeats far more often than the test has time for, so the program can end only by being
  // stopped.
  await widget.getByRole('textbox').fill('~ 1000000000000 { <: "again" }')
  // Comes before the first run, so the program has to be kept from typing alone.
  await page.reload()
  await expect(widget.getByRole('textbox')).toHaveValue('~ 1000000000000 { <: "again" }')
  await widget.getByRole('button', { name: 'Run' }).click()
  // Output proves that the program is running; stopping it earlier might meet one that hasn't
  // begun.
  await expect(widget.getByRole('log')).toContainText('again')
  await widget.getByRole('button', { name: 'Stop' }).click()
  await expect(widget.getByRole('button', { name: 'Stop' })).toHaveCount(0)
})
