/*
 * Drives the form for writing notes in a real browser against an instance that runs inside the
 * test process. The tests work it through roles, labels and keys, then look at what arrived: the
 * log of requests, read through `sent`, or the instance's own database. Much of it is about time:
 * answers are held, refused or lost, and forms are closed, reopened or reloaded meanwhile, to show
 * that a draft neither vanishes nor goes out twice. Order matters for that: a hold, a route or a
 * failure is set up before the step that runs into it, and a release comes after the state in
 * between has been checked.
 */
import type { Page } from '@playwright/test'
import type { Instance } from '../instance'
import { startInstance } from '../instance'
import { drop } from './drop'
import { installFakePhone } from './fakePhone'
import { expect, test } from './fixture'

/**
 * Matches whatever has the role of a dialog, so a count of 0 says that confirmations are gone,
 * too. The form in the page itself isn't one and is looked up in `main` instead.
 */
const form = (page: Page) => page.getByRole('dialog')
/**
 * A locator is looked up anew at each use, so it still works after the form was closed or the page
 * reloaded.
 */
const text = (page: Page) => form(page).locator('textarea')
/**
 * Lists the bodies in the order in which they came, without the credential `i`, so that
 * expectations are about the note alone. Attempts the instance refused count as well; those a
 * route aborts before they get there don't.
 */
const sent = (instance: Instance) => instance.requests.filter(({ endpoint }) => endpoint === 'notes/create').map(({ body: { i, ...body } }) => body)

/**
 * The form's own button bears the same name, hence `first()`. `fill` replaces what a draft has
 * brought back, and with empty words the form is merely opened. Tests that want to see the draft
 * open the form by hand.
 */
async function write(page: Page, words: string) {
  await page.getByRole('button', { name: 'Pruff' }).first().click()
  await text(page).fill(words)
}

test('what is typed survives a refusal, closing the form and a reload, until it is posted', async ({ instance, signIn }) => {
  const page = await signIn('amy')
  // Only the first attempt meets this refusal; the second one below gets through.
  instance.fail('notes/create', { message: 'Too fast', code: 'RATE_LIMIT', id: 'x1' })
  await write(page, 'Bread is ready')
  await form(page).getByRole('button', { name: 'Hide content' }).click()
  await expect(form(page).getByPlaceholder('Content warning')).toBeFocused()
  await page.keyboard.type('Food')
  await text(page).press('Control+Enter')
  await expect(page.getByText('Too fast')).toBeVisible()
  // Closes the message about the refusal, with the form and its text still behind it.
  await page.keyboard.press('Enter')
  await expect(text(page)).toHaveValue('Bread is ready')
  await text(page).press('Escape')
  await expect(form(page)).toHaveCount(0)

  await page.reload()
  // The second click of the pair falls on a form that is just opening. It must neither open
  // another one, as two text fields would make the locator fail, nor take the focus away.
  await page.getByRole('button', { name: 'Pruff' }).first().dblclick()
  await expect(text(page)).toHaveValue('Bread is ready')
  await expect(text(page)).toBeFocused()
  // Two clicks, one note: together with the refused attempt that makes the two requests counted
  // below.
  await form(page).getByRole('button', { name: 'Pruff', exact: true }).dblclick()
  await expect(form(page)).toHaveCount(0)
  expect(sent(instance)).toHaveLength(2)
  // Index 0 is the refused attempt, index 1 the one after the reload. That `cw` is still there
  // shows that the warning is kept along with the text.
  expect(sent(instance)[1]).toMatchObject({ text: 'Bread is ready', cw: 'Food', visibility: 'public' })

  // The key opens a new form, and it's empty, because posting has used up the draft.
  await page.keyboard.press('n')
  await expect(text(page)).toHaveValue('')
})

test('a note on its way can\'t be sent again from a form that is opened meanwhile', async ({ instance, signIn }) => {
  const page = await signIn('amy')
  // The request arrives and is logged, but its answer waits until `release` is called.
  const release = instance.hold('notes/create')
  await write(page, 'Slow train')
  await text(page).press('Control+Enter')
  // Closing the form doesn't call the note back; it's still on its way.
  await form(page).getByRole('button', { name: 'Cancel' }).click()
  await expect(form(page)).toHaveCount(0)

  await page.getByRole('button', { name: 'Pruff' }).first().click()
  await expect(text(page)).toHaveValue('Slow train')
  // The text is shown again, but the draft is known to be on its way, so it can't be sent from
  // here either.
  await expect(form(page).getByRole('button', { name: 'Pruff', exact: true })).toBeDisabled()
  release()
  // The answer closes this form, too, though it isn't the one from which the note was sent.
  await expect(form(page)).toHaveCount(0)
  await page.keyboard.press('n')
  await expect(text(page)).toHaveValue('')
  expect(sent(instance)).toHaveLength(1)
})

// Dropping has to tell two things apart: words end up in the text, a file becomes an attachment
// and leaves the text as it was.
test('a file that is dropped on the form goes along, a text into its field', async ({ signIn }) => {
  const page = await signIn('amy')
  await write(page, '')
  await drop(text(page), { text: 'Dropped words' })
  await drop(text(page), { file: 'package.json' })
  await expect(form(page).getByRole('button', { name: 'package.json' })).toBeVisible()
  await expect(text(page)).toHaveValue('Dropped words')
  // A browser opens a file that nobody refuses.
  const isRefused = await page.locator('#app').evaluate((beside) => {
    // Built in the browser, as neither `DataTransfer` nor `DragEvent` exists in the test's own
    // process.
    const dataTransfer = new DataTransfer()
    dataTransfer.items.add(new File(['a'], 'a.txt'))
    // `dispatchEvent` returns false once a listener has called `preventDefault`, which works only
    // on a cancelable event. The negation therefore gives true when the page refuses the file.
    return !beside.dispatchEvent(new DragEvent('dragover', { dataTransfer, bubbles: true, cancelable: true }))
  })
  expect(isRefused).toBe(true)
})

test('whoever types on while the form in the page sends its note presses no keys of the page', async ({ instance, signIn }) => {
  const page = await signIn('amy', { preferences: { showFixedPostForm: true } })
  const field = page.getByRole('main').locator('textarea')
  const release = instance.hold('notes/create')
  await field.fill('Good morning')
  await field.press('Control+Enter')
  // A disabled field gets no keys, so what is typed next reaches the page instead.
  await expect(field).toBeDisabled()
  // Contains an "n", the very key that opens a form elsewhere. No dialog may come of it.
  await page.keyboard.type('and now')
  release()
  await expect(field).toHaveValue('')
  await expect(form(page)).toHaveCount(0)
  // Typed without a click before: the field has to have the focus again by itself once the note is
  // sent.
  await page.keyboard.type('new')
  await expect(field).toHaveValue('new')
})

test('letters and blanks go into the text wherever in the form people have pressed before, and into a new choice', async ({ instance, signIn }) => {
  instance.addUser({ username: 'bob' })
  instance.addNote({ by: 'bob', text: 'Coffee or something else?' })
  const page = await signIn('amy')
  await page.getByRole('button', { name: 'Reply' }).click()
  // A double click on a word of the note replied to selects it and would leave the text field
  // without focus. The letters typed next have to get there all the same.
  await form(page).getByText('something').dblclick()
  await page.keyboard.type('Not')
  await form(page).getByRole('button', { name: /^Visi/ }).click()
  await page.getByRole('radio', { name: /^Home/ }).click()
  // The blank in front matters: on a focused button or radio it would press that instead of being
  // written.
  await page.keyboard.type(' pure')
  await form(page).getByRole('button', { name: 'Preview' }).click()
  await page.keyboard.type(' tea')
  const warning = form(page).getByRole('button', { name: 'Hide content' })
  await warning.click()
  // The field for the warning and the text. Pressing the button again takes the first one away,
  // and typing goes on in the text.
  await expect(form(page).getByRole('textbox')).toHaveCount(2)
  await warning.click()
  await expect(form(page).getByRole('textbox')).toHaveCount(1)
  await page.keyboard.type(' today')
  await expect(text(page)).toHaveValue('Not pure tea today')
  // None of the letters was taken for a shortcut that leads to another page.
  await expect(page).toHaveURL('/')

  await form(page).getByRole('button', { name: 'Poll' }).click()
  await form(page).getByRole('button', { name: 'Add' }).click()
  // A poll begins with two choices, so the added one is the third, and it has to have the focus
  // without a click.
  await page.keyboard.type('tea')
  await expect(form(page).getByPlaceholder('Choice 3')).toHaveValue('tea')
})

test('a pasted picture and one of the phone\'s go along, however soon the note is sent', async ({ instance, signIn }) => {
  // The menu takes its time to go.
  const page = await signIn('amy', { reducedMotion: 'no-preference' })
  // Such a script runs before those of the page, but only from the next load on, hence the reload.
  await page.addInitScript(installFakePhone, { 'Camera.pickImages': { photos: [{ webPath: '/static-assets/user-unknown.png', format: 'png' }] } })
  await page.reload()
  // Holds both uploads, the pasted file's and the gallery's, so that the note is sent while
  // neither has an id yet.
  const release = instance.hold('drive/files/create')
  await write(page, 'Look')
  // The event is made by hand, so the clipboard of the machine isn't needed. The file's bytes are
  // plain text, as nothing here looks into it.
  await text(page).evaluate((field) => {
    const clipboardData = new DataTransfer()
    clipboardData.items.add(new File(['not really a picture'], 'image.txt', { type: 'text/plain', lastModified: 0 }))
    field.dispatchEvent(new ClipboardEvent('paste', { clipboardData, bubbles: true, cancelable: true }))
  })
  await form(page).getByRole('button', { name: 'Attach' }).click()
  await page.getByRole('menuitem', { name: 'Gallery' }).click()
  // Both uploads have to be under way before the note is sent, or else the test would show less
  // than it says.
  await expect.poll(() => instance.requests.filter(({ endpoint }) => endpoint === 'drive/files/create')).toHaveLength(2)
  await text(page).press('Control+Enter')
  await expect(text(page)).toBeDisabled()
  // The form is locked, yet no note has gone out: it needs the ids that only the uploads' answers
  // bring.
  expect(sent(instance)).toHaveLength(0)
  release()
  await expect(form(page)).toHaveCount(0)
  expect(sent(instance)).toEqual([expect.objectContaining({ text: 'Look', fileIds: [expect.any(String), expect.any(String)] })])
})

test('suggestions take the keys first, and complete mentions and emoji', async ({ instance, signIn }) => {
  instance.addUser({ username: 'theo' })
  const page = await signIn('amy')
  await write(page, '')
  await text(page).pressSequentially('Hi @th')
  const suggestion = page.getByRole('option').filter({ hasText: '@theo' })
  await expect(suggestion).toBeVisible()
  // Takes the caret away from the mention, so there is nothing left to complete. `End` brings it
  // back, and the next letter brings back the list.
  await page.keyboard.press('Home')
  await expect(suggestion).toHaveCount(0)
  await page.keyboard.press('End')
  await text(page).pressSequentially('e')
  await expect(suggestion).toBeVisible()
  await page.keyboard.press('ArrowDown')
  await page.keyboard.press('Enter')
  await expect(text(page)).toHaveValue('Hi @theo ')

  await page.setViewportSize({ width: 320, height: 600 })
  await text(page).pressSequentially(':grinni')
  // On a narrow screen the list must not stick out at the edge. The ratio leaves a little room for
  // rounding.
  await expect(page.getByRole('option').first()).toBeInViewport({ ratio: 0.99 })
  await page.keyboard.press('Escape')
  await expect(page.getByRole('option')).toHaveCount(0)
  // Escape has closed the list but not the form, and typing on opens it again, now for
  // ":grinning".
  await text(page).pressSequentially('ng')
  await page.getByRole('option').first().click()
  // The whole ":grinning" is replaced, and unlike after a mention no blank follows.
  await expect(text(page)).toHaveValue('Hi @theo 😀')
  await expect(text(page)).toBeFocused()
})

test('a direct reply reaches everybody who could read the note, and warns about others', async ({ instance, signIn }) => {
  const people = Object.fromEntries(['amy', 'bob', 'cleo', 'dan'].map(username => [username, instance.addUser({ username }).user.id]))
  // The host is written with an umlaut here and as "xn--bcher-kva" in the mention below. Both are
  // the same name, so the form has to find eva by either.
  people.eva = instance.addUser({ username: 'eva', host: 'bücher.example' }).user.id
  const note = instance.addNote({ by: 'bob', text: 'Just us', visibility: 'specified', visibleUserIds: [people.amy!, people.cleo!] })
  const page = await signIn('amy', { path: `/pruffs/${note.id}` })
  await page.getByRole('button', { name: 'Reply' }).first().click()
  await text(page).fill('Ask @Dan and @eva@xn--bcher-kva.example')
  await expect(page.getByText('Somebody you mention won\'t receive this pruff')).toBeVisible()
  // One press adds everybody who is missing, and so the warning goes.
  await form(page).getByRole('button', { name: 'Add', exact: true }).click()
  await expect(page.getByText('Somebody you mention won\'t receive this pruff')).toBeHidden()
  await text(page).press('Control+Enter')
  await expect(form(page)).toHaveCount(0)
  const { visibleUserIds, ...body } = sent(instance)[0]!
  expect(body).toMatchObject({ replyId: note.id, visibility: 'specified' })
  // Compared as sets, since the order of recipients means nothing. Bob is in as the author, cleo
  // as a reader of the original note, dan and eva by the button; amy, who writes, is left out.
  expect(new Set(visibleUserIds as string[])).toEqual(new Set([people.bob, people.cleo, people.dan, people.eva]))
})

test('a poll ends when its author says', async ({ instance, signIn }) => {
  const page = await signIn('amy')
  await write(page, 'Tea?')
  await form(page).getByRole('button', { name: 'Poll' }).click()
  await form(page).getByPlaceholder('Choice 1').fill('Yes')
  await form(page).getByPlaceholder('Choice 2').fill('No')
  // Opens the menu with the ways a poll can end.
  await form(page).getByLabel('End of the poll').press('Enter')
  await page.getByRole('menuitem', { name: 'After a while' }).click()
  // Number and unit share a label: the first field is the number, the last one the unit.
  await form(page).getByLabel('Duration').first().fill('2')
  await form(page).getByLabel('Duration').last().press('Enter')
  await page.getByRole('menuitem', { name: 'Hour' }).click()
  await form(page).getByRole('button', { name: 'Pruff', exact: true }).click()
  await expect(form(page)).toHaveCount(0)
  // Two hours are 2 × 3,600,000 = 7,200,000 milliseconds. The end is sent as a span, not as a
  // point in time.
  expect(sent(instance)[0]!.poll).toEqual({ choices: ['Yes', 'No'], multiple: false, expiredAfter: 7_200_000 })
})

test('another app\'s text, people and reply become a note', async ({ instance, signIn }) => {
  const { id: replyId } = instance.addNote({ by: instance.addUser({ username: 'bob' }).user.username, text: 'Any news?' })
  const page = await signIn('amy')
  // Title and text are the same here, as some apps send them, so the word may appear only once.
  // The title goes into brackets, the address onto a line of its own.
  await page.goto(`/share?title=News&text=News&url=https://example.com/&visibility=home&localOnly=1&replyId=${replyId}`)
  await expect(page.locator('textarea')).toHaveValue('[ News ]\nhttps://example.com/')
  await expect(page.getByText('Any news?')).toBeVisible()
  // The note shown has a button for replies, too; the last one is the form's, which sends.
  await page.getByRole('button', { name: 'Reply', exact: true }).last().click()
  await expect(page.getByRole('button', { name: 'Close' })).toBeVisible()
  expect(sent(instance)).toEqual([expect.objectContaining({ replyId, visibility: 'home', localOnly: true })])
})

test('a second link to share within the client has its own text, in a window, too', async ({ instance, signIn }) => {
  instance.addUser({ username: 'bob' })
  // "%25" stands for a percent sign, so the first text is "100%". Decoding it a second time would
  // fail, as a lone "%" is no valid escape.
  instance.addNote({ by: 'bob', text: `${instance.url}/share?text=100%25\n${instance.url}/share?text=Second` })
  const page = await signIn('amy')
  const links = page.locator('article').getByRole('link', { name: 'share' })
  const field = page.getByRole('main').locator('textarea')
  await links.first().click()
  await expect(field).toHaveValue('100%')
  await page.goBack()
  await links.last().click()
  // Both links lead to the same route and differ only in the query. The text of the first one
  // mustn't stay.
  await expect(field).toHaveValue('Second')
  await page.goBack()
  // With Shift the link opens in a window within the page, hence the dialog instead of `main`.
  await links.first().click({ modifiers: ['Shift'] })
  await expect(page.getByRole('dialog').locator('textarea')).toHaveValue('100%')
})

test('a note that is written anew keeps everything, even when its form is closed at once', async ({ instance, signIn }) => {
  const page = await signIn('amy')
  // Has something in every part that might get lost: warning, visibility and a poll with an end of
  // its own.
  const { id } = instance.addNote({ by: 'amy', text: 'Tee is redy', cw: 'Tea', visibility: 'home', poll: { choices: ['Milk', 'Lemon'], multiple: true, expiresAt: Date.UTC(2040, 0, 1) } })
  await page.goto(`/pruffs/${id}`)
  await page.locator('footer').getByRole('button', { name: 'More!' }).click()
  await page.getByRole('menuitem', { name: 'Delete and edit' }).click()
  await page.getByRole('dialog').getByRole('button', { name: 'OK' }).click()
  await expect(text(page)).toHaveValue('Tee is redy')
  // Closed before anything was typed. The original is deleted by then, so the draft has to have
  // been stored without waiting for a change.
  await text(page).press('Escape')
  await expect(form(page)).toHaveCount(0)

  await page.getByRole('button', { name: 'Pruff' }).first().click()
  // Replaces only the text. Whatever else is expected below must come from the draft.
  await text(page).fill('Tea is ready')
  await text(page).press('Control+Enter')
  await expect(form(page)).toHaveCount(0)
  expect(sent(instance)).toEqual([expect.objectContaining({
    text: 'Tea is ready',
    cw: 'Tea',
    visibility: 'home',
    poll: { choices: ['Milk', 'Lemon'], multiple: true, expiresAt: Date.UTC(2040, 0, 1) },
  })])
})

test('a pasted link to a note becomes a quote when its writer agrees', async ({ instance, signIn }) => {
  const page = await signIn('amy')
  const { id } = instance.addNote({ by: 'amy', text: 'Worth a look' })
  // The function runs in the browser and can't see variables of the test, so the words are handed
  // over as an argument.
  const paste = (pasted: string) => text(page).evaluate((field, pasted) => {
    const clipboardData = new DataTransfer()
    clipboardData.setData('text/plain', pasted)
    field.dispatchEvent(new ClipboardEvent('paste', { clipboardData, bubbles: true, cancelable: true }))
  }, pasted)
  await write(page, 'See: ')

  await paste(`${instance.url}/pruffs/${id}`)
  await page.getByRole('button', { name: 'No', exact: true }).click()
  await expect(page.getByText('Append as quote?')).toBeHidden()
  // After a "no", the link is put where a plain paste would have put it, behind the words already
  // there.
  await expect(text(page)).toHaveValue(`See: ${instance.url}/pruffs/${id}`)
  await expect(page.getByRole('button', { name: 'No', exact: true })).toHaveCount(0)
  await text(page).fill('See')
  // With a slash at the end it's still a link to the same note.
  await paste(`${instance.url}/pruffs/${id}/`)
  await page.getByRole('button', { name: 'Yes' }).click()
  await expect(page.getByText('Quote attached')).toBeVisible()
  await form(page).getByRole('button', { name: 'Pruff', exact: true }).click()
  await expect(form(page)).toHaveCount(0)
  // The quote goes along as `renoteId`, and the link isn't in the text.
  expect(sent(instance)).toEqual([expect.objectContaining({ text: 'See', renoteId: id })])
})

test('a note goes out as another stored account, but never to a server that doesn\'t know it', async ({ instance, signIn }) => {
  // Port 0 lets the system choose a free one, so this second server can't get in the way of the
  // first.
  const other = await startInstance({ port: 0 })
  const bob = instance.addUser({ username: 'bob', name: 'Bob' })
  const eve = other.addUser({ username: 'eve', name: 'Eve' })
  // Bob lives on amy's server, eve on the other one. Both are offered in the menu, but only bob's
  // credential means anything here.
  const page = await signIn('amy', { stored: { accounts: [
    { id: bob.user.id, token: bob.credential, instanceUrl: instance.url },
    { id: eve.user.id, token: eve.credential, instanceUrl: other.url },
  ] } })
  const writeAs = async (name: string) => {
    await form(page).getByRole('button', { name: 'Post as another account' }).click()
    await page.getByRole('menuitem', { name }).click()
    await text(page).press('Control+Enter')
  }

  await write(page, 'Hello')
  await writeAs('Eve')
  await expect(page.getByText('Could not fetch account information')).toBeVisible()
  await page.getByRole('button', { name: 'Got it!' }).click()
  // The attempt as eve ends before a note is sent.
  expect(sent(instance)).toEqual([])

  await drop(text(page), { file: 'package.json' })
  await expect(form(page).getByRole('button', { name: 'package.json' })).toBeVisible()
  // Makes the first attempt as bob fail, so that the file can still be changed between two
  // attempts.
  instance.fail('notes/create')
  await writeAs('Bob')
  await page.getByRole('button', { name: 'Got it!' }).click()
  // Its copy goes out as the file was left.
  await form(page).getByRole('button', { name: 'package.json' }).click()
  await page.getByRole('menuitem', { name: 'Mark as NSFW' }).click()
  await expect(form(page).locator('.sensitive')).toBeVisible()
  // Sent without choosing the account again: bob has to be still the author after the failure.
  await text(page).press('Control+Enter')
  await expect(form(page)).toHaveCount(0)
  // The failed attempt is in the log, too, so the last one is what counts. The whole body is
  // needed here, as `sent` leaves out the credential.
  const { i, fileIds } = instance.requests.findLast(({ endpoint }) => endpoint === 'notes/create')!.body
  expect(i).toBe(bob.credential)
  // Marked between the attempts, so a copy made for the first one and used again would still be
  // unmarked.
  expect((fileIds as string[]).map(id => instance.world.db.files.get(id)!.isSensitive)).toEqual([true])
  // Searches every request as text, so the credential would be found in whatever field it had gone
  // out.
  expect(JSON.stringify(instance.requests)).not.toContain(eve.credential)
  await other.close()
})

test('emoji are picked one after the other while typing goes on', async ({ signIn }) => {
  const page = await signIn('amy')
  await write(page, 'a')
  for (const name of ['grinning', 'tada']) {
    await form(page).getByRole('button', { name: 'Emoji' }).click()
    await page.getByPlaceholder('Search').fill(name)
    await page.keyboard.press('Enter')
    await expect(text(page)).toBeFocused()
    // Typed without a click in between: closing the picker has to give the focus back, with the
    // caret behind the emoji. The second round shows that this works from the middle of writing,
    // too.
    await page.keyboard.type('n')
  }
  await expect(text(page)).toHaveValue('a😀n🎉n')
})

test('each window keeps what is written in it, until it is sent or its account signs out', async ({ instance, signIn }) => {
  const bob = instance.addUser({ username: 'bob' })
  // A draft without an account or a window in its key, dated 1970. It's still picked up, however
  // old.
  const page = await signIn('amy', { stored: { drafts: { note: { updatedAt: new Date(0), data: { text: 'From last year', visibility: 'public' } } } } })
  await page.getByRole('button', { name: 'Pruff' }).first().click()
  await expect(text(page)).toHaveValue('From last year')
  // A page of the same context shares `localStorage` with the first one, so the two drafts could
  // overwrite each other there.
  const second = await page.context().newPage()
  await second.goto('/')
  await write(second, 'Not sent')
  // Sending in the first window clears that window's draft only, as the reload of the second one
  // shows.
  await text(page).press('Control+Enter')
  await expect(form(page)).toHaveCount(0)
  await second.reload()
  await second.getByRole('button', { name: 'Pruff' }).first().click()
  await expect(text(second)).toHaveValue('Not sent')
  await second.close()

  // Puts bob among the stored accounts, so that somebody is there to take over when amy signs out.
  await page.evaluate(({ user, credential, url }) => localStorage.setItem('accounts', JSON.stringify([{ id: user.id, token: credential, instanceUrl: url }])), { ...bob, url: instance.url })
  await page.reload()
  await page.getByRole('button', { name: 'Account' }).click()
  await page.getByRole('menuitem', { name: 'Sign Out' }).click()
  await page.getByRole('button', { name: 'OK' }).click()
  await expect(page.getByRole('button', { name: 'Account' }).getByAltText('bob avatar')).toBeVisible()
  await page.getByRole('button', { name: 'Pruff' }).first().click()
  await expect(text(page)).toHaveValue('')
  // Looks through the whole storage: amy's words from the other window have to go as well, though
  // that window was closed before she signed out.
  expect(await page.evaluate(() => JSON.stringify(localStorage))).not.toContain('Not sent')
})

test('a file on its way belongs to the note, though the form closes, and the note waits for it', async ({ instance, signIn }) => {
  const page = await signIn('amy')
  // Holds the dropped file's upload only; the one from a URL isn't sent to this endpoint as a
  // file.
  const release = instance.hold('drive/files/create')
  await write(page, '')
  await drop(text(page), { file: 'package.json' })
  await form(page).getByRole('button', { name: 'Attach' }).click()
  await page.getByRole('menuitem', { name: 'Upload from a URL' }).click()
  await page.getByPlaceholder('URL of the file you want to upload').fill('https://pictures.example/cat.webp')
  await page.keyboard.press('Enter')
  await page.getByRole('button', { name: 'Got it!' }).click()
  // Closes the form while the upload is held. The file belongs to the draft, not to the form, and
  // so it's there again below.
  await text(page).press('Escape')
  await expect(form(page)).toHaveCount(0)

  await page.getByRole('button', { name: 'Pruff' }).first().click()
  await expect(form(page).getByRole('button', { name: /^Uploading/ })).toHaveCount(1)
  await text(page).fill('With both')
  await text(page).press('Control+Enter')
  // Locked, but waiting: the note goes out only when the held file has its id.
  await expect(text(page)).toBeDisabled()
  expect(sent(instance)).toHaveLength(0)
  release()
  await expect(form(page)).toHaveCount(0)
  expect(sent(instance)).toEqual([expect.objectContaining({ text: 'With both', fileIds: [expect.any(String), expect.any(String)] })])
})

test.describe('of two files, the one that is taken away stays behind', () => {
  const tile = (page: Page, name: string) => form(page).getByRole('button', { name })
  const press = (page: Page) => form(page).getByRole('button', { name: 'Pruff', exact: true }).click()

  // Attaches two files and returns once the quick one is uploaded and the slow one is held back.
  // Calling the result lets the slow one go on.
  async function chooseTwo(page: Page): Promise<() => void> {
    // The executor of a promise runs at once, so the empty function is replaced before anything
    // can call it.
    let release = () => {}
    const released = new Promise<void>(resolve => release = resolve)
    await page.route('**/api/drive/files/create', async (route) => {
      // Each file's content is its name, and the upload is recognised by finding "slow.txt" in the
      // request. The quick one passes straight through.
      if (route.request().postDataBuffer()!.includes('slow.txt'))
        await released
      await route.continue()
    })
    // Begins to wait before the click, or else the event could come before anybody listens for it.
    const choosing = page.waitForEvent('filechooser')
    await form(page).getByRole('button', { name: 'Attach' }).click()
    await page.getByRole('menuitem', { name: 'Upload', exact: true }).click()
    await (await choosing).setFiles(['quick.txt', 'slow.txt'].map(name => ({ name, mimeType: 'text/plain', buffer: Buffer.from(name) })))
    // The full name, with nothing about uploading in front of it, says that this file has arrived.
    await expect(tile(page, 'quick.txt')).toHaveAccessibleName('quick.txt')
    return release
  }

  // The note holds ids alone, so the names are looked up in the instance's database. A note
  // without files counts as an empty list.
  async function filesOfNote(instance: Instance): Promise<string[]> {
    const { fileIds = [] } = sent(instance)[0]!
    return (fileIds as string[]).map(id => instance.world.db.files.get(id)!.name)
  }

  test('while the other is on its way', async ({ instance, signIn }) => {
    const page = await signIn('amy')
    await write(page, 'Look')
    const release = await chooseTwo(page)
    await tile(page, 'quick.txt').click()
    await page.getByRole('menuitem', { name: 'Remove attachment' }).click()
    // The slow file arrives after the other was removed; its arrival mustn't bring the removed one
    // back.
    release()
    await expect(tile(page, 'Uploading')).toHaveCount(0)
    await expect(tile(page, '.txt')).toHaveCount(1)
    await press(page)
    await expect(form(page)).toHaveCount(0)
    expect(await filesOfNote(instance)).toEqual(['slow.txt'])
  })

  test('while the note waits for it, also in a form that was opened since', async ({ instance, signIn }) => {
    const page = await signIn('amy')
    await write(page, 'Look')
    const release = await chooseTwo(page)
    // The note can't go yet, as it waits for the slow file.
    await press(page)
    await expect(text(page)).toBeDisabled()
    await form(page).getByRole('button', { name: 'Cancel', exact: true }).first().click()
    await expect(form(page)).toHaveCount(0)
    await page.getByRole('button', { name: 'Pruff' }).first().click()
    // A click on a file that is still uploading takes it away at once, without a menu. Nothing is
    // left to wait for, so the note goes out and the form closes.
    await tile(page, 'slow.txt').click()
    await expect(form(page)).toHaveCount(0)
    expect(await filesOfNote(instance)).toEqual(['quick.txt'])

    // Listens before the release. The quick file's answer came long ago, so it can only be the
    // slow one's.
    const uploaded = page.waitForResponse('**/api/drive/files/create')
    release()
    await uploaded
    await page.getByRole('button', { name: 'Pruff' }).first().click()
    await expect(text(page)).toBeEnabled()
    // The upload has ended, but its file was taken away and mustn't turn up in the next draft.
    await expect(tile(page, '.txt')).toHaveCount(0)
  })
})

test('a file that comes too late for a note waits for the next one', async ({ instance, signIn }) => {
  const page = await signIn('amy')
  await write(page, 'Look')
  const release = instance.hold('notes/create')
  await text(page).press('Control+Enter')
  // Waits until the note has really left. A file chosen before that would still belong to it.
  await expect.poll(() => sent(instance)).toHaveLength(1)
  const choosing = page.waitForEvent('filechooser')
  await form(page).getByRole('button', { name: 'Attach' }).click()
  await page.getByRole('menuitem', { name: 'Upload', exact: true }).click()
  await (await choosing).setFiles({ name: 'late.txt', mimeType: 'text/plain', buffer: Buffer.from('late') })
  // The exact name matches only when the upload is done, so the file is there before the note is
  // answered.
  const file = form(page).getByRole('button', { name: 'late.txt', exact: true })
  await expect(file).toBeVisible()
  release()
  await expect(form(page)).toHaveCount(0)
  await page.getByRole('button', { name: 'Pruff' }).first().click()
  // Sending clears what was sent, and this file wasn't part of it.
  await expect(file).toBeVisible()
})

test.describe('when the server is too slow to answer, a note that is sent once more', () => {
  // The text stays empty, so that the poll alone tells this note from the bare renote that comes
  // in between.
  const poll = async (page: Page) => {
    await write(page, '')
    await form(page).getByRole('button', { name: 'Poll' }).click()
    await form(page).getByPlaceholder('Choice 1').fill('Tea')
    await form(page).getByPlaceholder('Choice 2').fill('Milk')
  }
  // In one case the first attempt reaches the server and only its answer is missing, in the other
  // it never gets there. The page sees the same failure both times.
  for (const hasArrived of [true, false]) {
    test(hasArrived ? 'is there only once' : 'isn\'t taken for an echo', async ({ instance, signIn }) => {
      const page = await signIn('amy')
      const { id: renoteId } = instance.addNote({ by: 'amy', text: 'Thirsty?' })
      await poll(page)
      await page.route('**/api/notes/create', async (route) => {
        // `fetch` passes the request on to the server, `abort` then keeps its answer from the
        // page.
        if (hasArrived)
          await route.fetch()
        await route.abort()
      }, { times: 1 })
      // The first look at the user's notes fails as well, so it can't tell whether the note is
      // there.
      await page.route('**/api/users/notes', route => route.abort(), { times: 1 })
      const send = form(page).getByRole('button', { name: 'Pruff', exact: true })
      await send.click()
      await page.getByRole('button', { name: 'Got it!' }).click()
      // Another note of amy's without a text, posted meanwhile. It mustn't be mistaken for the one
      // whose fate is unknown.
      await instance.act('amy', 'notes/create', { renoteId })
      await send.click()
      await expect(form(page)).toHaveCount(0)
      // One in both cases. If the first attempt arrived, it's logged and the second press adds
      // none; if it didn't, only the second press is logged.
      expect(sent(instance).filter(({ poll }) => poll)).toHaveLength(1)
    })
  }
})

test.describe('a note whose answer was lost', () => {
  const press = (page: Page) => form(page).getByRole('button', { name: 'Pruff', exact: true }).click()
  const hearOfFailure = (page: Page) => page.getByRole('button', { name: 'Got it!' }).click()
  const choose = async (page: Page, name: string) => {
    const choosing = page.waitForEvent('filechooser')
    await form(page).getByRole('button', { name: 'Attach' }).click()
    await page.getByRole('menuitem', { name: 'Upload', exact: true }).click()
    await (await choosing).setFiles({ name, mimeType: 'text/plain', buffer: Buffer.from(name) })
    await expect(form(page).getByRole('button', { name, exact: true })).toBeVisible()
  }
  // What a writer may do after the failure to make a different note of it. Each change has to be
  // enough for the next press to post a second one.
  const changes: Record<string, (page: Page) => Promise<void>> = {
    'another photo': async (page) => {
      await form(page).getByRole('button', { name: 'one.txt' }).click()
      await page.getByRole('menuitem', { name: 'Remove attachment' }).click()
      await choose(page, 'two.txt')
    },
    'written anew': async (page) => {
      // Ends with the same words as before, but emptying the field in between makes it a new note.
      await text(page).fill('')
      await text(page).fill('Good morning')
    },
    'with a warning': async (page) => {
      await form(page).getByRole('button', { name: 'Hide content' }).click()
    },
    'for followers': async (page) => {
      await form(page).getByRole('button', { name: /^Visi/ }).click()
      await page.getByRole('radio', { name: /^Followers/ }).click()
    },
  }
  for (const [what, change] of Object.entries(changes)) {
    test(`isn't taken for the next one, ${what}`, async ({ instance, signIn }) => {
      const page = await signIn('amy')
      // With a photo the text stays empty, so that nothing but the file tells the two notes apart.
      await write(page, what === 'another photo' ? '' : 'Good morning')
      if (what === 'another photo')
        await choose(page, 'one.txt')
      // The note is stored, as the count below shows, but its answer doesn't arrive; nor does that
      // of the look at the user's notes.
      instance.lose('notes/create')
      instance.lose('users/notes')
      await press(page)
      await hearOfFailure(page)
      await change(page)
      await press(page)
      await expect(form(page)).toHaveCount(0)
      // The one whose answer was lost and the changed one. Only one would mean that the first had
      // been taken for the second.
      expect(instance.world.db.notes.filter(() => true)).toHaveLength(2)
    })
  }

  test('and hadn\'t got there stays, whatever is posted from the phone', async ({ instance, signIn }) => {
    const page = await signIn('amy')
    await write(page, '')
    await choose(page, 'one.txt')
    // Without `times` this holds for the rest of the test: no note of the page ever gets through.
    await page.route('**/api/notes/create', route => route.abort())
    await press(page)
    await hearOfFailure(page)
    const [file] = instance.world.db.files.filter(() => true)
    // Posts a copy of the file under another id, as if from another device. It looks like the
    // draft's note, but the ids differ, so the draft mustn't be given up as delivered.
    instance.addNote({ by: 'amy', fileIds: [instance.world.db.files.add({ ...file!, id: 'two' }).id] })
    await page.reload()
    await page.getByRole('button', { name: 'Pruff' }).first().click()
    await expect(form(page).getByRole('button', { name: 'one.txt' })).toBeVisible()
  })
})

test('an empty form leaves nothing behind: no visibility, no recipient and no author', async ({ instance, signIn }) => {
  // Added before signing in, because the key of the stored cache needs her id.
  const { user } = instance.addUser({ username: 'amy' })
  const bob = instance.addUser({ username: 'bob', name: 'Bob' })
  // Set on the server and in the page's cache alike, so the default is "followers" from the first
  // moment.
  await instance.act('amy', 'i/registry/set', { scope: ['client', 'base'], key: 'defaultNoteVisibility', value: 'followers' })
  const page = await signIn('amy', { stored: {
    [`panvex::base::cache::${user.id}`]: { defaultNoteVisibility: 'followers' },
    accounts: [{ id: bob.user.id, token: bob.credential, instanceUrl: instance.url }],
  } })
  // The button's name begins with the label and goes on with the current choice, so the pattern
  // finds it whatever is chosen.
  const visibility = form(page).getByRole('button', { name: /^Visi/ })
  const chooseVisibility = async (name: RegExp) => {
    await visibility.click()
    await page.getByRole('radio', { name }).click()
  }
  const leave = async () => {
    await text(page).press('Escape')
    await expect(form(page)).toHaveCount(0)
  }
  await write(page, '')
  await form(page).getByRole('button', { name: 'Post as another account' }).click()
  await page.getByRole('menuitem', { name: 'Bob' }).click()
  await expect(form(page).getByAltText(/^bob/)).toBeVisible()
  await chooseVisibility(/^Public/)
  // Author and visibility were changed, but nothing was written, so there is no draft worth
  // keeping.
  await leave()
  await page.reload()
  await write(page, '')
  await expect(visibility).toHaveAccessibleName(/Followers/)
  await text(page).fill('For nobody')
  await chooseVisibility(/^Direct/)
  // Here there was a text when "Direct" was chosen. Once it's emptied, the choice has to go with
  // it.
  await text(page).fill('')
  await leave()
  await write(page, 'Good morning, world')
  await text(page).press('Control+Enter')
  await expect(form(page)).toHaveCount(0)
  // Read from the database, since it shows the author: amy, not bob, and with her default
  // visibility.
  expect(instance.world.db.notes.find(({ text }) => text === 'Good morning, world')).toMatchObject({ userId: user.id, visibility: 'followers' })
})

test('a form in the page says who sees its note as people have chosen it since, unless it\'s begun', async ({ instance, signIn }) => {
  const page = await signIn('amy', { preferences: { showFixedPostForm: true } })
  // Changes a preference on the server without touching the page, as another device of hers would.
  const set = (key: string, value: unknown) => instance.act('amy', 'i/registry/set', { scope: ['client', 'base'], key, value })
  const field = page.getByRole('main').locator('textarea')
  const visibility = page.getByRole('main').getByRole('button', { name: /^Visi/ })
  await expect(visibility).toHaveAccessibleName(/Public/)
  await page.getByRole('link', { name: 'Settings' }).click()
  await page.getByRole('link', { name: 'Privacy' }).click()
  await page.getByRole('button', { name: /^Default visibility/ }).click()
  await page.getByRole('main').getByRole('combobox').last().press('Enter')
  await page.getByRole('menuitem', { name: 'Followers' }).click()
  await page.getByRole('link', { name: 'Timeline' }).click()
  await expect(visibility).toHaveAccessibleName(/Followers/)

  // From here on the form is begun, and a new default mustn't change who will see this text.
  await field.fill('For you')
  await set('defaultNoteVisibility', 'home')
  await expect(visibility).toHaveAccessibleName(/Followers/)
  await field.press('Control+Enter')
  // Sending empties the form, and only then does it take up the default set meanwhile.
  await expect(visibility).toHaveAccessibleName(/Home/)
  expect(sent(instance)).toEqual([expect.objectContaining({ text: 'For you', visibility: 'followers' })])

  await set('rememberNoteVisibility', true)
  // With remembering on, the default "home" no longer counts, and nothing has been chosen yet that
  // could be remembered.
  await expect(visibility).toHaveAccessibleName(/Public/)
  await write(page, '')
  await form(page).getByRole('button', { name: /^Visi/ }).click()
  await page.getByRole('radio', { name: /^Followers/ }).click()
  // The choice is remembered although the form is cancelled, and the empty form in the page
  // follows it.
  await form(page).getByRole('button', { name: 'Cancel' }).click()
  await expect(visibility).toHaveAccessibleName(/Followers/)
})

test('a direct note keeps its recipients, and isn\'t sent without any', async ({ instance, signIn }) => {
  const bob = instance.addUser({ username: 'bob' }).user
  const page = await signIn('amy')
  await write(page, 'For your eyes')
  await form(page).getByRole('button', { name: /^Visi/ }).click()
  await page.getByRole('radio', { name: /^Direct/ }).click()
  await text(page).press('Control+Enter')
  await expect(page.getByText('Choose who receives this pruff')).toBeVisible()
  // Closes the message. No request has been made, as a direct note without recipients is stopped
  // in the page.
  await page.keyboard.press('Enter')
  expect(sent(instance)).toHaveLength(0)
  await text(page).fill('For your eyes, @bob')
  // A mention alone makes nobody a recipient; this button does.
  await form(page).getByRole('button', { name: 'Add', exact: true }).click()
  await expect(form(page).getByRole('button', { name: /: @bob$/ })).toBeVisible()
  await text(page).press('Escape')
  await expect(form(page)).toHaveCount(0)
  // After a reload the recipients can only come from the stored draft.
  await page.reload()
  await page.getByRole('button', { name: 'Pruff' }).first().click()
  await expect(form(page).getByRole('button', { name: /: @bob$/ })).toBeVisible()
  await text(page).press('Control+Enter')
  await expect(form(page)).toHaveCount(0)
  expect(sent(instance)).toEqual([expect.objectContaining({ visibility: 'specified', visibleUserIds: [bob.id] })])
})

test('writing a note anew leaves an unfinished one alone, and needs no answer to the deletion', async ({ instance, signIn }) => {
  const page = await signIn('amy')
  const { id } = instance.addNote({ by: 'amy', text: 'Tee is redy' })
  await page.goto(`/pruffs/${id}`)
  // An ordinary draft, left behind on purpose, which the rewriting below must not overwrite.
  await write(page, 'Unfinished')
  await text(page).press('Escape')
  await expect(form(page)).toHaveCount(0)
  // The note is deleted, but the page never hears of it and has to take it for a failure.
  await page.route('**/api/notes/delete', async (route) => {
    await route.fetch()
    await route.abort()
  })
  await page.locator('footer').getByRole('button', { name: 'More!' }).click()
  await page.getByRole('menuitem', { name: 'Delete and edit' }).click()
  await page.getByRole('dialog').getByRole('button', { name: 'OK' }).click()
  // The text is in the form in spite of that, so a lost answer doesn't cost the writer the note.
  await expect(text(page)).toHaveValue('Tee is redy')
  await page.getByRole('button', { name: 'Got it!' }).click()
  await text(page).press('Control+Enter')
  await expect(form(page)).toHaveCount(0)
  await page.getByRole('button', { name: 'Pruff' }).first().click()
  // The rewritten note had a draft of its own, and sending it has cleared only that one.
  await expect(text(page)).toHaveValue('Unfinished')
})

test('a text for which the device has no room stays while the page does, and its writer knows', async ({ signIn }) => {
  const page = await signIn('amy')
  await page.evaluate(() => {
    // Fills the storage in ever smaller pieces, from 4,194,304 characters down to 2. `setItem`
    // throws when a piece doesn't fit, which is the only way out of the inner loop, and then half
    // the size is tried. Random keys make every piece an addition instead of a replacement.
    for (let size = 2 ** 22; size > 1; size /= 2) {
      try {
        while (true)
          localStorage.setItem(`filler${Math.random()}`, 'x'.repeat(size))
      }
      catch {}
    }
  })
  await write(page, 'No room for this one')
  await expect(form(page).getByText('no room left')).toBeVisible()
  await text(page).press('Escape')
  await expect(form(page)).toHaveCount(0)
  // Without a reload in between, the draft is still in the page's memory, the only place that had
  // room for it.
  await page.getByRole('button', { name: 'Pruff' }).first().click()
  await expect(text(page)).toHaveValue('No room for this one')
})
