/*
 * Checks that a timeline shows each note once and in order, whether it comes with a page of
 * results, live, or after a lost connection, and that new notes don't move what is being read.
 * Notes are posted straight to the instance while a browser page is scrolled, swiped, reloaded or
 * cut off, and then the cards are compared with what was posted. To fix the order of events,
 * answers are held back and released later, or the test waits until a request or frame has been
 * recorded. Numbered texts such as "Note 3 of 44." tell the notes and the batches apart.
 */
import type { Page } from '@playwright/test'
import type { UsageSignal } from '@/core/api/endpoints/signals'
import { drag } from './finger'
import { expect, test } from './fixture'

const timeline = 'pruffs/recommended-timeline'

/** The first note in view, and where it stands. */
function inView(page: Page) {
  return page.evaluate(() => {
    // Cards that begin within the top 100 pixels are passed over, so the result is the first one
    // that starts below them. At least one card has to stand there.
    const card = [...document.querySelectorAll('article')].find(card => card.getBoundingClientRect().top > 100)!
    return { note: /Note \d+\./.exec(card.textContent)?.[0], top: card.getBoundingClientRect().top }
  })
}

test('a timeline grows while it is read, moves nothing that is being read, and can be read to its end', async ({ instance, signIn }) => {
  instance.addUser({ username: 'bob' })
  for (let number = 1; number <= 75; number++)
    instance.addNote({ by: 'bob', text: `Note ${number}.` })
  const page = await signIn('amy')
  const cards = page.locator('article')
  await expect(cards.first()).toContainText('Note 75.')

  instance.addNote({ by: 'bob', text: 'Live on top.' })
  await expect(cards.first()).toContainText('Live on top.')

  // A page that fails is asked for again when somebody wants it.
  instance.fail(timeline)
  // The wheel acts where the mouse is, so it is moved over the page first.
  await page.mouse.move(640, 600)
  await page.mouse.wheel(0, 20_000)
  await page.getByRole('button', { name: 'Load more' }).click()
  // These are 40 of the numbered notes and the one that came live.
  await expect(cards).toHaveCount(41)

  // The place is noted before anything new arrives. Afterwards the same note must stand there,
  // less than half a pixel off.
  const { note, top } = await inView(page)
  for (const text of ['First held back.', 'Second held back.'])
    instance.addNote({ by: 'bob', text })
  const news = page.getByRole('button', { name: 'There are new pruffs!' })
  await expect(news).toBeVisible()
  await expect.poll(() => inView(page)).toEqual({ note, top: expect.closeTo(top, 0) })

  // Each scroll may only bring the next page, so scrolling is repeated until the oldest note
  // shows. The short timeout keeps a vain attempt from taking long.
  await expect(async () => {
    await page.mouse.wheel(0, 20_000)
    await expect(page.getByText('Note 1.', { exact: true })).toBeVisible({ timeout: 500 })
  }).toPass()
  const texts = await cards.allTextContents()
  // The live note has no number and counts as 76. The list must then run from 76 down to 1, which
  // rules out gaps, doubles and a wrong order, and also shows that the two notes held back aren't
  // among the cards.
  expect(texts.map(text => Number(/Note (\d+)\./.exec(text)?.[1] ?? 76))).toEqual(Array.from({ length: 76 }, (_, index) => 76 - index))

  await news.click()
  // What was held back comes in with the newest first.
  await expect(cards.first()).toContainText('Second held back.')
  await expect(cards.nth(1)).toContainText('First held back.')
  await expect(news).toBeHidden()
})

for (const [way, count, phone, go] of [
  ['the button', 75, false, page => page.getByRole('button', { name: 'There are new pruffs!' }).click()],
  // One more is too many to wait: it comes on the way.
  ['the header', 29, false, page => page.locator('.pageHeader').click({ position: { x: 400, y: 5 } })],
  ['the house', 75, true, page => page.getByRole('button', { name: 'Home' }).click()],
] as [string, number, boolean, (page: Page) => Promise<void>][]) {
  test(`${way} leads to the newest, however many there are`, async ({ instance, signIn }) => {
    instance.addUser({ username: 'bob' })
    const post = (count: number) => Array.from({ length: count }, (_, index) => instance.addNote({ by: 'bob', text: `Note ${index + 1} of ${count}.` }))
    post(44)
    // Motion is allowed here, so the way to the top may take a while, and a note can arrive during
    // it. The phone case also needs a narrow window and a mobile user agent.
    const page = await signIn('amy', { reducedMotion: 'no-preference', ...phone && { viewport: { width: 375, height: 800 }, userAgent: 'Android Mobile' } })
    const cards = page.locator('article')
    await expect(cards).toHaveCount(10)
    // Scrolling to the end brings the next page, from 10 cards to 40, and leaves the reader far
    // from the top, where new notes are announced by the button.
    await page.evaluate(() => window.scrollTo(0, document.body.scrollHeight))
    await expect(cards).toHaveCount(40)
    post(count)
    await expect(page.getByRole('button', { name: 'There are new pruffs!' })).toBeVisible()
    await go(page)
    // Posted after the way up has begun. It must end on top of the batch, with nothing missing
    // between the two.
    instance.addNote({ by: 'bob', text: 'One more.' })
    await expect(cards.first()).toContainText('One more.')
    await expect(cards.nth(1)).toContainText(`Note ${count} of ${count}.`)
    await expect.poll(() => page.evaluate(() => window.scrollY)).toBe(0)
  })
}

test('a timeline under a window stays where it is read, however much comes in', async ({ instance, signIn }) => {
  instance.addUser({ username: 'bob' })
  const post = (count: number) => Array.from({ length: count }, (_, index) => instance.addNote({ by: 'bob', text: `Note ${index + 1} of ${count}.` }))
  post(25)
  const page = await signIn('amy')
  const [timeline, dialog] = [page.getByRole('main'), page.getByRole('dialog')]
  // The first page holds ten notes, 25 down to 16. Going to its last one brings the older notes,
  // among them number 12, which is read below.
  await timeline.getByText('Note 16 of 25.').scrollIntoViewIfNeeded()
  const read = timeline.locator('article').filter({ hasText: 'Note 12 of 25.' })
  await read.evaluate(note => note.scrollIntoView({ block: 'center' }))
  await read.getByRole('link', { name: 'bob', exact: true }).click({ button: 'right' })
  await page.getByRole('menuitem', { name: 'Open in window' }).click()
  // The timeline in the window is scrolled away from its top as well, so two of them are being
  // read when the notes come in.
  await dialog.getByText('Note 20 of 25.').evaluate(note => note.scrollIntoView({ block: 'center' }))
  const { y } = (await read.boundingBox())!
  post(30)
  // It is enough that the note is in the document, as it stands above what is in view. Only once
  // it is there does the check of the position mean anything.
  await expect(timeline.getByText('Note 29 of 30.')).toBeAttached()
  await expect.poll(() => read.boundingBox()).toMatchObject({ y: expect.closeTo(y, 0) })
})

test('whoever is led to the top while the server is asked what was missed ends at the newest', async ({ instance, signIn }) => {
  const post = (count: number) => Array.from({ length: count }, (_, index) => instance.addNote({ by: 'amy', text: `Note ${index + 1} of ${count}.` }))
  const page = await signIn('amy', { reducedMotion: 'no-preference' })
  post(44)
  await page.reload()
  const cards = page.locator('article')
  await expect(cards).toHaveCount(10)
  await page.evaluate(() => window.scrollTo(0, document.body.scrollHeight))
  await expect(cards).toHaveCount(40)
  // The page has grown since the last scroll, so its end lies further down now.
  await page.evaluate(() => window.scrollTo(0, document.body.scrollHeight))

  // The answer about what was missed is held until the header has been clicked, so it arrives when
  // the reader is already being led to the top.
  const release = instance.hold(timeline)
  // The wait is set up before the sockets drop, or the request could be over before anybody looked
  // for it.
  const asked = page.waitForRequest(`**/api/${timeline}`)
  instance.dropSockets()
  post(45)
  await asked
  await page.locator('.pageHeader').click({ position: { x: 400, y: 5 } })
  release()
  await expect(cards.first()).toContainText('Note 45 of 45.')
  await expect.poll(() => page.evaluate(() => window.scrollY)).toBe(0)
})

test('what comes live is there at once, though the server refuses to say what was missed', async ({ instance, signIn }) => {
  const page = await signIn('amy')
  instance.addNote({ by: 'amy', text: 'Before.' })
  const cards = page.locator('article')
  await expect(cards).toHaveText([/Before\./])
  // Only one request is refused. The next one reaches the server, and that is how the missed note
  // can still turn up.
  await page.route(`**/api/${timeline}`, route => route.fulfill({ status: 429, json: { error: { code: 'RATE_LIMIT_EXCEEDED' } } }), { times: 1 })
  const refused = page.waitForResponse(`**/api/${timeline}`)
  instance.dropSockets()
  instance.addNote({ by: 'amy', text: 'Missed.' })
  await refused
  instance.addNote({ by: 'amy', text: 'Live.' })
  // For a time the list has a gap: the live note is shown without waiting for the missed one.
  await expect(cards).toHaveText([/Live\./, /Before\./])
  // The missed note must go between the two and not on top. The longer timeout leaves room for a
  // later attempt.
  await expect(cards).toHaveText([/Live\./, /Missed\./, /Before\./], { timeout: 10_000 })
})

test('a note that comes while the first page is under way stands there once', async ({ instance, signIn }) => {
  instance.addUser({ username: 'bob' })
  instance.addNote({ by: 'bob', text: 'Old.' })
  // Held before amy signs in, so that the very first page of notes is caught.
  const release = instance.hold(timeline)
  const page = await signIn('amy')
  await expect.poll(() => instance.requests.some(({ endpoint }) => endpoint === timeline)).toBe(true)
  // The note may be posted only once the page has both asked for its notes and subscribed to the
  // live channel. From then on it could reach the client by either way, and must still show as one
  // card.
  await expect.poll(() => instance.frames.some(frame => JSON.stringify(frame).includes('hybridTimeline'))).toBe(true)
  instance.addNote({ by: 'bob', text: 'New.' })
  release()
  await expect(page.locator('article')).toHaveText([/New\./, /Old\./])
})

test('the notes are asked for before the client is loaded, and one that comes meanwhile isn\'t missed', async ({ instance, signIn }) => {
  instance.addUser({ username: 'bob' })
  instance.addNote({ by: 'bob', text: 'Old.' })
  const page = await signIn('amy')
  await expect(page.locator('article')).toHaveText([/Old\./])
  // What the host page has asked for at the very first start is what the client wants.
  const bodies = instance.requests.filter(({ endpoint }) => endpoint === timeline).map(({ body }) => body)
  // Each request for the timeline has to carry the same body as the first, otherwise an early
  // answer wouldn't fit what the client needs.
  expect(bodies).toEqual(bodies.map(() => bodies[0]))

  let release = () => {}
  const released = new Promise<void>(resolve => release = resolve)
  // Scripts wait for the promise and then go on their usual way. Until release is called, none of
  // the client's code from there can run.
  await page.route('**/assets/*.js', async (route) => {
    await released
    await route.fallback()
  })
  const asked = instance.requests.length
  // Waiting for the load event would never end here, as it needs the scripts that are being held.
  // "commit" returns as soon as the new document begins to arrive.
  await page.reload({ waitUntil: 'commit' })
  // Only requests made since the reload are looked at, so the timeline must have been asked for
  // without the held scripts.
  await expect.poll(() => instance.requests.slice(asked).map(({ endpoint }) => endpoint)).toContain(timeline)
  instance.addNote({ by: 'bob', text: 'New.' })
  release()
  await expect(page.locator('article')).toHaveText([/New\./, /Old\./])
})

for (const path of ['/', '/@bob']) {
  test(`notes that came while the connection was lost are there once it is back, at ${path}`, async ({ instance, signIn }) => {
    instance.addUser({ username: 'bob' })
    instance.addNote({ by: 'bob', text: 'Before.' })
    const page = await signIn('amy', { path })
    const cards = page.locator('article')
    await expect(cards).toHaveText([/Before\./])
    instance.dropSockets()
    // Posted right after the drop, so the note has to be fetched once the connection is back.
    instance.addNote({ by: 'bob', text: 'Meanwhile.' })
    await expect(cards).toHaveText([/Meanwhile\./, /Before\./])
  })
}

test('the chosen timeline is the one that opens next time', async ({ instance, signIn }) => {
  instance.addUser({ username: 'bob' })
  instance.addNote({ by: 'bob', text: 'By somebody else.' })
  const page = await signIn('amy')
  await expect(page.getByText('By somebody else.')).toBeVisible()
  await page.getByRole('tab', { name: 'Following' }).click()
  // Amy follows nobody, so an empty list proves that the other timeline is really the one shown.
  await expect(page.getByText('No pruffs')).toBeVisible()
  await page.reload()
  await expect(page.getByRole('tab', { name: 'Following' })).toHaveAttribute('aria-selected', 'true')
  await expect(page.getByText('No pruffs')).toBeVisible()
})

test('two windows keep their timelines over a reload, and a further one begins with the last', async ({ signIn }) => {
  const first = await signIn('amy')
  // Pages of one context share localStorage. The first window must still keep its own timeline
  // after the second has chosen another, while a new window takes up the latest choice.
  const second = await first.context().newPage()
  await second.goto('/')
  const following = (page: typeof first) => page.getByRole('tab', { name: 'Following' })
  await following(second).click()
  await expect(following(second)).toHaveAttribute('aria-selected', 'true')
  await first.reload()
  await expect(following(first)).toHaveAttribute('aria-selected', 'false')
  await second.reload()
  await expect(following(second)).toHaveAttribute('aria-selected', 'true')
  const third = await first.context().newPage()
  await third.goto('/')
  await expect(following(third)).toHaveAttribute('aria-selected', 'true')
})

test('swiping leads to the neighbouring timeline, scrolling and pulling do not', async ({ instance, signIn }) => {
  instance.addUser({ username: 'bob' })
  for (let number = 1; number <= 10; number++)
    instance.addNote({ by: 'bob', text: `Note ${number}.` })
  const page = await signIn('amy', { viewport: { width: 375, height: 800 }, hasTouch: true, isMobile: true, userAgent: 'Android Mobile' })
  await expect(page.getByText('Note 10.', { exact: true })).toBeVisible()
  const dragBy = (byX: number, byY: number) => drag(page, { x: 250, y: 300 }, { x: 250 + byX, y: 300 + byY })
  const social = page.getByRole('tab', { name: 'Social' })

  // A limit of 11 marks a request for the first page, so loading older notes isn't counted.
  const firstPages = () => instance.requests.filter(({ endpoint, body }) => endpoint === timeline && body.limit === 11).length
  const before = firstPages()
  // A drag of 20 pixels sideways and 250 down is a pull: it asks for the first page once more and
  // leaves the tab as it is.
  await dragBy(20, 250)
  await expect.poll(firstPages).toBe(before + 1)
  await expect(social).toHaveAttribute('aria-selected', 'true')

  // From x 250 to x 50 with only 20 pixels down counts as a swipe and leads to the next tab. The
  // opposite way leads back.
  await dragBy(-200, 20)
  await expect(page.getByRole('tab', { name: 'Following' })).toHaveAttribute('aria-selected', 'true')
  await dragBy(200, 20)
  await expect(social).toHaveAttribute('aria-selected', 'true')
})

test('an empty timeline waits for nothing that stands beside it', async ({ instance, signIn }) => {
  const page = await signIn('amy')
  // The handler neither answers nor aborts, so this script stays under way for good. The timeline
  // has to show itself and take in new notes regardless.
  await page.route('**/assets/FollowSuggestions-*.js', () => {})
  await page.reload()
  await expect(page.getByText('No pruffs')).toBeVisible()
  instance.addNote({ by: 'amy', text: 'Hello' })
  await expect(page.locator('article')).toHaveText(/Hello/)
})

test('the server learns at which place of the timeline a note was seen', async ({ instance, signIn }) => {
  instance.addUser({ username: 'bob' })
  // The later note stands on top: notes[1] is expected at position 0 and notes[0] at position 1.
  const notes = ['Below.', 'On top.'].map(text => instance.addNote({ by: 'bob', text }))
  await signIn('amy')
  const views = () => instance.requests
    .filter(({ endpoint }) => endpoint === 'algorithm/track-usage')
    .flatMap(({ body }) => body.signals as UsageSignal[])
    .filter(({ signalType }) => signalType === 'view')
    .map(({ contentId, context }) => [contentId, context.timelinePosition])
  // The comparison takes in the whole list, so a note reported twice would fail it.
  await expect.poll(views).toEqual([[notes[1]!.id, 0], [notes[0]!.id, 1]])
})

test('a timeline that is out of sight makes no sound', async ({ instance, signIn }) => {
  const [bob, cleo] = ['bob', 'cleo'].map(username => instance.addUser({ username }).user)
  const page = await signIn('amy', { stored: { 'orux:sound_note': { type: 'peldo/pirori', volume: 1 } } })
  await instance.act('amy', 'following/create', { userId: cleo!.id })
  const heard: string[] = []
  await page.exposeFunction('hear', (file: string) => heard.push(file))
  // This replaces play in the loaded document only, so the page must not be reloaded after it.
  // Each sound is noted by its address instead of being heard.
  await page.evaluate(() => HTMLMediaElement.prototype.play = function () {
    return (window as any).hear(this.src)
  })
  await page.getByRole('tab', { name: 'Following' }).click()
  await expect(page.getByText('No pruffs')).toBeVisible()
  // Amy follows cleo but not bob, so his note belongs only to a timeline she has left. It is
  // posted first, so its sound would have had time to be counted by the time cleo's is.
  instance.addNote({ by: bob!.username, text: 'To the others.' })
  instance.addNote({ by: cleo!.username, text: 'To followers.' })
  await expect(page.getByText('To followers.')).toBeVisible()
  await expect.poll(() => heard.length).toBeGreaterThan(0)
  expect(heard).toHaveLength(1)
})

test('an empty timeline follows when people join it', async ({ instance, signIn }) => {
  const { user: bob } = instance.addUser({ username: 'bob' })
  instance.addNote({ by: 'bob', text: 'Hello' })
  // Amy is added before she signs in because her id is part of the storage key for the widgets,
  // and the list has to exist before its address can be opened.
  const { user: amy } = instance.addUser({ username: 'amy' })
  const { id: listId } = await instance.act('amy', 'users/lists/create', { name: 'Friends' })
  const widgets = [{ name: 'timeline', id: 't', place: null, data: { src: 'home' } }]
  const page = await signIn('amy', { path: `/timeline/list/${listId}`, viewport: { width: 1280, height: 800 }, stored: { [`panvex::base::${amy.id}`]: { widgets } } })
  // Two timelines stand side by side: the list in the main part and the home timeline in a widget.
  // Joining the list must fill the first, and being followed the second.
  const [list, home] = [page.getByRole('main'), page.locator('.ovw-timeline')]
  for (const timeline of [list, home])
    await expect(timeline).toContainText('No pruffs')
  await instance.act('amy', 'users/lists/push', { listId, userId: bob.id })
  await expect(list.locator('article')).toContainText('Hello')
  await instance.act('amy', 'following/create', { userId: bob.id })
  await expect(home.locator('article')).toContainText('Hello')
})

for (const path of ['/@bob', '/search?q=tea', '/tags/tea', '/@amy/reactions']) {
  test(`whoever comes back to ${path} finds what is new, from another page or without a connection for a while`, async ({ instance, signIn }) => {
    instance.addUser({ username: 'bob' })
    instance.addUser({ username: 'amy' })
    // Each note is bob's, carries the tag and gets a reaction from amy, so it belongs to all four
    // lists: his profile, the search, the tag and her reactions.
    const post = (text: string) => instance.act('amy', 'notes/reactions/create', { noteId: instance.addNote({ by: 'bob', text }).id, reaction: '⭐' })
    await post('First #tea')
    const page = await signIn('amy', { path })
    const notes = page.getByRole('main').getByText(/^\w+ #tea/)
    await expect(notes).toHaveText(['First #tea'])
    await page.getByRole('navigation').getByRole('link', { name: 'Notifications' }).click()
    await expect(page).toHaveTitle(/Notifications/)
    // Posted while another page is shown; going back has to bring it without a reload.
    await post('Second #tea')
    await page.goBack()
    await expect(notes).toHaveText(['Second #tea', 'First #tea'])
    // This time the list stays in view and only the connection breaks before the third note.
    instance.dropSockets()
    await post('Third #tea')
    await expect(notes).toHaveText(['Third #tea', 'Second #tea', 'First #tea'])
  })
}

test('lists without a live channel are fresh when they are shown again', async ({ instance, signIn }) => {
  const { user: amy } = instance.addUser({ username: 'amy' })
  instance.addUser({ username: 'bob' })
  const page = await signIn('amy', { path: '/my/favorites' })
  const go = (name: string) => page.getByRole('navigation').getByRole('link', { name }).click()
  const favourite = instance.addNote({ by: 'bob', text: 'Worth keeping' })
  const cases: [tab: string, happen: () => unknown, text: string][] = [
    ['Mentions', () => instance.addNote({ by: 'bob', text: 'Hello @amy' }), 'Hello'],
    ['Direct pruffs', () => instance.addNote({ by: 'bob', text: 'A secret', visibility: 'specified', visibleUserIds: [amy.id] }), 'A secret'],
  ]
  await expect(page.getByText('No pruffs')).toBeVisible()
  for (const [tab, happen, text] of cases) {
    await go('Notifications')
    await page.getByRole('tab', { name: tab }).click()
    await expect(page.getByText('No pruffs')).toBeVisible()
    // In the second round the note is a favourite already, so a refusal is let pass.
    await instance.act('amy', 'notes/favorites/create', { noteId: favourite.id }).catch(() => {})
    await go('Favorites')
    await expect(page.getByRole('main')).toContainText('Worth keeping')
    // It happens while the favourites are shown. The tab was seen empty before, so on the return
    // that old, empty list must not be shown again.
    happen()
    await go('Notifications')
    await expect(page.getByRole('main').locator('article')).toContainText(text)
  }
})
