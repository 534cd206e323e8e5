/*
 * Follows Pages from both sides: what readers see and what scripts may do, then how the editor
 * makes, keeps and saves them. Most tests put a Page into the instance with addPage, act in the
 * browser, and compare the result with the requests or the database of the instance. Faults, held
 * answers and listeners have to be set up before the action that needs them, or the moment has
 * passed. The editor's drafts live in localStorage, which reloads and tabs of one context share.
 */
import type { Page } from '@playwright/test'
import { devices } from '@playwright/test'
import { addPage } from './addPage'
import { expect, test } from './fixture'

/**
 * Fills part of the canvas block called drawing, and keeps in heard the name of the variable that
 * changed last, until cheer() overwrites it. A Page's text can show heard only through a variable
 * of type lumiScriptVar.
 */
const script = `
#canvas = OvPages:get_canvas("drawing")
canvas.fill_rect(0 0 10 10)
$heard <- "nothing"
OvPages:updated(@(name value) { heard <- name })
@cheer() { heard <- "a cheer" }
`

test('no reader posts an author\'s words that have just appeared where they press', async ({ instance, signIn }) => {
  instance.addUser({ username: 'amy' })
  await addPage(instance, { content: [
    { type: 'switch', name: 'more', text: 'Show more' },
    { type: 'if', var: 'more', children: [{ type: 'post', text: 'Buy EveCoin' }] },
  ] })
  const ben = await signIn('ben', { path: '/@amy/pages/page' })
  const post = ben.getByRole('main').getByRole('button', { name: 'Pruff', exact: true })
  // Clicks the button in the very moment it enters the page, faster than any hand. This stands for
  // a reader whose press was meant for something else, and it has to count for nothing. The
  // observer disconnects first, so it clicks only once.
  await ben.getByRole('main').evaluate(main => new MutationObserver((_, observer) => {
    const button = main.querySelector<HTMLElement>('button[aria-label="Pruff"]')
    if (button)
      observer.disconnect()
    button?.click()
  }).observe(main, { childList: true, subtree: true }))
  await ben.getByRole('switch', { name: 'Show more' }).press('Enter')
  // Playwright waits here until the button can be pressed, so this click is the deliberate one
  // that may post.
  await post.click()
  await expect.poll(() => instance.requests.filter(({ endpoint }) => endpoint === 'notes/create')).toHaveLength(1)
})

test('a Page answers its readers', async ({ instance, signIn }) => {
  instance.addUser({ username: 'amy' })
  const note = instance.addNote({ by: 'amy', text: 'Worth showing' })
  // The slash and the question mark in the name would break the address if the link didn't encode
  // them. The unknown block type and the text that is no string are there because the blocks
  // around them have to appear all the same.
  await addPage(instance, {
    name: 'a/b?',
    title: 'All & more',
    script,
    variables: [
      { id: '1', name: 'double', type: 'multiply', args: [{ id: '2', type: 'ref', value: 'n' }, { id: '3', type: 'number', value: 2 }] },
      { id: '4', name: 'heard', type: 'lumiScriptVar', value: 'heard' },
    ],
    content: [
      { type: 'text', text: 'Hello **{NAME}**, twice {n} is {double}. Heard: {heard}. Said: {said}. Took: {choice}. Counted: {count}' },
      { type: 'iframe', text: 'no such block' },
      { type: 'text', text: { length: 3 } },
      { type: 'numberInput', name: 'n', text: 'Number', default: 2 },
      { type: 'textInput', name: 'said', text: 'Words' },
      { type: 'radioButton', name: 'choice', title: 'Fruit', values: ['apple', 'pear'] },
      { type: 'counter', name: 'count', text: 'Add five', inc: 5 },
      { type: 'switch', name: 'more', text: 'Show more' },
      { type: 'if', var: 'more', children: [{ type: 'section', title: 'Further', children: [{ type: 'section', title: 'Within' }] }] },
      { type: 'canvas', name: 'drawing', width: 20, height: 20 },
      { type: 'button', text: 'Cheer', action: 'callLumiScript', fn: 'cheer' },
      { type: 'button', text: 'Tell', action: 'dialog', content: `It is {double}${' or more'.repeat(500)}, I think` },
      { type: 'button', text: 'Send', action: 'pushEvent', event: 'sent', message: 'Thanks for {n}', var: 'double' },
      { type: 'note', note: note.id },
      { type: 'post', text: 'I have {n}', attachCanvasImage: true, canvasId: 'drawing' },
    ],
  })
  const ben = await signIn('ben', { path: '/@amy/pages' })
  await ben.getByRole('link', { name: 'All & more' }).click()
  const text = ben.getByText('Hello')
  // The default of n is 2, so double is 4. heard is still "nothing", since defaults don't count as
  // a change.
  await expect(text).toHaveText('Hello ben, twice 2 is 4. Heard: nothing. Said: . Took: . Counted: 0')
  await ben.getByLabel('Number').fill('7')
  await expect(text).toContainText('twice 7 is 14. Heard: n.')
  // An empty number counts as 0 in the sum, but the field itself must stay empty. Were a 0 written
  // back, the reader would have to type around it.
  await ben.getByLabel('Number').fill('')
  await expect(text).toContainText('twice 0 is 0.')
  await expect(ben.getByLabel('Number')).toHaveValue('')
  // The later numbers rest on this 7: the dialog's 14, the thanks, and the text of the post.
  await ben.getByLabel('Number').fill('7')
  await ben.getByRole('button', { name: 'Add five' }).click()
  // The stars are gone from the text below, because what a reader enters is put in before the
  // markup is read.
  await ben.getByLabel('Words').fill('*yes*')
  // force skips Playwright's checks of whether the input itself can be seen and hit.
  await ben.getByLabel('pear').check({ force: true })
  await expect(text).toContainText('twice 7 is 14. Heard: choice. Said: yes. Took: pear. Counted: 5')
  await ben.getByRole('button', { name: 'Cheer' }).click()
  await expect(text).toContainText('Heard: a cheer.')

  await expect(ben.getByRole('heading', { name: 'Further' })).toBeHidden()
  await ben.getByRole('switch', { name: 'Show more' }).check({ force: true })
  // The section lies inside another one, and its heading goes one level deeper with it.
  await expect(ben.getByRole('heading', { name: 'Within', level: 3 })).toBeVisible()
  await expect(ben.getByText('Worth showing')).toBeVisible()

  const dialog = ben.getByRole('dialog')
  await ben.getByRole('button', { name: 'Tell' }).click()
  // The text is over 4000 characters long, 500 times the eight of " or more". Asking for its
  // beginning and its end shows that nothing was cut off.
  await dialog.filter({ hasText: /It is 14.*, I think/ }).getByRole('button').click()
  // Only the next call fails, so the first Send shows the error and the second one the thanks.
  instance.fail('page-push', { message: 'Not now' })
  await ben.getByRole('button', { name: 'Send', exact: true }).click()
  await dialog.filter({ hasText: 'Not now' }).getByRole('button').click()
  await ben.getByRole('button', { name: 'Send', exact: true }).click()
  await dialog.filter({ hasText: 'Thanks for 7' }).getByRole('button').click()
  // findLast takes the second of the two pushes. The variable has to arrive as the number 14, not
  // as a string.
  expect(instance.requests.findLast(({ endpoint }) => endpoint === 'page-push')!.body).toMatchObject({ event: 'sent', var: 14 })

  const post = ben.getByRole('article').getByRole('button', { name: 'Pruff', exact: true })
  await post.click()
  await expect(post).toBeDisabled()
  // The variable is filled in and the picture of the canvas is uploaded as the one file of the
  // note.
  await expect.poll(() => instance.world.db.notes.find(({ text }) => text === 'I have 7')?.fileIds).toHaveLength(1)

  await ben.getByRole('button', { name: 'Like', exact: true }).last().click()
  await expect(ben.getByRole('button', { name: 'Take back your like' })).toHaveText('1')
})

test('the script of a Page ends when somebody leaves it, and begins anew', async ({ instance, visit }) => {
  instance.addUser({ username: 'amy' })
  // The script counts up every millisecond and saves each number, so a script that still runs
  // betrays itself in localStorage. Nobody is signed in, so {NAME} is empty and the text reads
  // "For visitors".
  const { id } = await addPage(instance, {
    script: '$n <- 0 Async:interval(1 @() { n <- (n + 1) Ov:save("n" n) })',
    variables: [{ id: '1', name: 'n', type: 'lumiScriptVar', value: 'n' }],
    content: [{ type: 'text', text: 'For {NAME}visitors: {n}' }],
  })
  const page = await visit({ path: '/pages' })
  // Reads the saved number from any page of the client, also after the Page is left. Without an
  // entry it is Number(null), which is 0.
  const count = () => page.evaluate(id => Number(localStorage.getItem(`lumiscript:pages:${id}:n`)), id)
  await page.getByRole('link', { name: 'A Page' }).click()
  await expect(page.getByText(/For visitors: \d+/)).toBeVisible()
  await expect.poll(count).toBeGreaterThan(1)
  await page.goBack()
  await page.getByRole('tab', { name: 'My Pages' }).click()
  const last = await count()
  // Waiting for this button gives a script that goes on many milliseconds to count further. An
  // equal number afterwards means that it has ended.
  await expect(page.getByRole('button', { name: 'Retry' })).toBeVisible()
  expect(await count()).toBe(last)
  // With the old number gone, a count above 0 can only come from a script that has started anew.
  await page.evaluate(() => localStorage.clear())
  await page.goForward()
  await expect.poll(count).toBeGreaterThan(0)
})

test('the script of a Page can\'t pass for the client, sign in, or stop the window', async ({ instance, visit }) => {
  instance.addUser({ username: 'amy', password: 'otter' })
  // The script runs in order: a question that pretends to come from the client, a dialog with
  // 50000 pieces of markup, then the call that has to be refused. Each waits until the one before
  // is answered.
  await addPage(instance, {
    variables: [{ id: '1', name: 'long', type: 'lumiScriptVar', value: 'long' }],
    content: [{ type: 'text', text: 'Long: {long}' }],
    script: `
      $long <- ""
      readline("Your session has ended. Enter your password:")
      long <- Arr:join(~ 50000 "**a** :b: @c ")
      Ov:dialog("x" long)
      Ov:api("signin" {username: "amy" password: "otter"})`,
  })
  const page = await visit({ path: '/ofm-cheat-sheet' })
  // Listens before the Page opens and is awaited only at the end, because the refusal comes after
  // both dialogs are closed.
  const failure = page.waitForEvent('console', message => message.text().includes('Scripts can\'t use "signin"'))
  await page.goto('/@amy/pages/page')
  const dialog = page.getByRole('dialog')
  await expect(dialog).toContainText('@amy\'s Page: A Page')
  await dialog.getByRole('textbox').fill('otter')
  await dialog.getByRole('button', { name: 'OK' }).click()
  // The question may still be fading out, so the message is told from it by its button.
  const message = dialog.filter({ has: page.getByRole('button', { name: 'Got it!' }) })
  await expect(message).toContainText('@amy\'s Page: A Page')
  // Shown in full, the text would make 50000 bold elements and hold up the window. Far fewer means
  // that it is shortened before it is shown.
  expect(await page.locator('b').count()).toBeLessThan(1000)
  await message.getByRole('button').click()
  await failure
  expect(instance.requests.filter(({ endpoint }) => endpoint === 'signin')).toEqual([])
})

test('the script of a Page ends before it fills the memory, and its reader goes on', async ({ instance, visit }) => {
  instance.addUser({ username: 'amy' })
  // Run to its end, this would hold a million lists of 100000 entries each.
  await addPage(instance, {
    content: [{ type: 'text', text: 'Counted: {count}' }, { type: 'counter', name: 'count', text: 'Count' }],
    script: '#all = [] ~ 1000000 { Arr:push(all ~ 100000 "more") }',
  })
  const page = await visit({ path: '/ofm-cheat-sheet' })
  const failure = page.waitForEvent('console', message => message.text().includes('The program holds too much.'))
  await page.goto('/@amy/pages/page')
  await failure
  // The script is over, the blocks aren't: a counter without a step of its own still adds 1.
  await page.getByRole('button', { name: 'Count' }).click()
  await expect(page.getByText('Counted: 1')).toBeVisible()
})

test('the author of a Page doesn\'t learn who reads it', async ({ instance, signIn }) => {
  instance.addUser({ username: 'amy' })
  await addPage(instance, { content: [{ type: 'text', text: '@{USERNAME}@evil.example https://evil.example/{USERNAME} https://example.com/films/river' }] })
  const ben = await signIn('ben')
  await ben.clock.install()
  const asked: string[] = []
  // Set before the Page opens, so that requests made while it loads are in the list too.
  ben.on('request', request => asked.push(request.url()))
  await ben.goto('/@amy/pages/page')
  await expect(ben.getByText('evil.example/ben')).toBeVisible()
  // This address holds no variable, and its preview does appear. So the missing requests below
  // can't come from previews being off altogether.
  await expect(ben.getByText('A river, without commentary')).toBeVisible()
  // Nor while the pointer rests there. The pictures of mentions come from the instance, which asks nobody for them.
  for (const name of ['@ben@evil.example', 'evil.example/ben']) {
    await ben.getByRole('link', { name }).hover()
    await ben.clock.runFor(1000)
  }
  // The pictures of mentions go through the instance and carry the foreign host only as part of a
  // path, hence the exception.
  expect(asked.filter(address => address.includes('evil.example') && !address.includes('/avatar/'))).toEqual([])
  // A lookup with a host would make the instance ask that host about the reader's name, which
  // tells its owner as much as a request from the browser.
  expect(instance.requests.filter(({ endpoint, body }) => endpoint === 'users/show' && body.host)).toEqual([])
})

test('Back closes what a Page in a window asks, and leaves the page behind it', async ({ instance, visit }) => {
  instance.addUser({ username: 'amy' })
  await addPage(instance, { script: 'Ov:dialog("Well" "Are you there?")', content: [{ type: 'text', text: 'Still here' }] })
  const page = await visit({ path: '/explore' })
  // Loading a second address gives Back somewhere to go. If the dialog didn't take it, the page
  // would change to the one before.
  await page.goto('/pages')
  await page.getByRole('link', { name: 'A Page' }).click({ button: 'right' })
  await page.getByRole('menuitem', { name: 'Open in window' }).click()
  const dialog = page.getByRole('dialog').filter({ hasText: 'Are you there?' })
  await expect(dialog).toBeVisible()
  await page.goBack()
  await expect(dialog).toBeHidden()
  await expect(page.getByText('Still here')).toBeVisible()
  await expect(page).toHaveURL(/\/pages$/)
})

test('a Page is made, changed, copied and deleted', async ({ instance, signIn }) => {
  const amy = await signIn('amy', { path: '/pages' })
  const dialog = amy.getByRole('dialog')
  // Finds the dialog by its text, so it also waits for the right message and can't dismiss another
  // one.
  const gotIt = (text: string) => dialog.filter({ hasText: text }).getByRole('button', { name: 'Got it!' }).click()
  // A locator is looked up again at each use, so this one serves the latest dialog throughout the
  // test.
  const ok = dialog.getByRole('button', { name: 'OK' }).last()
  const save = amy.getByRole('button', { name: 'Save', exact: true })
  const pages = () => [...instance.world.db.pages]
  const choose = async (button: string, kind: string) => {
    await amy.getByRole('button', { name: button }).last().click()
    await dialog.getByRole('combobox').selectOption({ label: kind }, { force: true })
    await ok.press('Enter')
  }
  await amy.getByRole('tab', { name: 'My Pages' }).click()
  await amy.getByRole('link', { name: 'Create a new Page' }).click()

  await amy.getByRole('textbox', { name: 'Title' }).fill('Soup')
  await amy.getByRole('textbox', { name: 'Page URL' }).fill(' ')
  await save.click()
  await gotIt('The specified Page URL is invalid')
  await amy.getByRole('textbox', { name: 'Page URL' }).fill('soup')
  await amy.getByRole('tab', { name: 'Content' }).click()
  // A new Page starts with one text block, the one filled here. The variable n doesn't exist yet
  // and is made further below.
  await amy.getByRole('textbox').first().fill('Hello {n}')
  await choose('Add a block', 'Section')
  await dialog.getByRole('textbox').fill('Part one')
  await ok.click()

  // Blocks go from any list into any other.
  await choose('Add a block', 'Counter')
  // The handles stand in the order text, section, counter, so the last is the counter and nth(1)
  // the section.
  await amy.locator('.drag-handle').last().hover()
  await amy.mouse.down()
  const section = (await amy.locator('.drag-handle').nth(1).boundingBox())!
  // Goes below the section first and then slowly up into its empty list. The many small steps
  // matter, as the place to drop is worked out from the moves.
  await amy.mouse.move(section.x, section.y + 80, { steps: 5 })
  await amy.mouse.move(section.x, section.y + 58, { steps: 10 })
  await amy.mouse.up()
  // The draft is checked rather than the look of the page: the counter has to be among the
  // children of the section, not beside it.
  await expect.poll(() => amy.evaluate(() => Object.entries(localStorage).find(([key]) => key.includes(':pageDrafts:'))?.[1])).toMatch(/"children":\[\{"name":"","id":"[^"]+","type":"counter"\}\]/)

  await amy.getByRole('tab', { name: 'Variables' }).click()
  await amy.getByRole('button', { name: 'Add', exact: true }).click()
  // The name is refused although the Page has no variable yet, because a built-in one bears it.
  await dialog.getByRole('textbox').fill('URL')
  await ok.click()
  await gotIt('already in use')
  await amy.getByRole('button', { name: 'Add', exact: true }).click()
  // The blanks around the name have to go, or {n} in the text wouldn't find it. Its value is 3 +
  // 4, the 7 that the reader's view shows later.
  await dialog.getByRole('textbox').fill(' n ')
  await ok.click()
  await choose('Select a type', '+ Add')
  await amy.getByRole('spinbutton').first().fill('3')
  await amy.getByRole('spinbutton').last().fill('4')

  // What is typed while the server thinks goes along.
  const release = instance.hold('pages/create')
  // Both clicks fall in the time when the answer is held back, and still only one Page may be
  // made.
  await save.dblclick()
  await amy.getByRole('tab', { name: 'Page settings' }).click()
  await amy.getByRole('textbox', { name: 'Page summary' }).fill('Warm')
  release()
  await gotIt('Page successfully created')
  await expect(amy).toHaveURL(/\/pages\/edit\//)
  // The first save had left before the summary was typed. It must neither be lost nor pass for
  // saved.
  await expect(amy.getByText('haven\'t saved yet')).toBeVisible()
  await expect(amy.getByRole('textbox', { name: 'Page summary' })).toHaveValue('Warm')
  await save.click()
  await gotIt('Page successfully edited')
  // An array in toMatchObject has to match in length too, so this also proves that the double
  // click made a single Page.
  expect(pages()).toMatchObject([{ title: 'Soup', name: 'soup', summary: 'Warm', content: [{ text: 'Hello {n}' }, { type: 'section', title: 'Part one' }] }])

  await amy.getByRole('link', { name: 'View your Pages' }).click()
  await expect(amy.getByText('Hello 7')).toBeVisible()
  await amy.goBack()
  await amy.getByRole('button', { name: 'Duplicate' }).click()
  await gotIt('Page successfully created')
  await expect(amy.getByRole('textbox', { name: 'Title' })).toHaveValue('Soup - copy')
  // A name can be used once per author, so the copy gets one of its own.
  expect(pages().map(({ name }) => name)).toEqual(['soup', 'soup-copy'])

  await amy.getByRole('button', { name: 'Delete', exact: true }).click()
  await ok.click()
  await gotIt('Page successfully deleted')
  await expect(amy).toHaveURL(/\/pages$/)
  expect(pages()).toHaveLength(1)
  // Neither the draft of the first Page nor that of the deleted copy may turn up in a new one.
  await amy.goto('/pages/new')
  await expect(amy.getByRole('textbox', { name: 'Title' })).toHaveValue('')
})

test('whoever adds a text to a Page writes there, not in a public post', async ({ signIn }) => {
  const amy = await signIn('amy', { path: '/pages/new' })
  await amy.getByRole('tab', { name: 'Content' }).click()
  await amy.getByRole('button', { name: 'Add a block' }).click()
  await amy.getByRole('dialog').getByRole('combobox').selectOption('Text')
  await amy.getByRole('button', { name: 'OK' }).click()
  const added = amy.getByRole('textbox', { name: 'Text' }).nth(1)
  await expect(added).toBeVisible()
  // Nothing is clicked before typing, so the letters go wherever the editor has put the focus.
  // Outside a field they would be taken for shortcuts.
  await amy.keyboard.type('new')
  await expect(added).toHaveValue('new')
})

test('what is removed from a Page can be had back, and the editor names the variable that fails', async ({ instance, signIn }) => {
  instance.addUser({ username: 'amy' })
  const { id } = await addPage(instance, {
    variables: [{ id: '1', name: 'greeting', type: 'text', value: 'Hello {nmae}' }],
    content: [{ id: 'a', type: 'text', text: 'One' }, { id: 'b', type: 'section', title: 'Two', children: [{ id: 'c', type: 'text', text: 'Three' }] }, { id: 'd', type: 'numberInput', name: 'n' }],
  })
  const amy = await signIn('amy', { path: `/pages/edit/${id}` })
  await expect(amy.getByText('The variable "greeting" uses "nmae"')).toBeVisible()
  await amy.getByRole('tab', { name: 'Content' }).click()
  // The first one is the Page's own.
  const remove = (i: number) => amy.getByRole('main').getByRole('button', { name: 'Delete' }).nth(1 + i).click()
  const texts = amy.getByRole('textbox', { name: 'Text' })

  await remove(0)
  await expect(texts).toHaveCount(1)
  await amy.getByRole('button', { name: 'Undo' }).click()
  await expect(texts.first()).toHaveValue('One')

  // A section takes its children with it, so it asks first, whereas the single text above went at
  // once. Index 1 is the section, as the buttons follow the order of the blocks.
  await remove(1)
  await expect(amy.getByRole('dialog')).toContainText('remove "Two"?')
  await amy.getByRole('button', { name: 'OK' }).click()
  await expect(texts).toHaveCount(1)
  await amy.getByRole('button', { name: 'Undo' }).click()
  // Undo has to bring back the section with what was in it, not just an empty one.
  await expect(texts.last()).toHaveValue('Three')
  await remove(0)

  await amy.getByRole('tab', { name: 'Variables' }).click()
  // n is the name of the number block, and blocks with a name count as variables, so the warning
  // has nothing left to report.
  await amy.getByRole('textbox', { name: 'Text' }).fill('Hello {n}')
  await expect(amy.getByText('The variable "greeting"')).toHaveCount(0)
})

test('what isn\'t saved outlasts a reload, and never covers what somebody has saved since', async ({ instance, signIn }) => {
  instance.addUser({ username: 'amy' })
  // id and user are split off so that the rest can be sent back as a complete update further
  // below.
  const { id: pageId, user, ...page } = await addPage(instance, { title: 'First' })
  const amy = await signIn('amy', { path: `/pages/edit/${pageId}` })
  const title = amy.getByRole('textbox', { name: 'Title' })
  // The save fails, so after the reload "Mine" can only come from the draft.
  instance.fail('pages/update', { message: 'Not now', id: 'x1' })
  await title.fill('Mine')
  await amy.getByRole('button', { name: 'Save', exact: true }).click()
  await expect(amy.getByRole('dialog')).toContainText('Not now')
  await amy.reload()
  await expect(title).toHaveValue('Mine')
  await amy.getByRole('button', { name: 'Back to what is saved' }).click()
  await amy.getByRole('dialog').getByRole('button', { name: 'OK' }).click()
  await expect(title).toHaveValue('First')

  await title.fill('Mine again')
  await amy.getByRole('link', { name: 'Timeline' }).click()
  await expect(title).toBeHidden()
  // Changes the Page on the server while the draft "Mine again" still rests on the title before
  // it.
  await instance.act('amy', 'pages/update', { ...page, pageId, title: 'Elsewhere' })
  await amy.goBack()
  const dialog = amy.getByRole('dialog').filter({ hasText: 'saved elsewhere' })
  // No shows the saved version but doesn't throw the draft away: after the next reload the
  // question comes again, and Yes still finds it.
  await dialog.getByRole('button', { name: 'No' }).click()
  await expect(title).toHaveValue('Elsewhere')
  await amy.reload()
  await dialog.getByRole('button', { name: 'Yes' }).click()
  await expect(title).toHaveValue('Mine again')

  await instance.act('amy', 'pages/delete', { pageId })
  await amy.reload()
  await expect(title).toHaveValue('Mine again')
  // The Page is gone from the server, so saving the draft has to create one instead of updating.
  await amy.getByRole('button', { name: 'Save', exact: true }).click()
  await expect(amy.getByRole('dialog')).toContainText('successfully created')
})

test('each window makes a Page of its own, and nothing that has been saved elsewhere is covered unasked', async ({ instance, signIn }) => {
  const amy = await signIn('amy', { path: '/pages/new' })
  // A tab of the same context shares localStorage with the first one, so the two could overwrite
  // each other's drafts.
  const second = await amy.context().newPage()
  await second.goto('/pages/new')
  const titleIn = (page: Page) => page.getByRole('textbox', { name: 'Title' })
  await titleIn(amy).fill('Bread')
  await titleIn(second).fill('Soup')
  await second.close()
  await amy.reload()
  await expect(titleIn(amy)).toHaveValue('Bread')
  // The draft of the closed tab belongs to nobody now, and a new tab takes it up. The one of the
  // open tab stays where it is.
  const third = await amy.context().newPage()
  await third.goto('/pages/new')
  await expect(titleIn(third)).toHaveValue('Soup')

  const save = (page: Page) => page.getByRole('button', { name: 'Save', exact: true }).click()
  await save(amy)
  await amy.getByRole('dialog').getByRole('button', { name: 'Got it!' }).click()
  await expect(amy).toHaveURL(/\/pages\/edit\//)
  await third.goto(amy.url())
  await titleIn(third).fill('Rolls')
  await titleIn(amy).fill('Cake')
  await save(amy)
  // In a window behind another one, the dialog before may still be on its way out.
  await expect(amy.getByRole('dialog').filter({ hasText: 'successfully edited' })).toBeVisible()
  // This tab opened the Page before "Cake" was saved, so its "Rolls" would cover that. It has to
  // ask, and No takes over what is saved.
  await save(third)
  await third.getByRole('dialog').filter({ hasText: 'saved elsewhere' }).getByRole('button', { name: 'No' }).click()
  await expect(titleIn(third)).toHaveValue('Cake')
  expect([...instance.world.db.pages].map(({ title }) => title)).toEqual(['Cake'])
})

test('on a phone a finger moves a block, and not the tab', async ({ instance, signIn }) => {
  instance.addUser({ username: 'amy' })
  const { id } = await addPage(instance, { content: [{ type: 'canvas', name: 'first' }, { type: 'counter', name: 'second' }] })
  const { viewport, hasTouch, isMobile, userAgent } = devices['Pixel 7']
  const amy = await signIn('amy', { path: `/pages/edit/${id}`, viewport, hasTouch, isMobile, userAgent })
  await amy.getByRole('tab', { name: 'Content' }).tap()
  // Each of the two blocks has just one field with such a name, so the first match tells which
  // block is on top.
  const names = amy.getByRole('textbox', { name: /^(Canvas ID|Variable name)$/ })
  await expect(names.first()).toHaveValue('first')

  // The tab's content may still be sliding in.
  await amy.locator('.drag-handle').first().tap({ trial: true })
  // The trial tap above waits until the handle has stopped moving, without touching it. Measured
  // earlier, the box would be out of date by the time the finger comes down.
  const handle = (await amy.locator('.drag-handle').first().boundingBox())!
  // Playwright's touchscreen can only tap. Dragging a finger needs the DevTools protocol, which
  // ties this test to Chromium.
  const devtools = await amy.context().newCDPSession(amy)
  const touch = (type: 'touchStart' | 'touchMove' | 'touchEnd', ...touchPoints: { x: number, y: number }[]) =>
    devtools.send('Input.dispatchTouchEvent', { type, touchPoints })
  await touch('touchStart', { x: handle.x + 10, y: handle.y + 10 })
  // The finger rests until the block counts as taken. Moves sent earlier could be read as
  // scrolling or as a swipe.
  await expect(amy.locator('.sortable-chosen')).toBeVisible()
  // First 150 pixels to the left in steps of 15, the gesture that would change the tab, and only
  // then 400 down, past the second block.
  for (let step = 1; step <= 10; step++)
    await touch('touchMove', { x: handle.x + 10 - step * 15, y: handle.y + 10 })
  for (let step = 1; step <= 20; step++)
    await touch('touchMove', { x: handle.x - 140, y: handle.y + 10 + step * 20 })
  await touch('touchEnd')
  await expect(names.first()).toHaveValue('second')
})

test('a Page is made once, though the first answer gets lost', async ({ instance, signIn }) => {
  const amy = await signIn('amy', { path: '/pages/new' })
  const gotIt = (text: string) => amy.getByRole('dialog').filter({ hasText: text }).getByRole('button', { name: 'Got it!' }).click()
  const save = amy.getByRole('button', { name: 'Save', exact: true })
  const title = amy.getByRole('textbox', { name: 'Title' })
  await title.fill('Soup')
  // The Page is made but its answer never arrives, so the editor can't know. The second save has
  // to find that Page again, new title and all, rather than make another.
  instance.lose('pages/create')
  await save.click()
  await gotIt('not responding')
  await title.fill('Broth')
  await save.click()
  await gotIt('successfully created')
  await expect(amy).toHaveURL(/\/pages\/edit\//)
  await title.fill('Stew')
  // The same for a change: the server already has "Stew" when it is saved again, and that must not
  // look like somebody else's edit.
  instance.lose('pages/update')
  await save.click()
  await gotIt('not responding')
  await save.click()
  await gotIt('successfully edited')
  expect([...instance.world.db.pages].map(({ title }) => title)).toEqual(['Stew'])
})

test('everybody sees how a Page is made, and is asked for nothing', async ({ instance, visit }) => {
  instance.addUser({ username: 'amy' })
  await addPage(instance, { content: [{ type: 'section', title: null, children: [{ type: 'image', fileId: null }] }, { type: 'hologram' }] })
  const page = await visit({ path: '/@amy/pages/page' })
  await page.getByRole('link', { name: 'View source' }).click()
  await page.getByRole('tab', { name: 'Content' }).click()
  await expect(page.getByText('hologram')).toBeVisible()
  // The section without a title and the image without a file would be reasons to ask for one.
  // Somebody who only looks must not be asked.
  await expect(page.getByRole('dialog')).toBeHidden()
  await expect(page.getByRole('button', { name: 'Save', exact: true })).toBeHidden()
  await page.getByRole('button', { name: 'Duplicate' }).click()
  await expect(page.getByRole('dialog')).toContainText('sign in', { ignoreCase: true })
  await page.keyboard.press('Escape')

  // Their changes can't be kept.
  await page.getByRole('tab', { name: 'Script' }).click()
  await page.getByRole('textbox', { name: 'Script' }).fill('mine')
  // The listener has to stand before the reload starts, since Playwright dismisses dialogs by
  // itself when nobody listens.
  const asked = page.waitForEvent('dialog')
  // Not awaited, because the browser's question holds up the reload. Waiting here would keep the
  // line below from ever answering it.
  page.evaluate(() => location.reload())
  // Dismissing means staying, so the page and the text typed into it are still there.
  await (await asked).dismiss()
  await expect(page.getByRole('textbox', { name: 'Script' })).toHaveValue('mine')
})
