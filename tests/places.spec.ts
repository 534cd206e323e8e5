/*
 * Checks that readers find their place again after Back, a reload, a change of tab or a sign-in.
 * Many tests take the same path: readTo scrolls a list until a text stands in the middle,
 * settledTopOf notes its height on the screen once it has stopped moving, and after the way there
 * and back topOf is polled until it comes within two pixels of that. Endpoints are held back where
 * a place has to be found before, or in spite of, a late answer. The remaining tests look at the
 * steps of the history, at muted words and at lists that grow or shrink.
 */
import type { Page } from '@playwright/test'
import { samplePictures } from '../instance/drive/samplePictures'
import { addPage } from './addPage'
import { expect, test } from './fixture'

test.use({ viewport: { width: 1280, height: 800 } })

/** Where on the screen something stands. */
function topOf(page: Page, text: RegExp) {
  // Measured from the upper edge of the window and not of the document, so it changes with
  // scrolling and is negative above the screen. Whole pixels let settledTopOf wait for a
  // difference of exactly 0.
  return page.getByText(text).first().evaluate(element => Math.round(element.getBoundingClientRect().top))
}
/**
 * 'instant' overrules smooth scrolling, so the new position holds when the call returns.
 */
const scroll = (page: Page, top: number) => page.evaluate(top => window.scroll({ top, behavior: 'instant' }), top)
const scrollY = (page: Page) => page.evaluate(() => Math.round(window.scrollY))

/** Where it stands once the rows around it are drawn. */
async function settledTopOf(page: Page, text: RegExp) {
  // NaN keeps the poll from ending on the first measurement. With tops of 400, 380 and 380 the
  // differences are NaN, -20 and 0, and 380 is returned.
  let top = Number.NaN
  await expect.poll(async () => {
    const before = top
    top = await topOf(page, text)
    return top - before
  }).toBe(0)
  return top
}

/** Reads a list on until a text stands in the middle of the screen. */
async function readTo(page: Page, text: RegExp) {
  await expect(async () => {
    // Far more than any list here is high, so each try lands at the current end, where the list
    // goes on loading. The short limit below makes the next try come soon.
    await scroll(page, 1_000_000)
    await expect(page.getByText(text)).toBeAttached({ timeout: 500 })
  }).toPass({ timeout: 20_000 })
  // Rows may still change their height after this, so whoever needs the exact place asks
  // settledTopOf next.
  await page.getByText(text).evaluate(element => element.scrollIntoView({ block: 'center', behavior: 'instant' }))
}

test('Back and each tab lead to the note that was being read', async ({ instance, signIn }) => {
  instance.addUser({ username: 'bob' })
  // The notes get from 0 to 11 further lines: Note 1 gets 7, Note 2 gets 14 % 12 = 2, Note 12
  // none. As the heights differ, a place can't be found again by counting rows of one size.
  for (let number = 1; number <= 90; number++)
    instance.addNote({ by: 'bob', text: `Note ${number}.${'\nA further line.'.repeat(number * 7 % 12)}` })
  const page = await signIn('amy')
  await instance.act('amy', 'following/create', { userId: instance.addUser({ username: 'cleo' }).user.id })
  await readTo(page, /^Note 30\./)
  const place = await settledTopOf(page, /^Note 30\./)

  await page.getByRole('navigation').getByRole('link', { name: 'Notifications' }).click()
  await expect(page).toHaveTitle(/^Notifications/)
  await page.goBack()
  // Less than 2 allows for one pixel of rounding.
  await expect.poll(async () => Math.abs(await topOf(page, /^Note 30\./) - place)).toBeLessThan(2)

  // The stream has told of all that is new.
  const asked = () => instance.requests.filter(({ endpoint }) => endpoint === 'pruffs/recommended-timeline').length
  // Counted before the tab is left and compared after the return: coming back to Social must not
  // ask the server for the list again.
  const before = asked()
  await page.getByRole('tab', { name: 'Following' }).click()
  await expect(page.getByRole('tab', { name: 'Following' })).toHaveAttribute('aria-selected', 'true')
  // Each tab has a place of its own, so the one opened for the first time starts at the top, and
  // Note 30 must still be found in the other.
  await expect.poll(() => scrollY(page)).toBe(0)
  await page.getByRole('tab', { name: 'Social' }).click()
  await expect.poll(async () => Math.abs(await topOf(page, /^Note 30\./) - place)).toBeLessThan(2)
  expect(asked()).toBe(before)
  // A click on the tab that is already chosen leads to the top instead of to the kept place.
  await page.getByRole('tab', { name: 'Social' }).click()
  await expect.poll(() => scrollY(page)).toBe(0)
})

test('Back and a reload lead to what was being read, though what stood above it on the screen has been deleted', async ({ instance, signIn }) => {
  instance.addUser({ username: 'bob' })
  for (let number = 1; number <= 40; number++)
    instance.addNote({ by: 'bob', text: `Note ${number}.${'\nA further line.'.repeat(2)}` })
  const page = await signIn('amy')
  await readTo(page, /^Note 10\./)
  const place = await settledTopOf(page, /^Note 10\./)
  // The window is 800 high and Note 10 stands around its middle, so a point at height 240 lies in
  // what stands above it. The first element there that belongs to a note gives the id.
  const above = () => page.evaluate(() => document.elementsFromPoint(500, 240).map(element => element.closest<HTMLElement>('[data-note-id]')).find(Boolean)!.dataset.noteId!)
  const first = await above()
  await page.getByRole('navigation').getByRole('link', { name: 'Notifications' }).click()
  await expect(page).toHaveTitle(/^Notifications/)
  await instance.act('bob', 'notes/delete', { noteId: first })
  await page.goBack()
  const isThereAgain = () => expect.poll(async () => Math.abs(await topOf(page, /^Note 10\./) - place)).toBeLessThan(2)
  await isThereAgain()

  // After the first deletion another note has moved to that point, so the id is read from the
  // screen again.
  const second = await above()
  // This leaves the client altogether, whereas the Back before it was a step within the running
  // client.
  await page.goto('about:blank')
  await instance.act('bob', 'notes/delete', { noteId: second })
  await page.goBack()
  // Waited for first, so that the place is measured without the deleted note and not on rows kept
  // from before.
  await expect(page.locator(`[data-note-id="${second}"]`).filter({ visible: true })).toHaveCount(0)
  await isThereAgain()
})

test('a reload leads back to the note that was being read, with newer ones behind their button', async ({ instance, signIn }) => {
  instance.addUser({ username: 'bob' })
  for (let number = 1; number <= 90; number++)
    instance.addNote({ by: 'bob', text: `Note ${number}.${'\nA further line.'.repeat(number * 7 % 12)}` })
  const page = await signIn('amy')
  await readTo(page, /^Note 45\./)
  const place = await settledTopOf(page, /^Note 45\./)
  const isThereAgain = () => expect.poll(async () => Math.abs(await topOf(page, /^Note 45\./) - place)).toBeLessThan(2)

  await page.reload()
  await isThereAgain()
  // Added before the reload, so the server's newest entries no longer are the ones the list had.
  // The place must hold all the same, and the new note has to wait behind the button.
  instance.addNote({ by: 'bob', text: 'What is new' })
  await page.reload()
  await isThereAgain()
  await expect(page.getByRole('button', { name: 'There are new pruffs!' })).toBeVisible()

  // Back, too, when the page above it was loaded anew.
  await page.getByRole('navigation').getByRole('link', { name: 'Notifications' }).click()
  await expect(page).toHaveTitle(/^Notifications/)
  // A reload discards what the running client had in memory, so the Back after it has to build the
  // timeline from what outlives a reload.
  await page.reload()
  await expect(page).toHaveTitle(/^Notifications/)
  await page.goBack()
  await isThereAgain()
  await page.getByRole('button', { name: 'There are new pruffs!' }).click()
  await expect(page.getByText('What is new')).toBeInViewport()
  await expect.poll(() => scrollY(page)).toBe(0)

  // Whoever goes there anew begins at the top.
  await page.reload()
  await expect(page.getByText('What is new')).toBeInViewport()
})

test('after a reload a list has its newest entries, too, whether or not the stream connects', async ({ instance, signIn }) => {
  instance.addUser({ username: 'bob' })
  for (let number = 1; number <= 140; number++)
    instance.addNote({ by: 'bob', text: `Note ${number}.` })
  const page = await signIn('amy', { path: '/@bob' })
  await readTo(page, /^Note 5\./)
  // The promise never resolves, so the socket is neither opened nor refused. The route covers only
  // sockets made after this call, which is why the reload follows it.
  await page.routeWebSocket(/streaming/, () => new Promise(() => {}))
  await page.reload()
  await expect(page.getByText(/^Note 5\./)).toBeInViewport()
  // Note 140 is the newest. That it is missing shows that the list came back around Note 5 and has
  // not reached its start yet.
  await expect(page.getByText(/^Note 140\./)).toHaveCount(0)
  await expect(async () => {
    await scroll(page, 0)
    await expect(page.getByText(/^Note 140\./)).toBeAttached({ timeout: 500 })
  }).toPass()
  // exec gives an array with the match, which Number turns into its number by way of a string:
  // ['137'] becomes 137.
  const numbers = (await page.getByText(/^Note \d+\./).allTextContents()).map(text => Number(/\d+/.exec(text)))
  // Expects 140, 139, 138 and so on without a break, so a gap, a double or a wrong order between
  // the kept part and the loaded one fails.
  expect(numbers).toEqual(numbers.map((_, index) => 140 - index))
})

test('whoever scrolls up on a person\'s page after a reload reads on, however many posts have come', async ({ instance, signIn }) => {
  instance.addUser({ username: 'bob' })
  const post = (from: number, to: number) => {
    for (let number = from; number <= to; number++)
      instance.addNote({ by: 'bob', text: `Note ${number}.` })
  }
  post(1, 40)
  const page = await signIn('amy', { path: '/@bob' })
  await readTo(page, /^Note 30\./)
  const place = await settledTopOf(page, /^Note 30\./)
  // The eighty new posts come above the place, so the way up from Note 30 leads over many that the
  // list did not have when it was left.
  post(41, 120)
  await page.reload()
  await expect.poll(async () => Math.abs(await topOf(page, /^Note 30\./) - place)).toBeLessThan(2)

  // Gives the number of the row at the middle of the screen. Where no row stands there the text is
  // empty, nothing matches, and the result is NaN.
  const read = () => page.evaluate(() => {
    const row = document.elementsFromPoint(500, 400).map(element => element.closest('.row')).find(row => row)
    return Number(/Note (\d+)/.exec(row?.textContent ?? '')?.[1])
  })
  let last = await read()
  // The wheel turns whatever lies under the pointer, so this has to come before the loop.
  await page.mouse.move(500, 400)
  while (last < 118) {
    await page.mouse.wheel(0, -300)
    // The first frame callback runs before the next paint and the second after it, so what the
    // wheel has caused is drawn before the row is read.
    await page.waitForFunction(() => new Promise(resolve => requestAnimationFrame(() => requestAnimationFrame(resolve))).then(() => true))
    // A slow server lets people wait where the list goes on.
    await expect.poll(read).not.toBeNaN()
    const next = await read()
    // From 50 the next may be 49 to 53: a turn of the wheel may slip back one or pass a few rows,
    // but a jump to another part of the list fails.
    expect(Math.abs(next - last - 1)).toBeLessThan(3)
    last = next
  }
  const numbers = (await page.getByText(/^Note \d+\./).allTextContents()).map(text => Number(/\d+/.exec(text)))
  // Counted down from whatever number comes first, as the list need not begin with the newest post
  // here.
  expect(numbers).toEqual(numbers.map((_, index) => numbers[0]! - index))
})

test('a timeline can be read to its end again when new notes have come since', async ({ instance, signIn }) => {
  instance.addUser({ username: 'bob' })
  for (let number = 1; number <= 50; number++)
    instance.addNote({ by: 'bob', text: `Note ${number}.` })
  const page = await signIn('amy')
  await readTo(page, /^Note 2\./)
  await page.reload()
  await expect(page.getByText(/^Note 2\./)).toBeInViewport()
  await page.keyboard.press('End')
  await expect(page.getByText(/^Note 1\./)).toBeInViewport()
  // At the true end of the list nothing may offer to load more.
  await expect(page.getByRole('button', { name: 'Load more' })).toHaveCount(0)
  // At the top new ones push old ones out.
  await expect(async () => {
    // Each try adds one more note, so the list keeps growing at its top until its oldest entries
    // are dropped.
    await scroll(page, 0)
    instance.addNote({ by: 'bob', text: 'What is new' })
    await expect(page.getByText(/^Note 1\./)).toHaveCount(0, { timeout: 500 })
  }).toPass()
  // Note 1 has just been dropped, so it can be reached only if the list still knows that it goes
  // on below.
  await readTo(page, /^Note 1\./)
})

test('after a reload further down what has gone is gone, and what was read is where it was', async ({ instance, signIn }) => {
  instance.addUser({ username: 'bob' })
  instance.addUser({ username: 'amy' })
  const notes: { id: string }[] = []
  for (let number = 1; number <= 30; number++) {
    notes.push(instance.addNote({ by: 'bob', text: `Note ${number}.${'\nA further line.'.repeat(3)}` }))
    await instance.act('amy', 'notes/favorites/create', { noteId: notes.at(-1)!.id })
  }
  const page = await signIn('amy', { path: '/my/favorites' })
  await readTo(page, /^Note 15\./)
  const place = await settledTopOf(page, /^Note 15\./)
  // The array starts with Note 1, so notes[16] is Note 17, the one looked for after the reload.
  await instance.act('amy', 'notes/favorites/delete', { noteId: notes[16]!.id })
  const isThereAgain = () => expect.poll(async () => Math.abs(await topOf(page, /^Note 15\./) - place)).toBeLessThan(2)
  await page.reload()
  await isThereAgain()
  // The place is checked before and after this, since the removal of the row is what could shift
  // it.
  await expect(page.getByText(/^Note 17\./)).toHaveCount(0)
  await isThereAgain()
})

test('a place outlives reloads of another page that has the same note', async ({ instance, signIn }) => {
  instance.addUser({ username: 'bob' })
  instance.addUser({ username: 'cleo' })
  let id = ''
  for (let number = 1; number <= 50; number++) {
    instance.addNote({ by: 'cleo', text: `Note ${number}.${'\nA further line.'.repeat(5)}` })
    // The only note of bob's, so his page shows it without the neighbours it has in the timeline.
    if (number === 10)
      id = instance.addNote({ by: 'bob', text: `What I read.${'\nA further line.'.repeat(12)}` }).id
  }
  const page = await signIn('amy')
  await readTo(page, /^What I read/)
  const place = await settledTopOf(page, /^What I read/)
  await page.locator(`[data-note-id="${id}"]`).getByRole('link', { name: 'bob' }).first().click()
  await expect(page).toHaveURL(/@bob/)
  // What these reloads keep for bob's page must not replace what was kept for the timeline, though
  // both know the note by the same id.
  for (let reload = 1; reload <= 2; reload++) {
    await page.reload()
    await expect(page.getByText('What I read')).toBeVisible()
  }
  // What stood around it is there without the server.
  const release = instance.hold('pruffs/recommended-timeline')
  await page.goBack()
  await expect.poll(async () => Math.abs(await topOf(page, /^What I read/) - place)).toBeLessThan(2)
  release()
})

test('each list on a person\'s page opens at its top, and its tabs stay in their place meanwhile', async ({ instance, visit }) => {
  const { user } = instance.addUser({ username: 'bob' })
  for (let number = 1; number <= 30; number++)
    instance.addNote({ by: user.username, text: `Note ${number}.${'\nA further line.'.repeat(5)}` })
  const page = await visit({ path: '/@bob', viewport: { width: 390, height: 800 } })
  await readTo(page, /^Note 12\./)
  const tab = page.getByRole('tab', { name: 'Pruffs and replies' })
  const { y } = (await tab.boundingBox())!
  // While the answer is held the old list is gone and the new one not there yet. A page that
  // shrank at that moment would let the tabs slip.
  const release = instance.hold('users/notes')
  await tab.click()
  await expect(page.getByText(/^Note 12\./)).toHaveCount(0)
  // Some fonts make a part of a pixel of it.
  expect(Math.abs((await tab.boundingBox())!.y - y)).toBeLessThan(1)
  release()
  // Note 30 is the newest and so the first of the list. The ratio of 1 asks for all of it to be in
  // view, where by default a single edge would do.
  await expect(page.getByText(/^Note 30\./)).toBeInViewport({ ratio: 1 })
})

test('a page that opens at another tab after a reload begins at its top', async ({ instance, signIn }) => {
  instance.addUser({ username: 'amy' })
  instance.addUser({ username: 'bob' })
  for (let number = 1; number <= 20; number++)
    instance.addNote({ by: 'bob', text: `Hello, @amy! (${number})` })
  const page = await signIn('amy', { path: '/my/notifications', viewport: { width: 1040, height: 800 } })
  await page.getByRole('tab', { name: 'Mentions' }).click()
  await readTo(page, /\(12\)/)
  await page.reload()
  // The page opens at its first tab, and the mention is listed there, too. The place kept for the
  // other tab must not be applied to it.
  await expect(page.getByText('(12)')).toBeAttached()
  // Two frames leave time for a late jump. Read at once, the 0 could be true only for the moment.
  await page.evaluate(() => new Promise(resolve => requestAnimationFrame(() => requestAnimationFrame(resolve))))
  expect(await scrollY(page)).toBe(0)
})

test('an opened answer stays where it is, whatever comes above it, and leads to all that follows', async ({ instance, signIn }) => {
  instance.addUser({ username: 'bob' })
  // Undefined at first, so Step 1 answers nothing and each later step answers the one before. The
  // loop ends with the id of Step 6, which all the answers below reply to.
  let replyId: string | undefined
  for (let number = 1; number <= 6; number++)
    replyId = instance.addNote({ by: 'bob', text: `Step ${number}.${'\nA further line.'.repeat(5)}`, replyId }).id
  for (let number = 1; number <= 35; number++)
    instance.addNote({ by: 'bob', text: `Answer ${number}.`, replyId })
  const release = instance.hold('notes/conversation')
  const page = await signIn('amy', { path: `/pruffs/${replyId}` })
  await expect(page.getByText('Answer 1.', { exact: true })).toBeVisible()
  // Step 5 can be measured while the conversation is held, so the place is known before the
  // earlier steps are put in above it.
  const place = await topOf(page, /^Step 5\./)
  release()
  await expect(page.getByText(/^Step 1\./)).toBeAttached()
  await expect.poll(async () => Math.abs(await topOf(page, /^Step 5\./) - place)).toBeLessThan(2)

  await page.getByRole('button', { name: 'Load more' }).click()
  // The answers that were there at first and the loaded ones together have to be all 35, with none
  // shown twice.
  await expect(page.getByText(/^Answer \d+\.$/)).toHaveCount(35)

  // The opened note itself is deleted. Its place has to say so, while the answers under it stay.
  await instance.act('bob', 'notes/delete', { noteId: replyId! })
  await expect(page.getByText('(deleted)')).toBeVisible()
  await expect(page.getByText('Answer 35.', { exact: true })).toBeAttached()
})

test('a thread is read on where it was left, after a reload and after signing in there', async ({ instance, visit }) => {
  instance.addUser({ username: 'bob' })
  instance.addUser({ username: 'amy', password: 'a long otter song' })
  let replyId: string | undefined
  for (let number = 1; number <= 6; number++)
    replyId = instance.addNote({ by: 'bob', text: `Step ${number}.${'\nA further line.'.repeat(5)}`, replyId }).id
  for (let number = 1; number <= 25; number++)
    instance.addNote({ by: 'bob', text: `Answer ${number}.${'\nA further line.'.repeat(3)}`, replyId })
  const page = await visit({ path: `/pruffs/${replyId}` })
  const answer = /^Answer 15\./
  await expect(page.getByText(/^Step 1\./)).toBeAttached()
  await page.getByText(answer).evaluate(element => element.scrollIntoView({ block: 'center', behavior: 'instant' }))
  const place = await settledTopOf(page, answer)
  const isThereAgain = () => expect.poll(async () => Math.abs(await topOf(page, answer) - place)).toBeLessThan(2)

  // Its parts come in any order.
  for (const part of ['notes/conversation', 'notes/children'] as const) {
    const release = instance.hold(part)
    await page.reload()
    // Step 1 comes with the conversation and the answers with the children. Each pass waits for
    // the part that isn't held, so the held one is sure to come last.
    await expect(page.getByText(part === 'notes/children' ? /^Step 1\./ : answer)).toBeAttached()
    release()
    await expect(page.getByText(/^Step 1\./)).toBeAttached()
    await isThereAgain()
  }

  // Signing in happens on the thread, and the place noted before the reloads is still the one to
  // be kept.
  await page.getByRole('button', { name: 'Sign In' }).click()
  await page.getByLabel('Username').fill('amy')
  await page.getByLabel('Password', { exact: true }).fill('a long otter song')
  await page.keyboard.press('Enter')
  await expect(page.getByRole('link', { name: 'Notifications' })).toBeVisible()
  await isThereAgain()
})

test('a Page and a gallery post are read on where they were left, however long the server takes', async ({ instance, signIn }) => {
  const { user: { id: userId } } = instance.addUser({ username: 'amy' })
  // Blank lines make each of the 90 lines a paragraph, so that the page is far higher than the 400
  // pixels it is scrolled by.
  const story = Array.from({ length: 90 }, (_, index) => `Line ${index}.`).join('\n\n')
  await addPage(instance, { content: [{ type: 'text', text: story }] })
  // Put straight into the database under an id chosen here, so that the gallery post can name the
  // file without an upload.
  instance.world.db.files.add({ ...samplePictures.dawn!.file, id: 'dawn', userId, createdAt: new Date().toISOString() })
  const { id } = await instance.act('amy', 'gallery/posts/create', { title: 'Ridges', description: story, fileIds: ['dawn'], isSensitive: false })
  const page = await signIn('amy')
  for (const [path, endpoint] of [['/@amy/pages/page', 'pages/show'], [`/gallery/${id}`, 'gallery/posts/show']] as const) {
    await page.goto(path)
    await expect(page.getByText('Line 1.')).toBeVisible()
    await scroll(page, 400)
    const release = instance.hold(endpoint)
    await page.reload()
    // Opening the page asks once and the reload a second time, so an even number means that the
    // second request has arrived and is being held. Releasing any sooner would test no delay at
    // all.
    await expect.poll(() => instance.requests.filter(request => request.endpoint === endpoint).length % 2).toBe(0)
    release()
    await expect.poll(() => scrollY(page)).toBe(400)
  }
})

test('Back closes what lies on top, one after the other, and then leaves the page', async ({ instance, signIn }) => {
  const { id } = instance.addNote({ by: instance.addUser({ username: 'bob' }).user.username, text: 'Below everything' })
  const page = await signIn('amy')
  // signIn has opened '/', and this adds the note's page after it. The last Back of the test needs
  // that step to go to.
  await page.goto(`/pruffs/${id}`)
  const form = page.getByRole('dialog')
  const openForm = () => page.getByRole('button', { name: 'Pruff', exact: true }).click()
  const openMenu = () => page.locator('footer').getByRole('button', { name: 'More!' }).click()

  await openForm()
  await form.getByRole('button', { name: /^Visi/ }).click()
  await expect(page.getByRole('radiogroup')).toBeVisible()
  // The choice of visibility lies over the form, so this Back closes the choice alone, and it
  // takes another for the form.
  await page.goBack()
  await expect(page.getByRole('radiogroup')).toHaveCount(0)
  await expect(form).toBeVisible()
  await page.goBack()
  await expect(form).toHaveCount(0)

  await openMenu()
  await expect(page.getByRole('menu')).toBeVisible()
  await page.goBack()
  await expect(page.getByRole('menu')).toHaveCount(0)
  await expect(page).toHaveURL(`/pruffs/${id}`)

  // What is closed in another way, or by a reload, leaves no step behind that does nothing.
  await openForm()
  // Escape goes to whatever has the focus, so it is pressed only when the form has taken it.
  await expect(form.locator('textarea')).toBeFocused()
  await page.keyboard.press('Escape')
  await expect(form).toHaveCount(0)
  await openForm()
  await expect(form).toBeVisible()
  await page.reload()
  await expect(page.getByText('Below everything')).toBeVisible()
  // The form was opened twice since, closed once by Escape and once by the reload. A step left
  // over from either would make this Back end at the note instead of at '/'.
  await page.goBack()
  await expect(page).toHaveURL('/')
})

test('muted words hold from the first note on a new device', async ({ instance, signIn }) => {
  instance.addUser({ username: 'amy' })
  instance.addNote({ by: instance.addUser({ username: 'bob' }).user.username, text: 'The butler did it' })
  // Stored before the client is first opened, as another device would have done.
  await instance.act('amy', 'i/registry/set', { scope: ['client', 'base'], key: 'mutedWords', value: [['butler']] })
  const release = instance.hold('i/registry/get-all')
  const page = await signIn('amy')
  // While the answer is held the client can't know the words, so the note shows. When the answer
  // comes, a note that is already drawn has to go as well.
  await expect(page.getByText('The butler did it')).toBeVisible()
  release()
  await expect(page.getByText('The butler did it')).toBeHidden()
})

test('a long list of people is read on where it was left, after Back and after a reload', async ({ instance, signIn }) => {
  const page = await signIn('amy')
  for (let number = 1; number <= 80; number++) {
    // From 0 to 3 lines of description: person1 gets 7 % 4 = 3 and person4 none, so that the rows
    // differ in height.
    const { user } = instance.addUser({ username: `person${number}`, description: 'A line.\n'.repeat(number * 7 % 4) })
    await instance.act('amy', 'following/create', { userId: user.id })
  }
  await page.goto('/@amy/following')
  await readTo(page, /^@person20$/)
  const place = await settledTopOf(page, /^@person20$/)
  const isThereAgain = () => expect.poll(async () => Math.abs(await topOf(page, /^@person20$/) - place)).toBeLessThan(2)
  await page.getByRole('navigation').getByRole('link', { name: 'Notifications' }).click()
  await expect(page).toHaveTitle(/^Notifications/)
  await page.goBack()
  await isThereAgain()
  await page.reload()
  await isThereAgain()
})

test('a page that gets shorter isn\'t held long by the widgets beside it', async ({ instance, signIn }) => {
  instance.addUser({ username: 'bob' })
  for (let number = 1; number <= 30; number++)
    instance.addNote({ by: 'bob', text: `Note ${number}.${'\nA further line.'.repeat(8)}` })
  const page = await signIn('amy')
  await readTo(page, /^Note 3\./)
  await page.mouse.move(500, 400)
  await page.mouse.wheel(0, -300)
  // Still far down the page, so there is a high scroll position that the shorter page could
  // wrongly be held to.
  await expect.poll(() => scrollY(page)).toBeGreaterThan(2000)
  // Hiding the notes shortens the page at one stroke. Its height then has to fall below the 2000
  // pixels it was scrolled past just before.
  await page.addStyleTag({ content: 'article { display: none !important }' })
  await expect.poll(() => page.evaluate(() => document.documentElement.scrollHeight)).toBeLessThan(2000)
})

test('more suggestions follow on those that are there, and leave nobody out', async ({ instance, signIn }) => {
  for (let number = 1; number <= 45; number++)
    instance.addUser({ username: `person${number}` })
  const page = await signIn('amy', { path: '/onboarding/follow-suggestions' })
  const people = page.getByRole('listitem').filter({ hasText: /@person\d/ })
  await expect(people).toHaveCount(20)
  // Following three changes who is left to suggest. If the server leaves them out, skipping 20 of
  // the remaining 42 would miss three people, and the list would end at 42 instead of 45.
  for (const index of [0, 1, 2])
    await people.nth(index).getByRole('button', { name: 'Follow', exact: true }).click()
  await expect(people.getByRole('button', { name: 'Unfollow' })).toHaveCount(3)
  const more = page.getByRole('button', { name: 'Show more' })
  // A click scrolls to its button where needed. Doing that beforehand keeps the movement out of
  // the place that is measured.
  await more.scrollIntoViewIfNeeded()
  const place = await scrollY(page)
  await more.click()
  await expect(people).toHaveCount(40)
  await expect.poll(async () => Math.abs(await scrollY(page) - place)).toBeLessThan(2)
  // The first two rounds brought 20 people each, so this one has just the last 5 to add.
  await more.click()
  await expect(people).toHaveCount(45)
})
