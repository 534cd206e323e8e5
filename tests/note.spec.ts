/*
 * Follows notes through the lists, threads and windows that show them, while people react, echo,
 * answer, vote and delete. Some changes are made through the page and some directly on the
 * instance, and the tests then wait until each open window agrees. Held or delayed requests and
 * dropped sockets put events into an awkward order on purpose. Where a window has to hear of a
 * change, the test first waits until it has asked for that note.
 */
import type { Instance } from '../instance'
import { expect, test } from './fixture'

/**
 * A plain name also matches as part of a longer one and in any case, so a short name such as Echo
 * would find Take back echo too.
 */
const picked = (name: string) => ({ name, exact: true })

test('whatever happens to a note shows wherever it is open, also after a lost connection', async ({ instance, signIn }) => {
  const amy = await signIn('amy')
  const { id } = instance.addNote({ by: 'amy', text: 'Tea is ready' })
  await amy.goto(`/pruffs/${id}`)
  const bob = await signIn('bob', { path: `/pruffs/${id}` })
  // Found by its count and not by its name, so it disappears as soon as the count of one does.
  const star = amy.locator('footer').getByRole('button').filter({ hasText: '1' })

  await bob.getByRole('button', picked('Like')).click()
  await expect(star).toBeVisible()

  instance.dropSockets()
  // Two windows are open, so at least two of these frames have to arrive before bob goes on. A
  // change made earlier could fall into the gap in the connection.
  await expect.poll(() => instance.frames.filter(({ type }) => type === 'sr').length).toBeGreaterThanOrEqual(2)
  await bob.getByRole('button', picked('Take back reaction')).click()
  await expect(star).toBeHidden()

  await amy.getByRole('article').getByRole('button', picked('More!')).click()
  await amy.getByRole('menuitem', picked('Delete')).click()
  await amy.getByRole('dialog').getByRole('button', { name: 'OK' }).click()
  await expect(bob.getByText('Tea is ready')).toBeHidden()
})

test('a click beside the controls opens the note, and a click on a warning only what it hides', async ({ instance, signIn }) => {
  const amy = await signIn('amy')
  const { id } = instance.addNote({ by: 'amy', cw: 'Spoiler', text: 'It was the gardener' })
  await amy.goto('/@amy')
  // The hidden text has 19 characters, and the warning says so. The first click only uncovers it
  // and leaves the address alone, the second one on the text itself opens the note.
  await amy.getByText('19 characters').click()
  await expect(amy.getByText('It was the gardener')).toBeVisible()
  await expect(amy).toHaveURL('/@amy')
  await amy.getByText('It was the gardener').click()
  await expect(amy).toHaveURL(`/pruffs/${id}`)
})

test('a button pressed twice on a slow line opens one menu', async ({ instance, signIn }) => {
  const amy = await signIn('amy')
  instance.addNote({ by: 'amy', text: 'Tea is ready' })
  let letGo = () => {}
  // The executor runs at once, so letGo already is the real resolver when the list of buttons
  // below reads it.
  const isPressed = new Promise<void>(resolve => letGo = resolve)
  // Holds back the requests whose address contains this name until letGo is called.
  await amy.route(/noteMenu/, async (route) => {
    await isPressed
    await route.continue()
  })
  const release = instance.hold('notes/renotes')
  await amy.reload()
  const note = amy.getByRole('article')
  // Each button waits for something else: the first for the held script, the second for the held
  // answer about echoes. Both get two clicks and an Enter before that arrives, and still only one
  // menu may open.
  for (const [name, answer] of [['More!', letGo], ['Echo', release]] as const) {
    const button = note.getByRole('button', { name, exact: true })
    await button.click()
    await button.click()
    await button.press('Enter')
    answer()
    await expect(amy.getByRole('menu')).toHaveCount(1)
    await amy.keyboard.press('Escape')
    await expect(amy.getByRole('menu')).toHaveCount(0)
  }
})

/** Changes of a note are told to the windows that have asked for them. */
async function untilWatched(instance: Instance, ...ids: string[]) {
  // Keeps the ids for which no such frame has been seen yet, and is done when none is left. Call
  // it before changing a note, as a window that hasn't asked for the note would not hear of the
  // change.
  await expect.poll(() => ids.filter(id => !instance.frames.some(({ type, body }) => type === 's' && body.id === id))).toEqual([])
}

test('echoes, answers and deletions show in every open list and thread', async ({ instance, signIn }) => {
  instance.addUser({ username: 'bob' })
  const amy = await signIn('amy')
  // The same account has two windows, one on its timeline and one on the thread, and both have to
  // keep up.
  const thread = await signIn('amy')
  const { id } = instance.addNote({ by: 'bob', text: 'Tea is ready' })
  await thread.goto(`/pruffs/${id}`)
  const card = amy.locator(`[data-note-id="${id}"]`)
  await expect(card).toHaveCount(1)

  const echo = instance.addNote({ by: 'amy', renoteId: id })
  // The note now stands in the list twice, by itself and inside its echo, and both cards have to
  // count it.
  await expect(card.getByRole('button', { name: /^Echo/ })).toHaveText(['1', '1'])
  await untilWatched(instance, echo.id)
  await instance.act('amy', 'notes/unrenote', { noteId: id })
  // A list of one text also demands that exactly one visible card is left, with its count gone.
  await expect(card.filter({ visible: true }).getByRole('button', { name: /^Echo/ })).toHaveText([''])

  const answer = instance.addNote({ by: 'bob', text: 'And cake', replyId: id })
  const own = instance.addNote({ by: 'amy', text: 'Coming', replyId: id })
  await expect(thread.getByText('Coming')).toBeVisible()
  // The sockets go just before the deletion, so the windows can't rely on being told of it over
  // the old connection. The answers have to stay, marked as answers to something deleted.
  instance.dropSockets()
  await instance.act('bob', 'notes/delete', { noteId: id })
  await expect(amy.getByText('Tea is ready').filter({ visible: true })).toHaveCount(0)
  await expect(amy.locator(`[data-note-id="${own.id}"]`)).toContainText('(deleted)')
  await expect(amy.locator(`[data-note-id="${answer.id}"]`)).toContainText('(deleted)')
})

test('whoever comes back to a note finds the answers that others have given meanwhile', async ({ instance, signIn }) => {
  const { id: replyId } = instance.addNote({ by: instance.addUser({ username: 'bob' }).user.username, text: 'Who has a ladder?' })
  const amy = await signIn('amy', { path: `/pruffs/${replyId}` })
  await expect(amy.getByText('Who has a ladder?')).toBeVisible()
  await amy.getByRole('navigation').getByRole('link', { name: 'Notifications' }).click()
  await expect(amy).toHaveTitle(/Notifications/)
  instance.addNote({ by: 'bob', text: 'Found one', replyId })
  // With this answer held back, the new reply has to show without waiting for it.
  const release = instance.hold('notes/show')
  await amy.goBack()
  await expect(amy.getByText('Found one')).toBeVisible()

  // What they do before the server has told of the note itself is newer.
  const button = (name: RegExp) => amy.getByRole('article').first().getByRole('button', { name })
  await button(/^Like/).click()
  await expect(button(/^Take back reaction/)).toBeVisible()
  release()
  // The count shows that the late answer has been taken in. Only then does the next check prove
  // that this answer didn't undo the newer reaction.
  await expect(button(/^Reply/)).toHaveText('1')
  await expect(button(/^Take back reaction/)).toBeVisible()
})

test('whoever echoes or answers a note on its author\'s page sees it counted there', async ({ instance, signIn }) => {
  instance.addUser({ username: 'bob' })
  instance.addNote({ by: 'bob', text: 'Tea is ready' })
  const amy = await signIn('amy', { path: '/@bob' })
  const button = (name: RegExp) => amy.getByRole('article').getByRole('button', { name })
  await button(/^Echo/).click()
  await amy.getByRole('menuitem', picked('Echo')).click()
  await expect(button(/^Echo/)).toHaveText('1')
  await button(/^Reply/).click()
  await amy.getByRole('dialog').locator('textarea').fill('Coming')
  // Sends the answer from the keyboard.
  await amy.getByRole('dialog').locator('textarea').press('Control+Enter')
  await expect(button(/^Reply/)).toHaveText('1')
})

test('a note that waits for its reader to come back is found as it is by then', async ({ instance, signIn }) => {
  instance.addUser({ username: 'bob' })
  // Ten notes make the list long enough to scroll. Note 1 is the oldest, so going to it leaves the
  // top, and what comes next waits behind the button.
  for (let number = 1; number <= 10; number++)
    instance.addNote({ by: 'bob', text: `Note ${number}.` })
  const amy = await signIn('amy')
  await amy.getByText('Note 1.', { exact: true }).scrollIntoViewIfNeeded()

  const kept = instance.addNote({ by: 'bob', text: 'Kept.' })
  const regretted = instance.addNote({ by: 'bob', text: 'Regretted.' })
  await expect(amy.getByRole('button', { name: 'There are new pruffs!' })).toBeVisible()
  // Neither note is shown yet, but both have to be watched already, or the deletion and the
  // reaction would go unnoticed.
  await untilWatched(instance, kept.id, regretted.id)
  await instance.act('bob', 'notes/delete', { noteId: regretted.id })
  await instance.act('amy', 'notes/reactions/create', { noteId: kept.id, reaction: '⭐' })

  await amy.evaluate(() => scrollTo(0, 0))
  // The deleted note was the newer of the two and would stand first. Finding the kept one there,
  // with its count of 1, covers both changes.
  await expect(amy.locator('article').filter({ visible: true }).first()).toHaveText(/Kept\..*1/)
})

test('the keyboard alone opens a warning, reacts, echoes and comes back to the card', async ({ instance, signIn }) => {
  const amy = await signIn('amy')
  instance.addNote({ by: 'amy', text: 'Older' })
  const { id } = instance.addNote({ by: 'amy', cw: 'Spoiler', text: 'It was the gardener' })
  await amy.goto('/@amy')
  // Its echo joins the list.
  const card = amy.locator(`[data-note-id="${id}"]:not(.renote)`)

  await card.focus()
  await amy.keyboard.press('s')
  await expect(card.getByText('It was the gardener')).toBeVisible()

  await amy.keyboard.press('q')
  await amy.getByRole('menuitem', picked('Echo')).press('Enter')
  // The echo is sent without a word on the page that the test could wait for, so it looks for the
  // request.
  await expect.poll(() => instance.requests.some(({ endpoint }) => endpoint === 'notes/create')).toBe(true)

  await card.focus()
  await amy.keyboard.press('e')
  await amy.getByPlaceholder('Search').fill('grinning')
  await amy.keyboard.press('Enter')
  await expect(card.getByRole('button', picked('Take back reaction'))).toBeVisible()
  await expect(card).toBeFocused()

  // The same key on a note that already has a reaction has to lead to a new one in its place.
  await amy.keyboard.press('e')
  await amy.getByPlaceholder('Search').fill('party popper')
  await amy.keyboard.press('Enter')
  await expect(card.getByRole('button', { name: '🎉' })).toBeVisible()
  await expect(card).toBeFocused()

  await amy.keyboard.press('m')
  await expect(amy.getByRole('menuitem', picked('Copy link'))).toBeVisible()
  await amy.keyboard.press('Escape')
  await expect(card).toBeFocused()

  // The menu from before has to be gone, or the item found next could belong to the one that is
  // closing.
  await expect(amy.getByRole('menu')).toHaveCount(0)
  await amy.keyboard.press('m')
  await amy.getByRole('menuitem', picked('Delete')).press('Enter')
  await expect(amy.getByRole('dialog').getByText('Are you sure')).toBeVisible()
  // The focus has to move into the dialog, as Escape and Enter are pressed without a click. Escape
  // then calls the deletion off and gives the focus back to the card.
  await expect(amy.getByRole('dialog').locator(':focus')).toBeVisible()
  await amy.keyboard.press('Escape')
  await expect(card).toBeFocused()

  // Older was added first and so comes next below the card.
  await amy.keyboard.press('j')
  await expect(amy.locator('[data-note-id]').filter({ hasText: 'Older' })).toBeFocused()
})

test('an echo that can\'t be taken back comes back with the reason', async ({ instance, signIn }) => {
  const amy = await signIn('amy')
  instance.addUser({ username: 'bob' })
  const { id: renoteId } = instance.addNote({ by: 'bob', text: 'Look at this' })
  instance.addNote({ by: 'amy', renoteId })
  await amy.goto('/@amy')
  // Taking back the echo deletes amy's own note, so this is the request that has to be refused.
  instance.fail('notes/delete', { message: 'Too fast' })

  await amy.getByText('Echoed by').locator('..').getByRole('button').click()
  await amy.getByRole('menuitem', picked('Take back echo')).click()
  await expect(amy.getByText('Too fast')).toBeVisible()
  await expect(amy.getByText('Look at this')).toBeVisible()
})

test('a vote is asked for, sent and counted', async ({ instance, signIn }) => {
  const amy = await signIn('amy')
  const { id } = instance.addNote({ by: 'amy', text: 'Drink?', poll: { choices: ['Tea', 'Coffee'], multiple: false } })
  await amy.goto(`/pruffs/${id}`)

  await amy.getByRole('button', { name: 'Coffee' }).click()
  // A vote is sent only after this confirmation.
  await amy.getByRole('dialog').getByRole('button', { name: 'OK' }).click()
  await expect(amy.getByRole('button', { name: /Coffee.*1 votes/ })).toBeVisible()
  await expect(amy.getByText('1 votes in total · Voted')).toBeVisible()
})

test('whoever presses again on a slow line echoes and votes once', async ({ instance, signIn }) => {
  instance.addUser({ username: 'bob' })
  const { id } = instance.addNote({ by: 'bob', text: 'Drink?', poll: { choices: ['Tea', 'Coffee'], multiple: false } })
  const amy = await signIn('amy', { path: `/pruffs/${id}` })
  let arrive = () => {}
  const way = new Promise<void>(resolve => arrive = resolve)
  // Both requests stay in the browser until arrive is called, so everything pressed before that
  // meets a vote and an echo that are still under way.
  await amy.route(/notes\/(?:create|polls\/vote)$/, route => way.then(() => route.continue()))
  const echo = amy.getByRole('button', { name: /^Echo/ })

  await amy.getByRole('button', { name: 'Coffee' }).click()
  await amy.getByRole('dialog').getByRole('button', { name: 'OK' }).click()
  await expect(amy.getByRole('dialog')).toHaveCount(0)
  // A second vote while the first is on its way must not ask again. The last check of the test,
  // that no dialog is open, would catch it.
  await amy.getByRole('button', { name: 'Coffee' }).click()
  await echo.click()
  await amy.getByRole('menuitem', picked('Echo')).click()
  await expect(amy.getByRole('menu')).toHaveCount(0)
  // This press opens the menu that is used after arrive. By then the echo exists, so the menu has
  // to offer to take it back and not to echo again.
  await echo.click()
  arrive()
  await expect(echo).toHaveText('1')
  await expect(amy.getByText('1 votes in total · Voted')).toBeVisible()
  await amy.getByRole('menuitem', picked('Take back echo')).click()
  await expect(echo).toHaveText('')
  await expect(amy.getByRole('dialog')).toHaveCount(0)
})

test('a visitor reads, and is asked to sign in where an account is needed', async ({ instance, visit }) => {
  instance.addUser({ username: 'amy' })
  const { id } = instance.addNote({ by: 'amy', text: 'Hello world' })
  const page = await visit({ path: `/pruffs/${id}` })

  await page.getByRole('button', picked('More!')).click()
  // The list has to match entirely, so an item that needs an account would fail the test.
  await expect(page.getByRole('menuitem')).toHaveText(['Copy contents', 'Copy link'])
  await page.keyboard.press('Escape')
  await page.getByRole('button', picked('Like')).click()
  await expect(page.getByLabel('Password')).toBeVisible()
  // The sign-in form has to come instead of the request, not after the server has refused it.
  expect(instance.requests.some(({ endpoint }) => endpoint === 'notes/reactions/create')).toBe(false)
})

test('selecting a sentence doesn\'t open the note, a click beside it does', async ({ instance, signIn }) => {
  const amy = await signIn('amy')
  const { id } = instance.addNote({ by: 'amy', text: 'One sentence to copy' })
  await amy.goto('/@amy')
  const text = amy.getByText('One sentence to copy')

  await text.scrollIntoViewIfNeeded()
  const { x, y, width, height } = (await text.boundingBox())!
  // Drags by hand from 2 to 80 pixels into the text. How many letters that covers depends on the
  // font, so only the first word is checked.
  await amy.mouse.move(x + 2, y + height / 2)
  await amy.mouse.down()
  await amy.mouse.move(x + 80, y + height / 2)
  await amy.mouse.up()
  expect(await amy.evaluate(() => getSelection()?.toString())).toContain('One')
  await expect(amy).toHaveURL(/@amy/)
  // A click four pixels from the right edge selects nothing and therefore has to open the note.
  await text.click({ position: { x: width - 4, y: height / 2 } })
  await expect(amy).toHaveURL(new RegExp(`/pruffs/${id}`))
})

test('a thread ends where the server has nothing new, whatever it answers', async ({ instance, signIn }) => {
  instance.addUser({ username: 'bob' })
  const { id: replyId } = instance.addNote({ by: 'bob', text: 'Count!' })
  for (let index = 1; index <= 30; index++)
    instance.addNote({ by: 'bob', text: `Number ${index}.`, replyId })
  const amy = await signIn('amy')
  // Leaving out a field that is undefined is what JSON.stringify does, so the server never sees an
  // offset and answers each request from the start again.
  await amy.route('**/api/notes/children', route => route.continue({ postData: JSON.stringify({ ...route.request().postDataJSON(), offset: undefined }) }))
  await amy.goto(`/notes/${replyId}`)
  await amy.getByRole('button', { name: 'Load more' }).click()
  // The second answer holds nothing but known replies. The button has to go, or it could be
  // pressed for ever, and no reply may be listed twice.
  await expect(amy.getByRole('button', { name: 'Load more' })).toHaveCount(0)
  await expect(amy.getByText('Number 30.')).toHaveCount(1)
})
