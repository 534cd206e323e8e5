/*
 * Checks the programs that people can run in the client, first in the scratchpad and then as
 * plugins. The scratchpad tests type a program, run it and read the log or the dialogs, with an
 * eye on programs that don't end by themselves. The plugin tests install programs through the
 * settings page and follow their effect on notes, menus, requests and other accounts. Both keep
 * their state in the browser's storage, so reloads, further windows and changes of account are
 * part of the tests.
 */
import type { Page } from '@playwright/test'
import { expect, test } from './fixture'

async function write(page: Page, program: string): Promise<void> {
  await page.getByRole('textbox', { name: 'Scratchpad' }).fill(program)
}

const run = (page: Page) => page.getByRole('button', { name: 'Run', exact: true }).click()

test.describe('the scratchpad', () => {
  test('runs a program, with questions, and keeps its text', async ({ signIn }) => {
    const amy = await signIn('amy', { path: '/scratchpad', profile: { name: 'Amy' } })
    const output = amy.getByRole('log')
    // The program asks, prints with the answer and ends with a sum. The log shows "Hi Bob, amy"
    // and then 2, as the value of the last expression is shown too; the small letter tells the
    // username from the name Amy.
    await write(amy, '#name = readline("Who?") <: `Hi {name}, {USER_USERNAME}` (1 + 1)')
    await run(amy)
    await amy.getByRole('dialog').getByRole('textbox').fill('Bob')
    await amy.getByRole('button', { name: 'OK' }).click()
    await expect(output).toHaveText(/Hi Bob, amy\s*2/)

    await write(amy, '<: "so far" nothing')
    await run(amy)
    await expect(amy.getByRole('dialog').filter({ hasText: 'No such variable \'nothing\'' })).toBeVisible()
    await amy.getByRole('button', { name: 'Got it!' }).click()
    // A plain string has to match the whole log. What was printed before the error stays, and the
    // lines of the run before are gone.
    await expect(output).toHaveText('so far')

    await write(amy, '<: (')
    await run(amy)
    // The dialog before may still be on its way out.
    await expect(amy.getByRole('dialog', { name: 'Syntax error :(' })).toBeVisible()
    await amy.reload()
    // A program that can't even be parsed is kept all the same.
    await expect(amy.getByRole('textbox', { name: 'Scratchpad' })).toHaveText('<: (')
  })

  test('stays usable while programs run without end, and ends them when it is left', async ({ signIn }) => {
    const amy = await signIn('amy')
    // The way through the menu stays inside the running client. Going back later leaves the
    // scratchpad without loading the page anew, so the programs have to be ended by the client
    // itself.
    await amy.getByRole('button', { name: 'Pruffo at home' }).click()
    await amy.getByRole('menuitem', { name: 'Help' }).hover()
    await amy.getByRole('menuitem', { name: 'Scratchpad' }).click()
    // Three things go on at once: a timer that counts up n and saves it, a loop of a million
    // million rounds, and an open dialog. The dialog and the lines of the loop can both appear
    // only if the loop gives way to the rest.
    await write(amy, `
      $n <- 0
      Async:interval(1 @() { n <- (n + 1) Ov:save("n" n) })
      Async:timeout(1 @() { ~ 1000000000000 { <: "again" } })
      Ov:dialog("Wait" "for me")`)
    await run(amy)
    const dialog = amy.getByRole('dialog')
    await expect(dialog).toContainText('for me')
    await expect(amy.getByRole('log')).toContainText('again')

    await amy.goBack()
    await expect(dialog).toBeHidden()
    await expect(amy.getByRole('log')).toBeHidden()
    // The saved n shows whether the interval is still alive, even when its page is no longer on
    // show.
    const count = () => amy.evaluate(() => localStorage.getItem('lumiscript:scratchpad:n'))
    const last = await count()
    await amy.goForward()
    await write(amy, '<: "new"')
    await run(amy)
    await expect(amy.getByRole('log')).toHaveText(/new/)
    // Leaving, returning and running another program gave the interval plenty of time. An
    // unchanged n means that it ended when the page was left.
    expect(await count()).toBe(last)
  })

  test('stops a program that never ends, and shows the last that it says', async ({ signIn }) => {
    const amy = await signIn('amy', { path: '/scratchpad' })
    const stop = amy.getByRole('button', { name: 'Stop' })
    const output = amy.getByRole('log')
    // The first program is busy all the time. The second has reached its end and lives on only
    // through its timer, and Stop has to work for it just the same.
    for (const program of ['~ 1000000000000 { <: "again" }', 'Async:interval(1 @() { <: "again" }) 0']) {
      await write(amy, program)
      await run(amy)
      await expect(output).toContainText('Only the last 300 lines are shown')
      await stop.click()
      await expect(stop).toHaveCount(0)
      await write(amy, '<: "new"')
      await run(amy)
      // The log has to begin with the new line: a stopped program that still wrote would put
      // "again" before it.
      await expect(output).toHaveText(/^new/)
      await expect(stop).toHaveCount(0)
    }
    // A last timer that ends by itself ends the program.
    await write(amy, 'Async:timeout(1 @() { Async:timeout(1 @() { <: "late" }) })')
    // The outer timer starts the inner one, so the program isn't over when the first has run. Stop
    // may go away only after "late" has been printed.
    await run(amy)
    await expect(output).toContainText('late')
    await expect(stop).toHaveCount(0)
  })

  test('has a program for each window', async ({ signIn }) => {
    const amy = await signIn('amy', { path: '/scratchpad' })
    // A page of the same context shares the storage with the first, as another window of the same
    // browser does.
    const second = await amy.context().newPage()
    await second.goto('/scratchpad')
    await write(amy, '"first"')
    await write(second, '"second"')
    for (const [page, program] of [[amy, '"first"'], [second, '"second"']] as const) {
      await page.reload()
      await expect(page.getByRole('textbox', { name: 'Scratchpad' })).toHaveText(program)
    }
    // What a closed window has left isn't lost.
    await second.close()
    const third = await amy.context().newPage()
    await third.goto('/scratchpad')
    // The third window takes over the text of the one that was closed, and not that of the first,
    // which is still open and in use.
    await expect(third.getByRole('textbox', { name: 'Scratchpad' })).toHaveText('"second"')
  })

  test('leaves the client room for its settings', async ({ signIn }) => {
    const amy = await signIn('amy', { path: '/scratchpad' })
    // Ten digits times 10,000 make a text of 100,000 characters, and the loop would save it under
    // a hundred keys. Those ten million characters are more than browsers commonly let a site
    // store.
    await write(amy, '#t = Arr:join(~ 10000 "0123456789") ~ (#i, 100) { Ov:save(`k{i}` t) }')
    await run(amy)
    await expect(amy.getByRole('dialog')).toContainText('There is no room')
    // The limit for programs has to be reached before the browser's own. If they had filled the
    // storage, setItem would throw here and the test would fail.
    await amy.evaluate(() => localStorage.setItem('customCss', 'x'.repeat(100_000)))
  })
})

test.describe('a plugin', () => {
  async function install(page: Page, program: string): Promise<void> {
    await page.goto('/settings/plugin/install')
    await page.getByRole('textbox', { name: 'Code' }).fill(program)
    // Installing loads the page again. The wait is set up before the click so that a quick reload
    // isn't missed, and the empty field afterwards shows the new page.
    const reloaded = page.waitForEvent('load')
    await page.getByRole('button', { name: 'Install', exact: true }).click()
    await reloaded
    await expect(page.getByRole('textbox', { name: 'Code' })).toHaveValue('')
  }

  test('extends menus, rewrites notes, and is gone once it is switched off', async ({ signIn, instance }) => {
    const amy = await signIn('amy')
    instance.addNote({ by: 'amy', text: 'I like tea' })
    // The backticks of the program are escaped, as it stands inside a template string itself. Its
    // braces have no dollar sign and so reach the program as they are.
    await install(amy, `
      ### { name: "Kettle"; version: 2; author: "Bob"; config: { drink: { type: "string" label: "Drink" default: "coffee" } } }
      Plugin:register_note_view_interruptor(@(note) { note.text <- Str:replace(note.text "tea" Plugin:config.drink) note })
      Plugin:register_note_post_interruptor(@(body) { body.text <- \`{body.text}!\` body })
      Plugin:register_note_action("Brew" @(note) { Ov:dialog("Brewing" note.text) })
      Plugin:register_post_form_action("Greet" @(form update) { update("text" \`Hello {form.text}\`) })`)
    // The others know nothing of it.
    await install(amy, '### { name: "Broken"; version: 1; author: "Eve" } Plugin:register_note_view_interruptor(@(note) { { user: _, id: 1 } }) Plugin:register_note_post_interruptor(@() { nothing }) nothing')

    await amy.goto('/')
    const note = amy.getByRole('article').filter({ hasText: 'I like' })
    await expect(note).toContainText('I like coffee')
    await note.getByRole('button', { name: 'More' }).click()
    await amy.getByRole('menuitem', { name: 'Brew' }).click()
    await expect(amy.getByRole('dialog')).toContainText('I like')
    await amy.getByRole('button', { name: 'Got it!' }).click()

    await amy.keyboard.press('n')
    const form = amy.getByRole('dialog')
    await form.getByRole('textbox').first().fill('world')
    await form.getByRole('button', { name: 'Plugins' }).click()
    // The action works on what stands in the form: "world" becomes "Hello world" and can still be
    // edited before it is sent.
    await amy.getByRole('menuitem', { name: 'Greet' }).click()
    await expect(form.getByRole('textbox').first()).toHaveValue('Hello world')
    // Nobody hears of a lost answer where the note has got there as the plugin has made it.
    instance.lose('notes/create')
    await form.getByRole('textbox').first().press('Control+Enter')
    await expect(form).toHaveCount(0)
    // The exclamation mark is added on the way out and doesn't show in the form. One entry means
    // that the lost answer didn't lead to a second note.
    expect(instance.requests.filter(({ endpoint }) => endpoint === 'notes/create').map(({ body }) => body.text)).toEqual(['Hello world!'])

    await amy.goto('/settings/plugin')
    const reloaded = amy.waitForEvent('load')
    await amy.getByRole('region', { name: 'Kettle' }).getByRole('switch').press('Enter')
    await reloaded
    await amy.goto('/')
    // The locator looks for the note anew on each page. The old text is back because the plugin
    // changed only the view of it.
    await expect(note).toContainText('I like tea')
  })

  test('acts for whoever has allowed it to, and only for them', async ({ signIn, instance }) => {
    const amy = await signIn('amy', { path: '/settings/plugin/install' })
    await amy.getByRole('textbox', { name: 'Code' }).fill('### { name: "Poster"; version: 1; author: "Bob"; permissions: ["write:notes"] } Ov:api("notes/create" {text: "By a plugin"})')
    await amy.getByRole('button', { name: 'Install', exact: true }).click()
    // The rights are asked for before anything is installed. That is why this test doesn't use
    // install, which expects the reload straight after the click.
    await expect(amy.getByRole('dialog')).toContainText('Compose or delete pruffs')
    await amy.getByRole('dialog').getByRole('button', { name: 'OK' }).click()
    // Reads the credential sent along with each new note, which tells whether a person or a plugin
    // has posted.
    const credentials = () => instance.requests.filter(({ endpoint }) => endpoint === 'notes/create').map(({ body }) => (body as { i: string | null }).i)
    await expect.poll(credentials).toHaveLength(1)
    // The plugin posts with a token of its own, limited to what was allowed, and not with Amy's
    // full credential.
    expect(credentials()[0]).not.toBe(instance.signIn('amy')!.credential)
    expect(credentials()[0]).toEqual(expect.any(String))

    // A backup brings it without its rights, and switched off.
    await amy.goto('/settings/plugin')
    await amy.evaluate(() => {
      const [plugin] = JSON.parse(localStorage.getItem('orux:plugins')!)
      // JSON leaves out what is undefined, so tokenUserId is missing afterwards, while token stays
      // as null.
      localStorage.setItem('orux:plugins', JSON.stringify([{ ...plugin, active: false, token: null, tokenUserId: undefined }]))
    })
    await amy.reload()
    const active = amy.getByRole('region', { name: 'Poster' }).getByRole('switch')
    await active.press('Enter')
    // Refusing the rights has to leave the plugin off, and the switch ready for another try.
    await amy.getByRole('dialog').press('Escape')
    await expect(active).toBeEnabled()
    await expect(active).not.toBeChecked()
    // The plugin posts whenever it starts, so page loads may have added notes by now. The check
    // below counts one more from here and not a fixed number.
    const before = credentials().length
    await active.press('Enter')
    await amy.getByRole('dialog').getByRole('button', { name: 'OK' }).click()
    await expect.poll(credentials).toHaveLength(before + 1)
    expect(credentials().at(-1)).toEqual(expect.any(String))
  })

  test('rests while others use the device', async ({ signIn, instance }) => {
    const amy = await signIn('amy', { profile: { password: 'a long otter song' } })
    const bob = instance.addUser({ username: 'bob', name: 'Bob', password: 'a long otter song' })
    instance.addNote({ by: 'bob', text: 'I like tea' })
    await install(amy, '### { name: "Kettle"; version: 2; author: "Bob" } Plugin:register_note_view_interruptor(@(note) { note.text <- "I like coffee" note })')
    // Those of earlier versions belong to whoever has them now.
    await amy.evaluate(() => localStorage.setItem('orux:plugins', JSON.stringify(JSON.parse(localStorage.getItem('orux:plugins')!).map((plugin: object) => ({ ...plugin, installerId: undefined })))))
    const visit = async (text: string) => {
      await amy.goto(`/@${bob.user.username}`)
      await expect(amy.getByRole('article')).toContainText(text)
    }
    const signInAs = async (username: string) => {
      await amy.getByRole('button', { name: 'Account' }).click()
      await amy.getByRole('menuitem', { name: 'Sign Out' }).click()
      await amy.getByRole('button', { name: 'Sign In' }).click()
      await amy.getByLabel('Username').fill(username)
      await amy.getByLabel('Password', { exact: true }).fill('a long otter song')
      await amy.keyboard.press('Enter')
      // The avatar shows that the new account is in use. Opening the next page before that could
      // break off the sign in.
      await expect(amy.getByRole('button', { name: 'Account' }).getByAltText(`${username} avatar`)).toBeVisible()
    }

    let starts = 0
    // The listener comes after the installation, so the start that belongs to it isn't counted.
    amy.on('console', message => message.text().startsWith('Plugin installed') && starts++)
    await visit('I like coffee')
    // Each visit is a full load, and for Amy the plugin starts with it once.
    expect(starts).toBe(1)
    await signInAs('bob')
    await visit('I like tea')
    await amy.goto('/settings/plugin')
    await expect(amy.getByRole('main').getByText('Nothing')).toBeVisible()
    // Two pages were loaded as Bob without another start. The plugin is hidden from his list and
    // also doesn't run for him.
    expect(starts).toBe(1)
    await signInAs('amy')
    // It was only resting: Amy gets it back without installing it again.
    await visit('I like coffee')
  })

  test('says what is wrong with it', async ({ signIn }) => {
    const amy = await signIn('amy', { path: '/settings/plugin/install' })
    // The cases are a program that can't be parsed, one that can but has no metadata, and metadata
    // without an author. Object.entries puts keys that look like whole numbers first, so '1' is
    // tried before '('.
    const answers = { '(': 'Syntax error', '1': 'No metadata found', '### { name: "x"; version: 1 }': 'Required property not found' }
    for (const [program, answer] of Object.entries(answers)) {
      await amy.getByRole('textbox', { name: 'Code' }).fill(program)
      await amy.getByRole('button', { name: 'Install', exact: true }).click()
      await expect(amy.getByRole('dialog')).toContainText(answer)
      await amy.getByRole('button', { name: 'Got it!' }).click()
      // The old dialog has to be gone before the next program is tried, or its text could be read
      // as the new answer.
      await expect(amy.getByRole('dialog')).toBeHidden()
    }
  })
})
