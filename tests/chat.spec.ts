/*
 * Plays conversations between signed-in windows and a test instance, and checks what is shown,
 * sent and counted as read. Tests first arrange trouble and then act: `hold` delays an endpoint
 * until the function it returns is called, `fail` and `lose` spoil an answer, and `dropSockets`
 * cuts the stream. News reaches a page through answers or through the stream, and many tests make
 * one of them late or silent to see whether the page still ends up right. `instance.act` lets
 * somebody act without a window.
 */
import type { Page } from '@playwright/test'
import type { Instance } from '../instance'
import { expect, test } from './fixture'

const field = (page: Page) => page.getByRole('textbox', { name: 'Message', exact: true })
/**
 * Takes what is there at this moment, possibly an empty list, without waiting. Where messages are
 * still coming, callers poll it.
 */
const texts = (page: Page) => page.locator('.text').allTextContents()
/**
 * `exact` matters for numbered messages: "message 5" would otherwise match "message 50" too.
 */
const bubble = (page: Page, text: string) => page.locator('.text').getByText(text, { exact: true })
/**
 * The person must have been added before; for an unknown name the `!` silences the types and
 * reading `user` would throw.
 */
const idOf = (instance: Instance, username: string) => instance.signIn(username)!.user.id

/**
 * Returns once Enter is pressed, not once the message has arrived, so callers wait for its effect
 * themselves. For somebody with `enterSendsMessage` off the same call merely adds a line break.
 */
async function say(page: Page, text: string): Promise<void> {
  await field(page).fill(text)
  await field(page).press('Enter')
}

/**
 * Stores messages directly in the database, without passing through the endpoint. They lie a
 * minute apart and end a minute ago: with a count of 3, messages 0, 1 and 2 are three, two and one
 * minutes old.
 */
function write(instance: Instance, by: string, to: string, count: number): void {
  const start = Date.now() - count * 60_000
  for (let index = 0; index < count; index++) {
    const createdAt = new Date(start + index * 60_000)
    // The id is built from the time in base 36, so ids sort in the order of the dates. `isRead`
    // keeps this history from counting as unread.
    instance.world.db.messages.add({ id: `0${createdAt.getTime().toString(36)}`, createdAt: createdAt.toISOString(), userId: idOf(instance, by), recipientId: idOf(instance, to), text: `message ${index}`, isRead: true })
  }
}

/** Into the field that has the focus. */
async function pastePictures(page: Page, ...names: string[]): Promise<void> {
  await page.evaluate((names) => {
    const clipboardData = new DataTransfer()
    // The files share the same bytes and differ only in name.
    const content = Uint8Array.from(atob('R0lGODlhAQABAIAAAAAAAP///yH5BAEAAAAALAAAAAABAAEAAAIBRAA7'), letter => letter.charCodeAt(0))
    names.forEach(name => clipboardData.items.add(new File([content], name, { type: 'image/gif' })))
    // `bubbles` lets a listener further up the page receive the paste, and `cancelable` lets it
    // keep the browser from handling it as well.
    document.activeElement!.dispatchEvent(new ClipboardEvent('paste', { clipboardData, bubbles: true, cancelable: true }))
  }, names)
}

/**
 * The id is fixed, so this serves one group per instance. The owner stands in `ownerId` alone and
 * isn't repeated in `userIds`.
 */
function makeGroup(instance: Instance, owner: string, ...others: string[]): string {
  return instance.world.db.groups.add({ id: 'walkers', name: 'Walkers', ownerId: idOf(instance, owner), userIds: others.map(username => idOf(instance, username)) }).id
}

test('a group in four windows agrees while connections drop, answers are slow and requests fail', async ({ instance, signIn }) => {
  const people = ['amy', 'ben', 'cleo']
  people.forEach(username => instance.addUser({ username }))
  const path = `/my/messaging/group/${makeGroup(instance, 'amy', 'ben', 'cleo')}`
  // Windows 0 and 3 both belong to amy, so her messages must also turn up in a window that didn't
  // send them.
  const pages = await Promise.all([...people, 'amy'].map(username => signIn(username, { path })))
  // Four clients start at once.
  await Promise.all(pages.map(page => expect(field(page)).toBeEnabled({ timeout: 30_000 })))

  for (let round = 0; round < 4; round++) {
    // Round 0 merely delays sending. Rounds 1 and 3 cut the stream and delay the list; round 2
    // cuts the stream, delays sending and makes the list fail.
    const release = instance.hold(round % 2 ? 'messaging/messages' : 'messaging/messages/create')
    if (round)
      instance.dropSockets()
    if (round === 2)
      instance.fail('messaging/messages')
    // Two in a row from each.
    await Promise.all(pages.map(async (page, window) => {
      await say(page, `${round} ${window} a`)
      await say(page, `${round} ${window} b`)
    }))
    release()
  }

  // Four rounds, four windows and two messages make 32 texts. Both sides are sorted, so this step
  // finds missing and doubled messages but says nothing yet about their order.
  const expected = [0, 1, 2, 3].flatMap(round => pages.flatMap((_, window) => [`${round} ${window} a`, `${round} ${window} b`])).sort()
  for (const page of pages)
    await expect.poll(async () => (await texts(page)).sort(), { timeout: 20_000 }).toEqual(expected)
  // How the windows interleave can't be foretold, so the first window's order is taken as the
  // measure for the others.
  const order = await texts(pages[0]!)
  for (const [window, page] of pages.entries()) {
    expect(await texts(page)).toEqual(order)
    await expect(field(page)).toHaveValue('')
    // Everybody's own words stand in the order in which they were written.
    const own = order.filter(text => text[2] === String(window))
    // In "2 3 a" the third character is the window, here 3 in round 2. For one window alphabetical
    // order equals the order of writing, since round and letter both rise.
    expect(own).toEqual([...own].sort())
  }
})

test('what couldn\'t be sent comes back in front of what was typed since, and outlives the page', async ({ instance, signIn }) => {
  instance.addUser({ username: 'ben' })
  const amy = await signIn('amy', { path: '/my/messaging/ben' })
  await expect(field(amy)).toBeFocused()
  const release = instance.hold('messaging/messages/create')
  // The failure is held back too, which leaves time to type "three" while the first two are still
  // on their way.
  instance.fail('messaging/messages/create', { message: 'Not now.' })
  await say(amy, 'one')
  await say(amy, 'two')
  await field(amy).pressSequentially('three')
  const onItsWay = amy.locator('.composer .line')
  await expect(onItsWay).toHaveText(['one', 'two'])
  await expect(onItsWay.last()).toBeVisible()
  release()
  await expect(amy.getByText('Failed to send message')).toBeVisible()
  await expect(amy.getByText('Not now.')).toBeVisible()
  await amy.getByRole('button', { name: 'Got it!' }).click()
  // Unsent messages return in the order in which they were written, one to a line, ahead of the
  // newer text.
  await expect(field(amy)).toHaveValue('one\ntwo\nthree')
  await expect(onItsWay).toHaveCount(0)

  await amy.reload()
  await expect(field(amy)).toHaveValue('one\ntwo\nthree')
  await field(amy).press('Enter')
  // What came back is now one message of three lines, not three messages.
  await expect.poll(() => texts(amy)).toEqual(['one\ntwo\nthree'])
  // The second reload shows that the text now comes from the server and that the stored draft has
  // been cleared.
  await amy.reload()
  await expect.poll(() => texts(amy)).toEqual(['one\ntwo\nthree'])
  await expect(field(amy)).toHaveValue('')
})

test('a message whose answer was lost isn\'t left to be sent twice', async ({ instance, signIn }) => {
  instance.addUser({ username: 'ben' })
  const amy = await signIn('amy', { path: '/my/messaging/ben' })
  await expect(field(amy)).toBeEnabled()
  // The server has it; neither its answer nor the stream tells.
  await amy.route('**/api/messaging/messages/create', async (route) => {
    const { i, ...message } = route.request().postDataJSON()
    // The sockets go before the message is stored, so the stream can't carry it to this page. The
    // aborted answer then looks like a failure, although the message exists.
    instance.dropSockets()
    await instance.act('amy', 'messaging/messages/create', message)
    await route.abort()
  })
  // With the list failing as well, the page has no means of finding out that its message arrived,
  // and has to give the text back.
  await amy.route('**/api/messaging/messages', route => route.abort())
  await say(amy, 'hello')
  await expect(amy.getByText('Failed to send message')).toBeVisible()
  await amy.keyboard.press('Enter')
  await expect(field(amy)).toHaveValue('hello')
  await amy.unrouteAll()
  // Now the list can be fetched again. The page must recognise its own message there and empty the
  // field, or a further Enter would send it a second time.
  await expect.poll(() => texts(amy)).toEqual(['hello'])
  await expect(field(amy)).toHaveValue('')
})

test('a long conversation is read back to its beginning without a jump, and searched', async ({ instance, signIn }) => {
  instance.addUser({ username: 'ben' })
  instance.addUser({ username: 'amy' })
  write(instance, 'ben', 'amy', 100)
  const amy = await signIn('amy', { path: '/my/messaging/ben', viewport: { width: 390, height: 800 } })
  await expect(bubble(amy, 'message 99')).toBeInViewport()

  const older = amy.getByRole('button', { name: 'Load older messages' })
  // Of the 100 messages the page starts with 50 to 99; one click reaches back to 20 and the next
  // to 0.
  for (const oldest of [50, 20]) {
    const first = bubble(amy, `message ${oldest}`)
    await older.scrollIntoViewIfNeeded()
    // Measured after scrolling and right before the click, so that any difference later comes from
    // the older messages put in above.
    const { y } = (await first.boundingBox())!
    await older.click()
    // The message just before the old end proves that the insertion has happened; measuring sooner
    // would compare two unchanged positions.
    await expect(bubble(amy, `message ${oldest - 1}`)).toBeAttached()
    expect(Math.abs((await first.boundingBox())!.y - y)).toBeLessThan(2)
  }

  // Whoever reads further up isn't disturbed by what is new.
  const read = bubble(amy, 'message 30')
  await read.scrollIntoViewIfNeeded()
  // Moves away from the newest messages, since a reader at the end of the list would be expected
  // to follow them.
  await amy.locator('.message-list').evaluate(list => list.scrollBy(0, -100))
  const { y } = (await read.boundingBox())!
  await instance.act('ben', 'messaging/messages/create', { userId: idOf(instance, 'amy'), text: 'something new' })
  await expect(amy.getByRole('button', { name: 'Newest messages' })).toContainText('1')
  expect(Math.abs((await read.boundingBox())!.y - y)).toBeLessThan(2)
  await amy.getByRole('button', { name: 'Newest messages' }).click()
  await expect(bubble(amy, 'something new')).toBeInViewport()

  await expect(older).toBeHidden()
  await amy.getByRole('button', { name: 'Search' }).click()
  await amy.getByRole('textbox', { name: 'Search in this conversation' }).fill('SAGE 7')
  // Case doesn't matter, and parts of words count: "message 7" and "message 70" to "message 79"
  // make 11.
  await expect.poll(async () => (await texts(amy)).length).toBe(11)
  await amy.keyboard.press('Escape')
  // The hundred written at the start and "something new".
  await expect.poll(async () => (await texts(amy)).length).toBe(101)
})

test('messages are answered, reacted to, copied and deleted, by mouse, touch and keyboard', async ({ instance, signIn }) => {
  instance.addUser({ username: 'ben' })
  const amy = await signIn('amy', { path: '/my/messaging/ben' })
  // ben gets a touch screen, a narrow window and the preference that Enter doesn't send, which the
  // end of this test depends on.
  const ben = await signIn('ben', { path: '/my/messaging/amy', hasTouch: true, viewport: { width: 390, height: 800 }, preferences: { enterSendsMessage: false } })
  await expect(field(ben)).toBeEnabled()
  await expect(field(amy)).toBeEnabled()
  // Typed letter by letter, because the notice on the other side depends on typing that is still
  // going on.
  await field(amy).pressSequentially('Shall we?')
  await expect(ben.getByText('typing...')).toBeVisible()
  await field(amy).press('Enter')
  const asked = (page: Page) => page.locator('article', { hasText: 'Shall we?' }).first()
  await expect(asked(amy).getByTitle('Read')).toBeVisible()

  // A long press
  const finger = await ben.context().newCDPSession(ben)
  const { x, y } = (await asked(ben).boundingBox())!
  await finger.send('Input.dispatchTouchEvent', { type: 'touchStart', touchPoints: [{ x: x + 20, y: y + 20 }] })
  // The finger stays down until the bar appears. A tap by Playwright lifts at once, which is why
  // this press is sent through the devtools protocol.
  await expect(ben.getByRole('toolbar')).toBeVisible()
  await finger.send('Input.dispatchTouchEvent', { type: 'touchEnd', touchPoints: [] })
  await ben.getByRole('toolbar').getByRole('button', { name: 'React' }).tap()
  await ben.getByRole('button', { name: '🎉' }).tap()
  await expect(ben.getByTitle('You reacted')).toBeVisible()
  await expect(amy.getByTitle('1 person reacted')).toBeVisible()
  // The failed try must leave ben's reaction as it was, so that the same button can be pressed
  // again once the error is dismissed.
  instance.fail('messaging/messages/reactions/toggle-reaction')
  await amy.getByTitle('1 person reacted').click()
  await expect(amy.getByText('Failed to add reaction')).toBeVisible()
  await amy.keyboard.press('Enter')
  await amy.getByTitle('1 person reacted').click()
  await expect(ben.getByTitle('You and 1 other')).toBeVisible()

  await asked(amy).hover()
  await amy.getByRole('button', { name: 'Reply' }).click()
  await say(amy, 'I would.')
  await expect(ben.locator('blockquote')).toContainText('Shall we?')

  await expect(bubble(amy, 'I would.')).toBeVisible()
  await field(amy).focus()
  // How many stops lie between the field and the message isn't fixed, so this steps back until a
  // message has the focus, five times at most.
  for (let stop = 0; stop < 5 && !await amy.locator('article:focus').count(); stop++)
    await amy.keyboard.press('Shift+Tab')
  // Nothing hovers over the message on purpose here: the keyboard's focus has to bring up the bar
  // with its four buttons.
  await expect(amy.getByRole('toolbar').getByRole('button')).toHaveCount(4)
  await amy.getByRole('button', { name: 'Delete' }).press('Enter')
  await expect(bubble(ben, 'I would.')).toBeHidden()
  await expect.poll(() => texts(amy)).toEqual(['Shall we?'])

  // Who has chosen so writes lines with Enter.
  await say(ben, 'Yes.')
  // ben's Enter has just broken the line, so this continues on the second one, and Control+Enter
  // sends both together.
  await field(ben).pressSequentially('Now.')
  await field(ben).press('Control+Enter')
  await expect.poll(() => texts(amy)).toEqual(['Shall we?', 'Yes.\nNow.'])
})

test('a finger that scrolls holds no message, and what comes up under a mouse on its way takes no press', async ({ instance, signIn }) => {
  ['amy', 'ben'].forEach(username => instance.addUser({ username }))
  write(instance, 'amy', 'ben', 40)
  const ben = await signIn('ben', { path: '/my/messaging/amy', hasTouch: true, isMobile: true, viewport: { width: 390, height: 800 } })
  const { x, y } = (await bubble(ben, 'message 35').boundingBox())!
  // With the page's clock under control, the time of a long press can pass without waiting for it.
  await ben.clock.install()
  const finger = await ben.context().newCDPSession(ben)
  // The first event puts the finger down and nine more move it, 90 pixels in all. It isn't lifted,
  // so a press that ignored the movement would still be running.
  for (let way = 0; way < 100; way += 10)
    await finger.send('Input.dispatchTouchEvent', { type: way ? 'touchMove' : 'touchStart', touchPoints: [{ x: x + 10, y: y + 10 + way }] })
  await ben.clock.runFor(600)
  await expect(ben.getByRole('toolbar')).toHaveCount(0)

  // In a narrow window the bar of the last message comes over the end of the one above.
  const amy = await signIn('amy', { path: '/my/messaging/ben', viewport: { width: 600, height: 800 } })
  const { x: left, y: top, width, height } = (await bubble(amy, 'message 38').boundingBox())!
  // Five pixels inside the right edge, at half height: a double click there selects the last word,
  // "38", unless something lies on top of it.
  const end = [left + width - 5, top + height / 2] as const
  // Starting 100 pixels lower leads the pointer across the last message, whose bar comes up on the
  // way.
  await amy.mouse.move(end[0], end[1] + 100)
  await amy.mouse.move(...end, { steps: 10 })
  await amy.mouse.dblclick(...end, { delay: 30 })
  expect(await amy.evaluate(() => String(getSelection()))).toBe('38')
  // Also when they hesitate on their way: time passes more slowly here than the test.
  const devtools = await amy.context().newCDPSession(amy)
  await devtools.send('Animation.enable')
  // At a hundredth of the speed an animation of 100 ms takes ten seconds, so the bar is still on
  // the move when the pointer arrives.
  await devtools.send('Animation.setPlaybackRate', { playbackRate: 0.01 })
  await bubble(amy, 'message 39').hover()
  await expect(amy.getByRole('toolbar')).toBeVisible()
  // The "38" selected before would otherwise satisfy the next check even if the new double click
  // hit something else.
  await amy.evaluate(() => getSelection()!.empty())
  await amy.mouse.move(...end, { steps: 3 })
  await amy.mouse.dblclick(...end, { delay: 30 })
  expect(await amy.evaluate(() => String(getSelection()))).toBe('38')
  // A press caught by the bar could have deleted the message that it belongs to.
  await expect(bubble(amy, 'message 39')).toBeVisible()
})

test('a slow answer to one\'s own reaction takes back no newer one', async ({ instance, signIn }) => {
  ['amy', 'ben'].forEach(username => instance.addUser({ username }))
  // Hides the helper of the same name: ben acts through the server here and needs no window.
  const say = (text: string) => instance.act('ben', 'messaging/messages/create', { userId: idOf(instance, 'amy'), text })
  const { id: messageId } = await say('Shall we?')
  const react = (reaction: string) => instance.act('ben', 'messaging/messages/reactions/toggle-reaction', { messageId, reaction })
  await react('🎉')
  const amy = await signIn('amy', { path: '/my/messaging/ben' })
  const release = instance.hold('messaging/messages/reactions/toggle-reaction')
  // Waiting starts before the click, so the answer can't slip by unnoticed.
  const answered = amy.waitForResponse('**/toggle-reaction')
  await amy.getByTitle('1 person reacted').click()
  // Shown while the answer is still held back, so it has come by another way.
  await expect(amy.getByTitle('You and 1 other')).toBeVisible()
  // ben takes his first reaction back and gives another one. The answer to amy's press, still on
  // its way, knows nothing of either step.
  await react('🎉')
  await react('👍')
  await expect(amy.getByTitle('1 person reacted')).toBeVisible()
  release()
  await answered
  // A later message makes a reliable end point: once it is visible, the page has had its chance to
  // act on the old answer.
  await say('Well?')
  await expect(bubble(amy, 'Well?')).toBeVisible()
  // Two reactions with one person each, and a third chip without a number. Had the old answer won,
  // the first would count two again.
  await expect(amy.locator('.chip')).toHaveText([/1/, /1/, ''])
})

test('whoever presses a reaction again before it shows gives it once', async ({ instance, signIn }) => {
  ['amy', 'ben'].forEach(username => instance.addUser({ username }))
  const { id: messageId } = await instance.act('ben', 'messaging/messages/create', { userId: idOf(instance, 'amy'), text: 'Shall we?' })
  await instance.act('ben', 'messaging/messages/reactions/toggle-reaction', { messageId, reaction: '🎉' })
  const amy = await signIn('amy', { path: '/my/messaging/ben' })
  // Exposes the promise's resolver, so the test decides when requests go on. Until then the server
  // hears of no press, and the page can't show one as done.
  let pass = () => {}
  const isSlow = new Promise<void>(resolve => pass = resolve)
  await amy.route('**/toggle-reaction', async (route) => {
    await isSlow
    await route.continue()
  })
  // Both presses happen before anything has changed on the screen. Sent twice, the toggle would
  // take back what it has just given.
  await amy.getByTitle('1 person reacted').dblclick()
  pass()
  await expect(amy.getByTitle('You and 1 other')).toBeVisible()
  await say(amy, 'Yes!')
  await expect(bubble(amy, 'Yes!')).toBeVisible()
  // Checked again after a later message, because a second toggle might have arrived after the
  // first check.
  await expect(amy.getByTitle('You and 1 other')).toBeVisible()
})

test('a message that ends with a chosen name comes back when it can\'t be sent', async ({ instance, signIn }) => {
  instance.addUser({ username: 'albert' })
  const amy = await signIn('amy', { path: '/my/messaging/albert', hasTouch: true, isMobile: true, viewport: { width: 390, height: 800 } })
  await field(amy).tap()
  await amy.keyboard.type('Hey @')
  // A phone's keyboard composes each word, and isn't told that the choice has ended one.
  const keyboard = await amy.context().newCDPSession(amy)
  // Leaves "al" as an unfinished composition, as a phone does, so the name is chosen while the
  // browser still regards the word as open.
  await keyboard.send('Input.imeSetComposition', { text: 'al', selectionStart: 2, selectionEnd: 2 })
  await amy.getByRole('option', { name: 'albert' }).tap()
  instance.fail('messaging/messages/create')
  await field(amy).press('Enter')
  await expect(amy.getByText('Failed to send message')).toBeVisible()
  // The full name comes back and not the two composed letters, and no space trails behind it.
  await expect(field(amy)).toHaveValue('Hey @albert')
})

test('an error that comes while a word is composed leaves it to be finished', async ({ instance, signIn }) => {
  instance.addUser({ username: 'ben' })
  const amy = await signIn('amy', { path: '/my/messaging/ben' })
  await expect(field(amy)).toBeFocused()
  await amy.clock.install()
  const release = instance.hold('messaging/messages/create')
  instance.fail('messaging/messages/create')
  await say(amy, 'Hello')
  const keyboard = await amy.context().newCDPSession(amy)
  // From here the word is open: the characters stand in the field but aren't committed yet.
  await keyboard.send('Input.imeSetComposition', { text: 'にほん', selectionStart: 3, selectionEnd: 3 })
  release()
  await expect(amy.getByText('Failed to send message')).toBeVisible()
  // Three seconds pass with the error showing. A dialog that took the focus in this time would
  // break off the composition.
  await amy.clock.runFor(3000)
  await keyboard.send('Input.insertText', { text: '日本' })
  // The finished word replaces what was being composed, and the unsent "Hello" is put in front
  // without disturbing it.
  await expect(field(amy)).toHaveValue('Hello\n日本')
  // The dialog takes the focus after all, but not before the word is finished.
  await amy.clock.runFor(1100)
  await expect(amy.getByRole('button', { name: 'Got it!' })).toBeFocused()
})

test('who says what is told unseen, and of what comes only what is new', async ({ instance, signIn }) => {
  ['amy', 'ben'].forEach(username => instance.addUser({ username }))
  write(instance, 'ben', 'amy', 60)
  const amy = await signIn('amy', { path: '/my/messaging/ben' })
  // Status regions may be on the page while empty, so just those that hold some text are
  // considered.
  const told = amy.getByRole('status').filter({ hasText: /\S/ })
  await amy.getByRole('button', { name: 'Load older messages' }).click()
  // The first load of 60 messages reaches back to message 10, so message 5 can come only from the
  // older ones.
  await expect(bubble(amy, 'message 5')).toBeAttached()
  // The list itself has to keep quiet, or loading older messages would have them read out as if
  // they were new. A separate status region does the telling.
  await expect(amy.getByRole('log')).toHaveAttribute('aria-live', 'off')
  await say(amy, 'Hello')
  // A string has to match the whole text, so this also fails if older messages are announced along
  // with the new one.
  await expect(told).toHaveText('You: Hello')
  await instance.act('ben', 'messaging/messages/create', { userId: idOf(instance, 'amy'), text: 'Who is there?' })
  await expect(told).toHaveText('ben: Who is there?')
  await expect(amy.locator('.cluster').last()).toHaveText(/^ben: Who is there\?/)
})

test('nobody hears that a reaction or a deletion has failed when only its answer was lost', async ({ instance, signIn }) => {
  instance.addUser({ username: 'ben' })
  const amy = await signIn('amy', { path: '/my/messaging/ben' })
  await say(amy, 'Shall we?')
  const message = bubble(amy, 'Shall we?')
  await message.hover()
  await amy.getByRole('button', { name: 'React' }).click()
  // Here the server carries out the reaction and just the answer goes astray, so the page must
  // learn of the success in another way.
  instance.lose('messaging/messages/reactions/toggle-reaction')
  await amy.getByRole('button', { name: '🎉' }).click()
  await expect(amy.getByTitle('You reacted')).toBeVisible()
  await message.hover()
  instance.lose('messaging/messages/delete')
  const answered = amy.waitForResponse('**/messages/delete')
  await amy.getByRole('button', { name: 'Delete' }).click()
  // Looking for a dialog before the answer is in would prove nothing, since an error could still
  // follow.
  await answered
  await expect(message).toHaveCount(0)
  await expect(amy.getByRole('dialog')).toHaveCount(0)
})

test('inbox, navigation and a second device agree on what is unread', async ({ instance, signIn }) => {
  ['ben', 'cleo'].forEach(username => instance.addUser({ username, name: username }))
  const amy = await signIn('amy', { path: '/my/messaging' })
  // Signed in separately under the same name, this window plays the second device.
  const elsewhere = await signIn('amy', { path: '/my/messaging' })
  await expect(elsewhere.getByText('No conversations yet')).toBeVisible()
  await expect(amy.getByText('No conversations yet')).toBeVisible()
  await instance.act('ben', 'messaging/messages/create', { userId: idOf(instance, 'amy'), text: 'from ben' })
  await instance.act('cleo', 'messaging/messages/create', { userId: idOf(instance, 'amy'), text: 'from cleo' })
  const unread = (page: Page) => page.getByRole('button', { name: /^Unread/ })
  const news = (page: Page) => page.getByRole('link', { name: 'Chat' }).locator('.newsDot')
  await expect(unread(amy)).toHaveText(/2/)
  // What is there stays while the inbox is asked for again.
  const asked = () => instance.requests.filter(({ endpoint }) => endpoint === 'messaging/history').length
  const askedBefore = asked()
  const release = instance.hold('messaging/history')
  await instance.act('cleo', 'messaging/messages/create', { userId: idOf(instance, 'amy'), text: 'from cleo' })
  // The next check means something only while the new request is waiting, so it must have reached
  // the server first.
  await expect.poll(asked).toBeGreaterThan(askedBefore)
  await expect(amy.getByRole('button', { name: /from ben/ })).toBeVisible()
  release()
  // Conversations are counted, not messages: cleo has written twice by now and the number is still
  // 2.
  await expect(unread(elsewhere)).toHaveText(/2/)
  await expect(news(amy)).toHaveCount(1)

  await amy.getByRole('button', { name: /from ben/ }).click()
  await say(amy, 'an answer')
  await amy.getByRole('button', { name: 'Back' }).click()
  // Opening ben's conversation has read it, which leaves cleo's alone.
  await expect(unread(amy)).toHaveText(/1/)
  await expect(amy.getByRole('button', { name: /You: an answer/ })).toBeVisible()
  await amy.getByRole('button', { name: /from cleo/ }).click()
  await expect(news(amy)).toHaveCount(0)
  // The other device did nothing itself; it has to hear from the server that amy has read
  // everything.
  await expect(news(elsewhere)).toHaveCount(0)
  await expect(unread(elsewhere)).not.toHaveText(/\d/)

  // A page in the cache reads nothing.
  await amy.getByRole('button', { name: 'Back' }).click()
  // cleo's conversation was open a moment ago. If it went on listening after Back, this message
  // would be marked as read and the count would stay empty.
  await instance.act('cleo', 'messaging/messages/create', { userId: idOf(instance, 'amy'), text: 'again' })
  await expect(unread(amy)).toHaveText(/1/)
  await expect(unread(elsewhere)).toHaveText(/1/)
})

test('leaving while a conversation opens stops it, and coming back goes on', async ({ instance, signIn }) => {
  instance.addUser({ username: 'ben' })
  instance.addUser({ username: 'amy' })
  await instance.act('ben', 'messaging/messages/create', { userId: idOf(instance, 'amy'), text: 'hello' })
  const amy = await signIn('amy', { path: '/my/messaging' })
  const release = instance.hold('users/show')
  // Opening needs this answer, so the conversation stays half open until the release and then
  // fails, by which time amy has gone elsewhere.
  instance.fail('users/show')
  await amy.getByRole('button', { name: /hello/ }).click()
  await expect(amy.getByText('Select a conversation')).toBeVisible()
  await expect(amy.getByRole('button', { name: 'Back' })).toBeVisible()
  await amy.getByRole('link', { name: 'Notifications' }).click()
  release()
  await expect(amy.getByText('No notifications')).toBeVisible()
  // No connection to the conversation's channel may be made for a page that has been left.
  expect(instance.frames.filter(({ body }) => body.channel === 'messaging')).toEqual([])
  // The arranged failure is used up by now, so coming back has to start the opening afresh and
  // succeed.
  await amy.goBack()
  await expect(bubble(amy, 'hello')).toBeVisible()

  await amy.goto('/my/messaging/nobody')
  await expect(amy.getByText('Failed to load conversation')).toBeVisible()
  // An unknown person leads back to the inbox instead of leaving a dead address behind.
  await expect(amy).toHaveURL('/my/messaging')
})

test('each tab has its own draft, and a picture goes with the message that it was pasted into', async ({ instance, signIn }) => {
  instance.addUser({ username: 'ben' })
  const amy = await signIn('amy', { path: '/my/messaging/ben' })
  await expect(field(amy)).toBeEnabled()
  await field(amy).fill('A long story begins')
  // Pages of one context share their localStorage, so the empty field shows that the draft isn't
  // simply kept there for everybody.
  const other = await amy.context().newPage()
  await other.goto('/my/messaging/ben')
  await expect(field(other)).toBeEnabled()
  await expect(field(other)).toHaveValue('')

  const release = instance.hold('drive/files/create')
  await pastePictures(other, 'a.gif')
  // Sent while the upload is still held: the field empties at once, but the message has to wait
  // for its picture.
  await say(other, 'Look!')
  await expect(field(other)).toHaveValue('')
  release()
  await expect(other.getByRole('button', { name: /Open/ })).toHaveCount(1)
  // One request with text and file together. Sending the text early would give two, or one without
  // a file.
  expect(instance.requests.filter(({ endpoint }) => endpoint === 'messaging/messages/create').map(({ body }) => [body.text, !!body.fileId])).toEqual([['Look!', true]])

  await amy.reload()
  await expect(field(amy)).toHaveValue('A long story begins')
})

test('a file on its way stays in sight and goes with its message, unless it is taken away, and no other waits for it', async ({ instance, signIn }) => {
  instance.addUser({ username: 'ben' })
  const amy = await signIn('amy', { path: '/my/messaging/ben' })
  await expect(field(amy)).toBeEnabled()
  const release = instance.hold('drive/files/create')
  await pastePictures(amy, 'unwanted.gif')
  // The listener must exist before the menu is used, or the file chooser could open unnoticed.
  const choosing = amy.waitForEvent('filechooser')
  await amy.getByRole('button', { name: 'Attach file' }).click()
  await amy.getByRole('menuitem', { name: 'Upload', exact: true }).click()
  await (await choosing).setFiles({ name: 'wanted.txt', mimeType: 'text/plain', buffer: Buffer.from('wanted') })
  // Taken away in the middle of its upload, so it mustn't join the message when the upload ends.
  await amy.getByRole('button', { name: 'Remove unwanted.gif' }).click()
  await expect(amy.getByRole('button', { name: /^Remove/ })).toHaveCount(1)
  await say(amy, 'Hello')
  await expect(field(amy)).toHaveValue('')
  // This message has no file and overtakes "Hello", which waits for wanted.txt.
  await say(amy, 'I stand at your door')
  await expect.poll(() => texts(amy)).toEqual(['I stand at your door'])
  const line = amy.locator('.composer .line')
  await expect(line).toContainText(['wanted.txt'])
  await expect(line).toContainText(['Hello'])
  release()
  await expect(amy.getByRole('log').getByText('wanted.txt')).toBeVisible()
  await expect(line).toHaveCount(0)
  // The list follows the order of sending, not of writing: "Hello" was written first but left
  // last.
  await expect.poll(() => texts(amy)).toEqual(['I stand at your door', 'Hello'])
})

test('however much is on its way above a phone\'s keyboard, the field stays in sight', async ({ instance, signIn }) => {
  instance.addUser({ username: 'ben' })
  // 380 pixels are about what remains of a phone's screen above its keyboard.
  const amy = await signIn('amy', { path: '/my/messaging/ben', viewport: { width: 390, height: 380 } })
  const release = instance.hold('messaging/messages/create')
  for (let number = 1; number <= 9; number++)
    await say(amy, `${number}`)
  // Nine are waiting but eight lines are shown, and the newest must be among those in sight.
  await expect(amy.locator('.composer .line')).toHaveCount(8)
  await expect(amy.locator('.composer .line').last()).toBeInViewport()
  // A ratio of 1 asks for the whole field; by default a single visible pixel would do.
  await expect(field(amy)).toBeInViewport({ ratio: 1 })
  release()
  await expect.poll(() => texts(amy)).toHaveLength(9)
})

test('messages that can\'t be loaded aren\'t taken for none', async ({ instance, signIn }) => {
  instance.addUser({ username: 'ben' })
  instance.addUser({ username: 'amy' })
  write(instance, 'ben', 'amy', 2)
  const amy = await signIn('amy')
  // Set up before the conversation is opened, so its very first request for messages fails.
  await amy.route('**/api/messaging/messages', route => route.abort())
  await amy.goto('/my/messaging/ben')
  await expect(amy.getByText('Failed to load messages')).toBeVisible()
  // An empty conversation and a failed load both have nothing to show, and the page must tell them
  // apart.
  await expect(amy.getByText('No messages yet')).toBeHidden()
  await amy.unrouteAll()
  await amy.getByRole('button', { name: 'Retry' }).click()
  await expect.poll(() => texts(amy)).toEqual(['message 0', 'message 1'])
})

test('what came while the window was in the background is read once somebody looks', async ({ instance, signIn }) => {
  instance.addUser({ username: 'ben' })
  const amy = await signIn('amy', { path: '/my/messaging/ben' })
  await expect(field(amy)).toBeEnabled()
  const ben = await signIn('ben', { path: '/my/messaging/amy' })
  await expect(field(ben)).toBeEnabled()
  const look = () => amy.evaluate(() => {
    document.hasFocus = () => true
    // Replacing `hasFocus` alone tells the page nothing, so the event follows that a window gets
    // when it comes to the front.
    window.dispatchEvent(new Event('focus'))
  })
  await amy.evaluate(() => document.hasFocus = () => false)
  // Whatever is listed is taken as read.
  const listed: string[] = []
  amy.on('request', request => request.url().endsWith('/messaging/messages') && listed.push(request.url()))
  await say(ben, 'Are you there?')
  await expect(bubble(amy, 'Are you there?')).toBeVisible()
  // Waiting starts before the cut, so a quick reconnection isn't missed.
  const connected = amy.waitForEvent('websocket')
  instance.dropSockets()
  await connected
  await say(ben, 'Still there?')
  await expect(bubble(amy, 'Still there?')).toBeVisible()
  await expect(ben.getByTitle('Sent')).toBeVisible()
  // Both messages have appeared, the second after a reconnection, without the request that would
  // have marked them as read.
  expect(listed).toEqual([])
  await look()
  await expect(ben.getByTitle('Read')).toBeVisible()

  // As when the browser starts.
  await amy.addInitScript(() => document.hasFocus = () => false)
  // The init script runs before the page's own code in each new document, so this time the page is
  // without focus from its very start.
  await amy.reload()
  listed.length = 0
  // Without focus the page puts off its first request, and therefore stays at this notice.
  await expect(amy.getByText('Loading messages')).toBeVisible()
  await say(ben, 'Hello?')
  await expect(ben.getByTitle('Sent')).toBeVisible()
  expect(listed).toEqual([])
  await look()
  await expect(bubble(amy, 'Hello?')).toBeVisible()
  await expect(ben.getByTitle('Read')).toBeVisible()
})

test('on a phone what is in sight is read, though the browser speaks of no focus before the first tap', async ({ instance, signIn }) => {
  ['amy', 'ben'].forEach(username => instance.addUser({ username }))
  await instance.act('ben', 'messaging/messages/create', { userId: idOf(instance, 'amy'), text: 'Hello?' })
  // The user agent is what marks this window as a phone. Starting elsewhere leaves room to install
  // the script before the chat is opened.
  const amy = await signIn('amy', { path: '/about', userAgent: 'Android Mobile' })
  await amy.addInitScript(() => document.hasFocus = () => false)
  await amy.goto('/my/messaging/ben')
  // Nobody sends a focus event here. A desktop window in this state would still be loading, as the
  // test before shows.
  await expect(bubble(amy, 'Hello?')).toBeVisible()
})

test('the times in an open chat go on', async ({ instance, signIn }) => {
  ['amy', 'ben'].forEach(username => instance.addUser({ username }))
  await instance.act('ben', 'messaging/messages/create', { userId: idOf(instance, 'amy'), text: 'Hello' })
  const amy = await signIn('amy', { path: '/about' })
  // Installed before the chat is opened, so the timers that renew its labels follow this clock.
  await amy.clock.install()
  await amy.goto('/my/messaging')
  const entry = amy.getByRole('button', { name: /Hello/ })
  await expect(entry).toContainText('now')
  // Two hours and one minute, just past the point where the label turns to "2h".
  await amy.clock.fastForward('02:01:00')
  await expect(entry).toContainText('2h')
  await entry.click()
  await expect(amy.getByRole('heading', { name: 'Today' })).toBeVisible()
  // Nothing is sent or loaded in between, so the heading can change only because the page looks at
  // the time again.
  await amy.clock.fastForward('24:00:00')
  await expect(amy.getByRole('heading', { name: 'Yesterday' })).toBeVisible()
})

test('in a window of the page, keys search and end that, and Escape doesn\'t close it', async ({ instance, signIn }) => {
  instance.addUser({ username: 'ben' })
  instance.addUser({ username: 'amy' })
  const { id: messageId } = await instance.act('ben', 'messaging/messages/create', { userId: idOf(instance, 'amy'), text: 'hello' })
  // Gives amy a reaction of her own to take back later, by which the pressed button disappears.
  await instance.act('amy', 'messaging/messages/reactions/toggle-reaction', { messageId, reaction: '🎉' })
  const amy = await signIn('amy')
  await amy.getByRole('link', { name: 'Chat' }).click({ button: 'right' })
  await amy.getByRole('menuitem', { name: 'Open in window' }).click()
  const window = amy.getByRole('dialog')
  await window.getByRole('button', { name: /hello/ }).click()
  const search = window.getByRole('textbox', { name: 'Search in this conversation' })
  await expect(field(amy)).toBeFocused()
  await amy.keyboard.press('Control+f')
  await expect(search).toBeFocused()
  // Escape has several possible meanings in here, and the nearest one counts: it ends the search
  // and leaves the window open.
  await amy.keyboard.press('Escape')
  await expect(search).toBeHidden()
  await window.getByText('hello').hover()
  await window.getByRole('button', { name: 'Copy' }).click()
  await expect(window.getByRole('article')).toBeFocused()
  // After copying, the focus is on the message and not in the field. The letters must still be
  // written there instead of working as shortcuts.
  await amy.keyboard.type('pn')
  await expect(field(amy)).toHaveValue('pn')
  await window.getByTitle('You reacted').click()
  await expect(window.getByTitle('You reacted')).toBeHidden()
  // The reaction's button vanishes while it has the focus. Unless the message takes over, the keys
  // that follow would go to the page behind.
  await expect(window.getByRole('article')).toBeFocused()
  await amy.keyboard.type('pn')
  await expect(field(amy)).toHaveValue('pnpn')
  await window.getByText('hello').hover()
  await window.getByRole('button', { name: 'Reply' }).click()
  await amy.keyboard.press('Escape')
  await expect(window.getByText('Replying to')).toBeHidden()
  // The field still being there shows that Escape ended the reply and didn't close the window.
  await expect(field(amy)).toBeVisible()
})

test('letters go into the message wherever people have pressed in the conversation, and never into a public post', async ({ instance, signIn }) => {
  ['amy', 'ben'].forEach(username => instance.addUser({ username }))
  const amy = await signIn('amy', { path: '/my/messaging' })
  // Leaves the field before typing, so the letters have to find their way back to it from wherever
  // the focus ends up.
  const writes = async (text: string) => {
    await field(amy).fill('')
    await field(amy).blur()
    await amy.keyboard.type(text)
    await expect(field(amy)).toHaveValue(text)
  }
  const release = instance.hold('messaging/messages')
  await amy.goto('/my/messaging/ben')
  await expect(amy.getByText('Loading messages')).toBeVisible()
  // Typed while the conversation is still loading, when a shortcut could most easily take the
  // letters.
  await amy.keyboard.type('pn')
  release()
  await expect(field(amy)).toBeFocused()
  await writes('pregnant!')
  await field(amy).press('Enter')
  await bubble(amy, 'pregnant!').click()
  await writes('new')

  // Deleting removes the very message whose button was pressed, so the letter after it comes from
  // a place that is about to vanish.
  for (const name of ['Copy', 'Delete']) {
    await bubble(amy, 'pregnant!').hover()
    await amy.getByRole('button', { name }).click()
    await amy.keyboard.type('p')
  }
  await expect(bubble(amy, 'pregnant!')).toBeHidden()
  await amy.keyboard.type('n')
  // "new" from above, one "p" after each of the two buttons, and the "n" typed once the message is
  // gone.
  await expect(field(amy)).toHaveValue('newppn')

  const choosing = amy.waitForEvent('filechooser')
  await amy.getByRole('button', { name: 'Attach file' }).click()
  await amy.getByRole('menuitem', { name: 'Upload', exact: true }).click()
  await (await choosing).setFiles({ name: 'a.txt', mimeType: 'text/plain', buffer: Buffer.from('a') })
  await expect(amy.getByRole('button', { name: 'Remove a.txt' })).toBeVisible()
  await amy.keyboard.type(' pink')
  await expect(field(amy)).toHaveValue('newppn pink')
  // A letter taken as a shortcut would have opened the form for a post.
  await expect(amy.getByRole('dialog')).toHaveCount(0)
})

test('people and emoji are put into a message, and files go along, one each', async ({ instance, signIn }) => {
  instance.addUser({ username: 'alice' })
  instance.addUser({ username: 'albert' })
  const amy = await signIn('amy', { path: '/my/messaging/alice' })
  await expect(field(amy)).toBeEnabled()
  await field(amy).pressSequentially('hey @al')
  await expect(amy.getByRole('option')).toHaveCount(2)
  // The answer to an earlier letter mustn't choose somebody else.
  const release = instance.hold('users/search')
  await field(amy).pressSequentially('b')
  // The list narrows while the search is held back, so what is already known must be filtered in
  // the page.
  await expect(amy.getByRole('option')).toHaveText([/albert/])
  release()
  await field(amy).press('Enter')
  // With the list open Enter chooses instead of sending, and a space is added for the next word.
  await expect(field(amy)).toHaveValue('hey @albert ')

  await pastePictures(amy, 'a.gif', 'b.gif')
  await expect(amy.getByRole('button', { name: /Remove/ })).toHaveCount(2)
  await field(amy).press('Enter')
  await expect(amy.getByRole('button', { name: /Open/ })).toHaveCount(2)
  expect(await texts(amy)).toEqual(['hey @albert'])
  // A message carries one file, so the second picture goes out in a message of its own, without
  // any text.
  expect(instance.requests.filter(({ endpoint }) => endpoint === 'messaging/messages/create').map(({ body }) => [body.text, !!body.fileId])).toEqual([['hey @albert', true], [undefined, true]])
})

test.describe('with emoji of one\'s own', () => {
  test.use({ instanceOptions: { sample: true } })

  test('the picker covers no text on a phone, and they arrive as pictures', async ({ instance, signIn }) => {
    instance.addUser({ username: 'ben' })
    const amy = await signIn('amy', { path: '/my/messaging/ben', hasTouch: true, isMobile: true, viewport: { width: 390, height: 800 }, userAgent: 'Android Mobile' })
    // Four line breaks make the field five lines high, which leaves the picker less room above it.
    await field(amy).fill('Five\nlines\nof\ntext\n')
    await amy.getByRole('button', { name: 'Add emoji' }).tap()
    const search = amy.getByPlaceholder('Search')
    await search.fill('party')
    const picker = amy.locator('.emojis, .picker').first()
    const { y, height } = (await picker.boundingBox())!
    // The picker's lower edge may touch the field's upper edge but not pass it.
    expect(y + height).toBeLessThanOrEqual((await field(amy).boundingBox())!.y)
    await amy.getByRole('button', { name: ':party:' }).first().tap()
    await amy.getByRole('button', { name: 'Send message' }).tap()
    await expect(amy.getByRole('article').getByRole('img', { name: ':party:' })).toBeVisible()
  })
})

test('hostile messages stay texts', async ({ instance, signIn }) => {
  instance.addUser({ username: 'eve', name: '<img src=x onerror=alert(1)>' })
  instance.addUser({ username: 'amy' })
  const text = '<b>bold</b> javascript:alert(1) https://a.example/"onclick=alert(1)'
  await instance.act('eve', 'messaging/messages/create', { userId: idOf(instance, 'amy'), text })
  const amy = await signIn('amy', { path: '/my/messaging/eve' })
  // Compared as plain text, so the tags must appear as they were typed instead of turning into
  // elements.
  await expect(amy.locator('.text')).toHaveText(text)
  // Just the https address becomes a link; the `javascript:` part stays ordinary text.
  await expect(amy.locator('.text a')).toHaveCount(1)
  await expect(amy.locator('.text a')).toHaveAttribute('rel', 'noopener noreferrer')
})
