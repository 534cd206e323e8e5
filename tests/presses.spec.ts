/*
 * Checks that a press acts on what its maker saw, and not on whatever has just slid under the
 * pointer or changed there. The usual path is to put users and data into `instance`, open a page
 * for amy, measure a place once, and press that same place again after chosen pauses. Presses from
 * `pointerOn` carry times of their own making, so the pauses count in the events' clock and not in
 * the test's running time. Results are read from two sides: what the page still shows, and which
 * calls `instance.requests` has recorded.
 */
import type { Locator, Page } from '@playwright/test'
import type { Instance } from '../instance'
import { samplePictures } from '../instance/drive/samplePictures'
import { addPage } from './addPage'
import { expect, test } from './fixture'

/**
 * Five entries for three rounds leave two at the end, so even the last stray press would have
 * something under it to hit.
 */
const people = ['bob', 'carol', 'dave', 'erin', 'fred']

/** Lists that grow shorter by a press, or move while others write. */
const lists: Record<string, { path: string, press: string, endpoint: string, fill: (instance: Instance) => Promise<unknown> }> = {
  'a stranger is let in': {
    path: '/my/follow-requests',
    press: 'Accept',
    endpoint: 'following/requests/accept',
    // The lock has to come before the follows: with it on, each of them waits as a request, and
    // those requests are what the page lists.
    fill: async (instance) => {
      const userId = instance.signIn('amy')!.user.id
      await instance.act('amy', 'i/update', { isLocked: true })
      for (const name of people)
        await instance.act(name, 'following/create', { userId })
    },
  },
  'somebody is taken out of a list': {
    path: '/my/lists/friends',
    press: 'Delete:',
    endpoint: 'users/lists/pull',
    // Written straight into the database. `signIn` is used here to look up ids, so everyone in
    // `people` must have been added as a user before this runs.
    fill: async ({ signIn, world }) => world.db.lists.add({ id: 'friends', name: 'Friends', ownerId: signIn('amy')!.user.id, userIds: people.map(name => signIn(name)!.user.id) }),
  },
  'a program is shut out': {
    path: '/settings/authorized-apps',
    press: 'Delete',
    endpoint: 'i/revoke-token',
    // One token for each name, all belonging to amy, so that the five entries on her page can be
    // told apart.
    fill: async (instance) => {
      for (const name of people)
        await instance.act('amy', 'orauth/gen-token', { session: null, name, permission: [] })
    },
  },
  'a message is deleted': {
    path: '/@amy/live',
    press: 'Delete',
    endpoint: 'live-chat/delete',
    // Amy owns the stream and the others write in it. Their texts differ, and the calls are
    // awaited one by one, which keeps the messages in the order of `people`.
    fill: async (instance) => {
      const { id: streamId } = await instance.act('amy', 'live/create', { title: 'Sea', autoPost: false })
      for (const name of people)
        await instance.act(name, 'live-chat/create', { streamId, text: `I am ${name}` })
    },
  },
}

/** A real mouse or finger that says itself when it presses, and for how long: on a busy machine the second half of a double click would come too late. */
async function pointerOn(page: Page, kind: 'mouse' | 'finger', { x, y }: { x: number, y: number }) {
  // Playwright's own mouse and touch calls take no timestamp, so the events go through the
  // DevTools protocol, which Chromium alone offers.
  const devtools = await page.context().newCDPSession(page)
  // The protocol counts in seconds, while `Date.now()` and the pauses are in milliseconds.
  let timestamp = Date.now() / 1000
  // The mouse moves here once and then rests, so later presses come without any movement before
  // them. A finger has no place until it touches.
  if (kind === 'mouse')
    await page.mouse.move(x, y)
  return async (pause: number) => {
    // Nothing waits here; the pause is just added to the clock. Presses after 1000 and then 30 are
    // stamped 1.00 s and 1.03 s past the start, even if the machine took two seconds between them.
    timestamp += pause / 1000
    // Both halves carry the same timestamp, so a press has no length of its own and the pause is
    // exactly the gap between two presses.
    for (const type of ['mousePressed', 'mouseReleased'] as const) {
      if (kind === 'mouse')
        await devtools.send('Input.dispatchMouseEvent', { type, x, y, timestamp, button: 'left', clickCount: 1 })
      else
        await devtools.send('Input.dispatchTouchEvent', { type: type === 'mousePressed' ? 'touchStart' : 'touchEnd', timestamp, touchPoints: type === 'mousePressed' ? [{ x, y }] : [] })
    }
  }
}

/**
 * Gives a point in the viewport as it is now, such as x 30 for a box at 10 that is 40 wide. It
 * doesn't follow the element afterwards, which is the point: the next entry moves under it. The
 * element must be visible, or there is no box.
 */
async function middleOf(element: Locator) {
  const { x, y, width, height } = (await element.boundingBox())!
  return { x: x + width / 2, y: y + height / 2 }
}

for (const [story, { path, press, endpoint, fill }] of Object.entries(lists)) {
  for (const kind of ['mouse', 'finger'] as const) {
    test(`${story} by a double click, and nobody else: ${kind}`, async ({ instance, signIn }) => {
      // Users come before `fill`, which signs them in or acts in their names.
      for (const username of ['amy', ...people])
        instance.addUser({ username })
      await fill(instance)
      const amy = await signIn('amy', { path, hasTouch: kind === 'finger' })
      // Anchored at the start, so a button that merely has the word further on in its name isn't
      // counted.
      const buttons = amy.getByRole('main').getByRole('button', { name: new RegExp(`^${press}`) })
      await expect(buttons).toHaveCount(people.length)
      const pressAfter = await pointerOn(amy, kind, await middleOf(buttons.first()))
      // Counts different bodies, not calls: the same entry asked for twice is one, while a second
      // entry hit by accident makes two.
      const meant = () => new Set(instance.requests.filter(request => request.endpoint === endpoint).map(({ body }) => JSON.stringify(body))).size

      // Each round takes away one entry and then presses again too soon. In the first, five become
      // four, the press 30 ms later must change nothing, and one body has been sent; after the
      // third, two are left and three bodies sent.
      for (const [done, pause] of [30, 200, 500].entries()) {
        // After a look it's meant.
        await expect(async () => {
          // A press that was held back is simply tried again, a further second on by the events'
          // clock.
          await pressAfter(1000)
          await expect(buttons).toHaveCount(people.length - done - 1, { timeout: 3000 })
        }).toPass()
        await pressAfter(pause)
        // What has been asked for arrives first.
        await amy.evaluate(() => fetch('/favicon.ico'))
        expect(meant()).toBe(done + 1)
      }
    })
  }
}

test('who goes on pressing closes one error after the other', async ({ instance, signIn }) => {
  instance.addUser({ username: 'bob' })
  for (const text of ['Tea', 'Milk']) {
    instance.addNote({ by: 'bob', text })
    instance.fail('notes/reactions/create', { message: text, code: 'BUSY', id: text })
  }
  const amy = await signIn('amy')
  await expect(amy.locator('article')).toHaveCount(2)
  // Both clicks happen in one go inside the page, so the dialog of the first error can't get in
  // the way of the second like.
  await amy.evaluate(() => document.querySelectorAll<HTMLElement>('article button[aria-label="Like"]').forEach(button => button.click()))
  const errors = amy.getByRole('dialog')
  await expect(errors).toHaveCount(2)
  const pressAfter = await pointerOn(amy, 'mouse', await middleOf(errors.last().getByRole('button', { name: 'Got it!' })))
  // Counted from the first press, these fall at 0, 300 and 600 ms. The second is ignored and the
  // third closes the other error, so an ignored press must not start the wait anew.
  for (const [pause, left] of [[1000, 1], [300, 1], [300, 0]] as const) {
    await pressAfter(pause)
    await expect(errors).toHaveCount(left)
  }
})

test('whoever is let in leaves the list at the press, and is back if the server refuses', async ({ instance, signIn }) => {
  for (const username of ['amy', ...people])
    instance.addUser({ username })
  await lists['a stranger is let in']!.fill(instance)
  const amy = await signIn('amy', { path: '/my/follow-requests' })
  const buttons = amy.getByRole('main').getByRole('button', { name: 'Accept' })
  const names = () => buttons.evaluateAll(buttons => buttons.map(button => button.ariaLabel))
  await expect(buttons).toHaveCount(people.length)
  const before = await names()
  // Holding the answer back keeps the refusal from arriving before the shortened list has been
  // seen.
  const release = instance.hold('following/requests/accept')
  instance.fail('following/requests/accept', { message: 'Too fast', code: 'RATE_LIMIT', id: 'x1' })
  await buttons.nth(1).click()
  // `toSpliced` returns a copy without the second name and leaves `before` whole for the last
  // check, which wants that name back in its old place.
  await expect.poll(names).toEqual(before.toSpliced(1, 1))
  release()
  await amy.getByRole('dialog').getByRole('button', { name: 'Got it!' }).click()
  await expect.poll(names).toEqual(before)
})

test('whoever double-clicks "Follow" follows, and isn\'t asked whether to stop that', async ({ instance, signIn }) => {
  instance.addUser({ username: 'eve' })
  const amy = await signIn('amy', { path: '/@eve' })
  const pressAfter = await pointerOn(amy, 'mouse', await middleOf(amy.getByRole('button', { name: 'Follow', exact: true })))
  await pressAfter(1000)
  await expect(amy.getByRole('button', { name: 'Unfollow' })).toBeVisible()
  await pressAfter(300)
  // Waits for a frame, so that a dialog opened by the press could have appeared; a count of zero
  // would otherwise pass at once.
  await amy.evaluate(() => new Promise(requestAnimationFrame))
  await expect(amy.getByRole('dialog')).toHaveCount(0)
  // The same place does open the question after a full second, which shows that the press before
  // was held back and didn't just miss.
  await pressAfter(1000)
  await expect(amy.getByRole('dialog')).toBeVisible()
})

test('whoever double-clicks a picture sees it', async ({ instance, signIn }) => {
  const { id: userId } = instance.addUser({ username: 'amy' }).user
  instance.addUser({ username: 'bob' })
  instance.world.db.files.add({ ...samplePictures.dawn!.file, id: 'dawn', userId: instance.signIn('bob')!.user.id, createdAt: new Date().toISOString() })
  const { id } = instance.addNote({ by: 'bob', text: 'Dawn', fileIds: ['dawn'] })
  await instance.act('bob', 'messaging/messages/create', { userId, fileId: 'dawn' })
  const amy = await signIn('amy', { path: `/notes/${id}` })

  const pressNote = await pointerOn(amy, 'mouse', await middleOf(amy.locator('[data-file] img')))
  await pressNote(1000)
  const viewer = amy.locator('.pswp')
  // Neither on its way in nor out
  const isStill = () => viewer.evaluate(async (viewer) => {
    // Five frames give a fade that has just begun time to lower the opacity.
    for (let frame = 0; frame < 5; frame++)
      await new Promise(requestAnimationFrame)
    return getComputedStyle(viewer).opacity === '1'
  })
  await expect.poll(isStill).toBe(true)
  await pressNote(500)
  // Asked once and not polled: a viewer on its way out must fail here.
  expect(await isStill()).toBe(true)
  await pressNote(1000)
  await expect(viewer).toHaveCount(0)

  await amy.goto('/my/messaging/bob')
  const pressChat = await pointerOn(amy, 'mouse', await middleOf(amy.getByRole('article').getByRole('img', { name: 'dawn' })))
  await pressChat(1000)
  await expect(amy.getByRole('dialog')).toBeVisible()
  await pressChat(500)
  await amy.evaluate(() => new Promise(requestAnimationFrame))
  await expect(amy.getByRole('dialog')).toHaveCount(1)
  await pressChat(1000)
  await expect(amy.getByRole('dialog')).toHaveCount(0)
})

/** Lines that stand in a form by their place alone. */
const forms = {
  'a poll\'s choices': { path: '/share', begin: 'Poll', add: 'Add', line: /^Choice/, texts: ['10:00', '11:00', '12:00'] },
  'an app\'s addresses': { path: '/settings/api', begin: 'Add redirect URI', add: 'Add redirect URI', line: /^Redirect URI/, texts: ['http://localhost:3000', 'http://localhost:3001', 'http://localhost:3002'] },
}

for (const [what, { path, begin, add, line, texts }] of Object.entries(forms)) {
  test(`a double click takes one line out of ${what}`, async ({ signIn }) => {
    const amy = await signIn('amy', { path })
    await amy.getByRole('button', { name: begin, exact: true }).click()
    const lines = amy.getByRole('textbox', { name: line })
    // `count()` below doesn't wait, so the form has to be there first.
    await expect(lines).not.toHaveCount(0)
    for (const [index, text] of texts.entries()) {
      // Adds a line just when the form began with too few. Enter on the button keeps the mouse out
      // of it until the presses that matter.
      if (await lines.count() <= index)
        await amy.getByRole('button', { name: add, exact: true }).press('Enter')
      await lines.nth(index).fill(text)
    }
    const pressAfter = await pointerOn(amy, 'mouse', await middleOf(amy.getByRole('button', { name: `: ${texts[0]}` })))
    await pressAfter(1000)
    await expect(lines).toHaveCount(2)
    await pressAfter(300)
    await amy.evaluate(() => new Promise(requestAnimationFrame))
    // With 10:00 gone, 11:00 stands first under the resting mouse. Checking its value as well as
    // the count shows that the right line went.
    await expect(lines).toHaveCount(2)
    await expect(lines.first()).toHaveValue(texts[1]!)
  })
}

test('whoever deletes what has come under their finger as others write is asked first', async ({ instance, signIn }) => {
  for (const username of ['amy', ...people])
    instance.addUser({ username })
  const { id: streamId } = await instance.act('amy', 'live/create', { title: 'Sea', autoPost: false })
  const write = (text: string) => instance.act('bob', 'live-chat/create', { streamId, text })
  for (let count = 1; count <= 30; count++)
    await write(`message ${count}`)
  const amy = await signIn('amy', { path: '/@amy/live', hasTouch: true })
  // `nth` counts from zero, and a locator is looked up afresh at each use. The handle in `before`
  // therefore pins down the very element that lay at this place.
  const button = amy.getByRole('main').getByRole('button', { name: 'Delete' }).nth(28)
  // Once the list has come to rest.
  await button.click({ trial: true })
  const place = await middleOf(button)
  const before = await amy.evaluateHandle(({ x, y }) => document.elementFromPoint(x, y)!.closest('button'), place)
  await write('One more')
  // As soon as another one lies there. On a busy machine the driver's own finger would be too late.
  await amy.evaluate(async ({ before, place: { x, y } }) => {
    const found = () => document.elementFromPoint(x, y)!.closest('button')
    // Goes on until a different button lies at the point; `null` means that the point is between
    // buttons for the moment.
    while ([before, null].includes(found()))
      await new Promise(requestAnimationFrame)
    found()!.click()
    // What has been asked for arrives first.
    await fetch('/favicon.ico')
  }, { before, place })
  const deleted = () => instance.requests.filter(({ endpoint }) => endpoint === 'live-chat/delete').length
  expect(deleted()).toBe(0)
  const question = amy.getByRole('dialog', { name: 'delete "message' })
  await question.getByRole('button', { name: 'OK' }).click()
  await expect.poll(deleted).toBe(1)
})

test('what a window from elsewhere has covered takes no press before a look', async ({ instance, signIn }) => {
  instance.addUser({ username: 'eve' })
  const amy = await signIn('amy', { path: '/@eve' })
  const follow = amy.getByRole('button', { name: 'Follow', exact: true })
  const { x, y, width, height } = (await follow.boundingBox())!
  const follows = () => instance.requests.filter(({ endpoint }) => endpoint === 'following/create').length
  // That window has taken the mouse with it until it closes, and brings it back under a press.
  await amy.mouse.move(x + width / 2, y + height / 2)
  await amy.mouse.move(-1, -1)
  await amy.mouse.move(x + width / 2, y + height / 2)
  await amy.evaluate(() => window.dispatchEvent(new Event('focus')))
  await amy.mouse.down()
  await amy.mouse.up()
  expect(follows()).toBe(0)
  // Tries follow 700 ms apart, as `toPass` would by default start with much shorter gaps that
  // leave no time for a look.
  await expect(async () => {
    await amy.mouse.down()
    await amy.mouse.up()
    expect(follows()).toBe(1)
  }).toPass({ intervals: [700] })
})

test('whoever comes back to the window and goes on pressing elsewhere is held up once at most', async ({ instance, signIn }) => {
  instance.addUser({ username: 'bob' })
  for (const text of ['Tea', 'Milk', 'Honey', 'Bread'])
    instance.addNote({ by: 'bob', text })
  const amy = await signIn('amy', { hasTouch: true })
  const likes = amy.getByRole('main').getByRole('button', { name: 'Like', exact: true })
  await expect(likes).toHaveCount(4)
  // From below, as a reaction makes its note taller.
  const places = await Promise.all((await likes.all()).reverse().map(middleOf))
  await amy.evaluate(() => window.dispatchEvent(new Event('focus')))
  const fingers = await Promise.all(places.map(place => pointerOn(amy, 'finger', place)))
  // Each finger presses once, with a clock begun at nearly the same moment, so the presses fall at
  // about 100, 550, 1000 and 1450 ms. If the first is held up, the other three must still get
  // through.
  for (const [index, pressAfter] of fingers.entries())
    await pressAfter(100 + 450 * index)
  await expect.poll(() => instance.requests.filter(({ endpoint }) => endpoint === 'notes/reactions/create').length).toBeGreaterThanOrEqual(3)
})

test('a Page\'s post button sends just the words that its reader sees', async ({ instance, signIn }) => {
  instance.addUser({ username: 'eve' })
  await addPage(instance, {
    content: [
      { type: 'canvas', name: 'drawing', width: 20, height: 20 },
      { type: 'textInput', name: 'words', text: 'Words', default: 'tea' },
      { type: 'post', text: `I like {words}${'\n'.repeat(30)}and EveCoin`, attachCanvasImage: true, canvasId: 'drawing' },
    ],
  }, 'eve')
  const amy = await signIn('amy', { path: '/@eve/pages/page' })
  const said = amy.getByRole('textbox', { name: 'Posting form' })
  await expect(said).toContainText('I like')
  // The whole text has to show without scrolling, down to the words after thirty line breaks; the
  // slack of under two pixels is for rounding.
  expect(await said.evaluate(element => element.scrollHeight - element.clientHeight)).toBeLessThan(2)

  const post = amy.getByRole('main').getByRole('button', { name: 'Pruff', exact: true })
  await expect(post).toBeEnabled()
  // The words change just before the press …
  await amy.getByLabel('Words').evaluate(async (field: HTMLInputElement) => {
    // Setting `value` from a script fires no event, so the page hears of the new word through the
    // one sent by hand.
    field.value = 'beer'
    field.dispatchEvent(new InputEvent('input', { bubbles: true }))
    await new Promise(resolve => requestAnimationFrame(() => requestAnimationFrame(resolve)))
    document.querySelector<HTMLElement>('main button[aria-label="Pruff"]')!.click()
  })
  // … and after it, while the picture is on its way.
  const release = instance.hold('drive/files/create')
  await post.click()
  // The upload is recorded although its answer is held, which proves that the press has been taken
  // before the word changes again.
  await expect.poll(() => instance.requests.some(({ endpoint }) => endpoint === 'drive/files/create')).toBe(true)
  await amy.getByLabel('Words').evaluate((field: HTMLInputElement) => {
    field.value = 'wine'
    field.dispatchEvent(new InputEvent('input', { bubbles: true }))
  })
  await expect(said).toContainText('wine')
  release()
  const sent = () => instance.requests.filter(({ endpoint }) => endpoint === 'notes/create').map(({ body }) => (body as { text: string }).text)
  // Two clicks were made, yet one note is expected, with the word shown at the accepted press:
  // beer, neither the tea before it nor the wine typed during the upload.
  await expect.poll(sent).toEqual([`I like beer${'\n'.repeat(30)}and EveCoin`])
})
