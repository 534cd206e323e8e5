/*
 * Drives the client's forms and checks what becomes of text that was typed but not saved: it has
 * to outlast a reload, be merged with what others have saved meanwhile, and be gone once it is
 * discarded or its owner signs out. The tests play the other people from outside the page, by
 * `instance.act` or by writing to `instance.world`, while the form still stands on the values that
 * it loaded earlier. That order matters, since a change made before the form loads would leave
 * nothing to merge. Two tables of cases feed loops that define the tests, so a further form mostly
 * needs a further entry.
 */
import type { Page } from '@playwright/test'
import type { Instance } from '../instance'
import { expect, test } from './fixture'

/**
 * `as const` makes the lists readonly, so both calls spread this first and then give `users`,
 * `keywords` and `excludeKeywords` again as fresh lists.
 */
const antenna = { name: 'Boats', src: 'all', userListId: null, userGroupId: null, users: [], keywords: [['boat']], excludeKeywords: [], withReplies: false, caseSensitive: false, withFile: false, notify: false } as const

test.describe('whoever comes back to half an edit keeps what others have saved since', () => {
  /** `record` gives what is saved, after a change of `others`; each has begun as { name, text }. */
  const cases: [string, {
    /**
     * Runs before amy opens the form. A case without a record of its own gives nothing, and its
     * other functions then ignore the id.
     */
    begin: (instance: Instance) => Promise<{ id: string } | void>
    path: (id: string) => string
    /**
     * The exact label of the field that amy types in. In three cases `change` touches other fields
     * of the record; with the blocked instances both edit the same list, which has to be merged
     * line by line.
     */
    field: string
    change: (instance: Instance, id: string) => Promise<unknown>
    saved: (instance: Instance, id: string) => Promise<unknown>
    /**
     * Compared by `toMatchObject`: a record may have further fields, such as its id, but a list
     * must have exactly these entries.
     */
    expected: Record<string, unknown> | unknown[]
  }][] = [
    ['blocked instances', {
      // `void` drops the value of the assignment, so that the test finds no id here.
      begin: async instance => void (instance.world.meta.blockedHosts = ['old.example']),
      path: () => '/admin/instance-block',
      field: 'Blocked instances',
      // Amy's form holds old.example and mine.example at this point. A save that simply sent her
      // lines would lose theirs.example.
      change: instance => instance.act('bob', 'admin/update-meta', { blockedHosts: ['old.example', 'theirs.example'] }),
      // The order of the merged list is left open, hence the sorting. `sort` works in place, so it
      // gets a copy; otherwise each poll would reorder the instance's own list.
      saved: async instance => [...instance.world.meta.blockedHosts].sort(),
      expected: ['mine.example', 'old.example', 'theirs.example'],
    }],
    ['an announcement', {
      begin: instance => instance.act('bob', 'admin/announcements/create', { title: 'Tee', text: 'At five', imageUrl: null }),
      path: () => '/admin/announcements',
      field: 'Text',
      // Amy's form was loaded with the title Tee. If she saved all its fields as they stand, Tea
      // would turn back into Tee.
      change: (instance, id) => instance.act('bob', 'admin/announcements/update', { id, title: 'Tea', text: 'At five', imageUrl: null }),
      saved: async instance => (await instance.act('bob', 'admin/announcements/list', {}))[0],
      expected: { title: 'Tea', text: 'mine.example' },
    }],
    ['a channel', {
      begin: instance => instance.act('amy', 'channels/create', { name: 'Knots', description: 'All', bannerId: null }),
      path: id => `/channels/${id}/edit`,
      field: 'Description',
      // Amy changes her own channel here, but by the API and past her form, which is then as
      // outdated as after a colleague's change.
      change: (instance, channelId) => instance.act('amy', 'channels/update', { channelId, name: 'Good knots', description: 'All', bannerId: null }),
      saved: (instance, channelId) => instance.act('amy', 'channels/show', { channelId }),
      expected: { name: 'Good knots', description: 'mine.example' },
    }],
    ['an antenna', {
      begin: async (instance) => {
        await instance.act('amy', 'antennas/create', { ...antenna, users: [], keywords: [['boat']], excludeKeywords: [] })
        return (await instance.act('amy', 'antennas/list', {}))[0]!
      },
      path: id => `/my/antennas/${id}`,
      field: 'Keywords to exclude',
      // Name and keywords change, while the field that amy types in is sent as the empty list it
      // was. Her line has to arrive as a nested list, like `keywords`.
      change: (instance, antennaId) => instance.act('amy', 'antennas/update', { ...antenna, antennaId, name: 'Ships', users: [], keywords: [['ship']], excludeKeywords: [] }),
      saved: (instance, antennaId) => instance.act('amy', 'antennas/show', { antennaId }),
      expected: { name: 'Ships', keywords: [['ship']], excludeKeywords: [['mine.example']] },
    }],
  ]
  for (const [what, { begin, path, field, change, saved, expected }] of cases) {
    // The edit takes two ways to the save: out of the open form, or out of what was kept over the
    // reload. The second is harder: the page then loads old.example and theirs.example, while the
    // draft says old.example and mine.example. Unless the draft is compared with the list it began
    // from, theirs.example looks as if amy had deleted it.
    for (const isReloaded of [true, false]) {
      test(`${what}, ${isReloaded ? 'after a reload' : 'with the form still open'}`, async ({ instance, signIn }) => {
        // Amy is added beforehand because `begin` acts as her in some cases. `signIn` then finds
        // her and adds nobody.
        instance.addUser({ username: 'amy', isAdmin: true })
        instance.addUser({ username: 'bob', isAdmin: true })
        const id = (await begin(instance))?.id ?? ''
        const amy = await signIn('amy', { path: path(id) })
        const text = amy.getByLabel(field, { exact: true })
        const old = await text.inputValue()
        // `fill` replaces the whole content, so the list needs its old line in front of the new
        // one. Without it amy would be removing old.example, which is expected to stay.
        await text.fill(what === 'blocked instances' ? `${old}\nmine.example` : 'mine.example')
        await change(instance, id)
        if (isReloaded) {
          await amy.reload()
          // Shows that the draft has been put back. Without waiting for it, the click on Save
          // could come too early.
          await expect(amy.getByText('changes that you haven\'t saved yet')).toBeVisible()
        }
        await amy.getByRole('main').getByRole('button', { name: 'Save', exact: true }).click()
        // The click doesn't wait for the save to reach the instance, so the record is read until
        // it fits.
        await expect.poll(() => saved(instance, id)).toMatchObject(expected)
      })
    }
  }
})

test('a form shows what is saved, whatever was begun in another tab, and a reload leaves a way back to it', async ({ instance, signIn }) => {
  // The switch says the opposite of the stored field: with `disableRegistration` false it is on.
  Object.assign(instance.world.meta, { disableRegistration: false, description: 'By the river' })
  const first = await signIn('amy', { path: '/admin/settings', profile: { isAdmin: true } })
  const openForAll = (page: Page) => page.getByRole('switch', { name: 'Let anybody sign up' })
  const description = (page: Page) => page.getByLabel('Instance description')
  await openForAll(first).press('Space')
  await description(first).fill('oops')
  // Tabs of one context share local storage, but each has a session storage of its own. What the
  // first tab has begun must not show up in this one.
  const second = await first.context().newPage()
  await second.goto('/admin/settings')
  await expect(openForAll(second)).toBeChecked()
  await expect(description(second)).toHaveValue('By the river')
  await second.getByLabel('Instance name').fill('Tea House')
  await second.getByRole('button', { name: 'Save', exact: true }).click()
  // Only the name may have changed. A false `disableRegistration` and the old description show
  // that nothing of the first tab's edit was saved along with it.
  await expect.poll(() => instance.world.meta).toMatchObject({ name: 'Tea House', disableRegistration: false, description: 'By the river' })

  await first.reload()
  // The switch that was pressed before shows the saved value again, while the typed description
  // has come back.
  await expect(openForAll(first)).toBeChecked()
  await expect(description(first)).toHaveValue('oops')
  await first.getByRole('button', { name: 'Back to what is saved' }).click()
  await first.getByRole('dialog').getByRole('button', { name: 'OK' }).click()
  await expect(description(first)).toHaveValue('By the river')
  await expect(first.getByText('changes that you haven\'t saved yet')).toBeHidden()

  // A new edit, so that signing out has something to delete and asks first.
  await description(first).fill('oops')
  await first.getByRole('button', { name: 'Account' }).click()
  await first.getByRole('menuitem', { name: 'Sign Out' }).click()
  await first.getByRole('dialog').filter({ hasText: 'will be deleted' }).getByRole('button', { name: 'OK' }).click()
  await expect(first.getByRole('button', { name: 'Sign Up' })).toBeVisible()
  // Whoever uses this tab next must not find the text. `evaluate` looks a single time, so the
  // button for visitors has to be awaited before.
  expect(await first.evaluate(() => JSON.stringify(sessionStorage))).not.toContain('oops')
})

test('where others have changed the same text, people are asked whose they want', async ({ instance, signIn }) => {
  instance.world.meta.description = 'By the river'
  const amy = await signIn('amy', { path: '/admin/settings', profile: { isAdmin: true } })
  const description = amy.getByLabel('Instance description')
  // Both rounds start alike: By the river was loaded, Mine is typed and Theirs is saved meanwhile.
  // With three different values nothing can be merged, so the answer decides: No keeps Theirs, Yes
  // saves Mine.
  for (const [answer, saved] of [['No', 'Theirs'], ['Yes', 'Mine']] as const) {
    await description.fill('Mine')
    instance.world.meta.description = 'Theirs'
    await amy.getByRole('button', { name: 'Save', exact: true }).click()
    const question = amy.getByRole('dialog').filter({ hasText: 'saved elsewhere' })
    // Escape and Back prove nothing before the question is there. Neither may close it, since the
    // answer is clicked in it afterwards.
    await question.waitFor()
    // Nobody gives up their own text by accident.
    await amy.keyboard.press('Escape')
    await amy.goBack()
    await question.getByRole('button', { name: answer }).click()
    // This dialog follows the answer. The next line looks at the description a single time, so it
    // has to wait for it.
    await amy.getByRole('dialog', { name: 'OK' }).waitFor()
    expect(instance.world.meta.description).toBe(saved)
    await expect(description).toHaveValue(saved)
    // Restores the start for the next round. The reload is part of it, for the form would
    // otherwise still stand on the value saved in this round.
    instance.world.meta.description = 'By the river'
    await amy.reload()
  }
})

test('an announcement that a colleague removes while it\'s changed becomes a new one', async ({ instance, signIn }) => {
  instance.addUser({ username: 'bob', isAdmin: true })
  const { id } = (await instance.act('bob', 'admin/announcements/create', { title: 'Tea', text: 'At five', imageUrl: null }))!
  const page = await signIn('amy', { path: '/admin/announcements', profile: { isAdmin: true } })
  await page.getByLabel('Text').fill('At four')
  await instance.act('bob', 'admin/announcements/delete', { id })
  await page.getByRole('main').getByRole('button', { name: 'Save', exact: true }).click()
  await page.getByRole('dialog').getByRole('button', { name: 'Got it!' }).click()
  // Amy only touched the text, yet the title must be there too: an announcement made anew needs
  // all the fields of the form, not just the changed one.
  expect(await instance.act('bob', 'admin/announcements/list', {})).toMatchObject([{ title: 'Tea', text: 'At four' }])
  // The form has to go on with the new announcement, not show it beside the removed one.
  await expect(page.getByLabel('Text')).toHaveCount(1)
  await expect(page.getByLabel('Text')).toHaveValue('At four')
})

test('what was typed for one service doesn\'t stand in the panel of another', async ({ signIn }) => {
  const page = await signIn('amy', { path: '/admin/integrations', profile: { isAdmin: true } })
  // `place` counts the Enable switches on the page from 0. With GitHub's panel already open,
  // Discord's switch is the second, hence 1.
  const open = async (service: string, place = 0) => {
    await page.getByRole('button', { name: service }).click()
    await page.getByRole('switch', { name: 'Enable' }).nth(place).press('Space')
  }
  const ids = page.getByRole('textbox', { name: 'Client ID' })
  await open('GitHub')
  await ids.fill('for GitHub')
  await page.reload()
  await open('GitHub')
  await open('Discord', 1)
  await expect(ids.first()).toHaveValue('for GitHub')
  // Both fields have the same label, so a draft that was kept by page and label alone would put
  // GitHub's text here as well.
  await expect(ids.last()).toHaveValue('')
})

test('an announcement that another administrator has changed back is shown so', async ({ instance, signIn }) => {
  const page = await signIn('amy', { profile: { isAdmin: true } })
  const record = { title: 'Tea', text: 'At five', imageUrl: null }
  // Amy joins the instance by signing in, so she can act only after that. The page therefore opens
  // the announcements later.
  const { id } = (await instance.act('amy', 'admin/announcements/create', record))!
  await page.goto('/admin/announcements')
  await page.getByLabel('Text').fill('At six')
  await page.getByRole('button', { name: 'Save', exact: true }).click()
  await page.getByRole('dialog').getByRole('button', { name: 'Got it!' }).click()
  await page.getByRole('link', { name: 'Ads' }).click()
  // The server now holds the very text from which the edit began. If At six were still kept as a
  // draft, it would fit that text again and pass for an unsaved change.
  await instance.act('amy', 'admin/announcements/update', { ...record, id })
  await page.goBack()
  await expect(page.getByLabel('Text')).toHaveValue('At five')
})

test('a new announcement is only kept once something stands in it', async ({ signIn }) => {
  const page = await signIn('amy', { path: '/admin/announcements', profile: { isAdmin: true } })
  const titles = page.getByLabel('Title')
  const add = page.getByRole('button', { name: 'Add' })
  await add.click()
  await titles.fill('Tea')
  await add.click()
  await expect(titles).toHaveCount(2)
  await page.reload()
  // Also shows that the empty second entry is gone, as `toHaveValue` fails when two fields match.
  await expect(titles).toHaveValue('Tea')
  await titles.fill('')
  await page.reload()
  await expect(page.getByText('Nothing')).toBeVisible()
  // No question has to be answered this time, unlike in the test of the settings: with the title
  // emptied, nothing is left to lose.
  await page.getByRole('button', { name: 'Account' }).click()
  await page.getByRole('menuitem', { name: 'Sign Out' }).click()
  await expect(page.getByRole('button', { name: 'Sign Up' })).toBeVisible()
})

test.describe('a reload leaves what was begun', () => {
  // Title, path, what is begun there, and what must be seen after the reload.
  const cases: [string, string, (page: Page) => Promise<unknown>, (page: Page) => Promise<unknown>][] = [
    ['muted words, though they were searched for', '/settings/word-mute', async (page) => {
      await page.getByRole('textbox', { name: 'Words to mute' }).first().fill('politics')
      // The same word is used elsewhere, which must not end the draft. All the ways between the
      // pages are full loads.
      await page.goto('/search?q=politics')
      await page.getByText('No pruffs').waitFor()
      await page.goto('/settings/word-mute')
    }, page => expect(page.getByRole('textbox', { name: 'Words to mute' }).first()).toHaveValue('politics')],
    ['a plugin, though it was tried out', '/settings/plugin/install', async (page) => {
      await page.getByLabel('Code').fill('<: "a plugin"')
      await page.goto('/scratchpad')
      // For a moment both pages hold the same program. Replacing this one by 1 must leave the
      // plugin's draft alone.
      await page.getByRole('textbox', { name: 'Scratchpad' }).fill('<: "a plugin"')
      await page.getByRole('textbox', { name: 'Scratchpad' }).fill('1')
      await page.goto('/settings/plugin/install')
    }, page => expect(page.getByLabel('Code')).toHaveValue('<: "a plugin"')],
    ['the colours of a theme', '/theme-editor', async (page) => {
      await page.getByRole('button', { name: '#34c9a9' }).click()
    }, page => expect(page.getByRole('button', { name: '#34c9a9' })).toHaveAttribute('aria-pressed', 'true')],
    ['a new webhook', '/settings/webhook/new', page => page.getByLabel('URL').fill('https://hook.example'), page => expect(page.getByLabel('URL')).toHaveValue('https://hook.example')],
    ['muted instances', '/settings/instance-mute', page => page.getByRole('textbox', { name: 'Instances to mute' }).fill('far.example'), page => expect(page.getByRole('textbox', { name: 'Instances to mute' })).toHaveValue('far.example')],
    ['items of the navigation bar', '/settings/navbar', page => page.getByRole('textbox', { name: 'Navigation bar' }).fill('search'), page => expect(page.getByRole('textbox', { name: 'Navigation bar' })).toHaveValue('search')],
    ['custom CSS', '/settings/custom-css', page => page.getByLabel('CSS').fill('a { color: red }'), page => expect(page.getByLabel('CSS')).toHaveValue('a { color: red }')],
    ['who gets a mass mail', '/admin/mass-email', page => page.getByRole('switch', { name: 'Select' }).first().press('Space'), page => expect(page.getByRole('switch', { name: 'Select' }).first()).toBeChecked()],
  ]
  for (const [what, path, begin, isThere] of cases) {
    test(what, async ({ signIn }) => {
      const page = await signIn('amy', { path, profile: { isAdmin: true } })
      await begin(page)
      await page.reload()
      await isThere(page)
    })
  }
})

test('a second scratchpad begins with a copy of the program, and leaves the first alone', async ({ signIn }) => {
  const page = await signIn('amy', { path: '/scratchpad' })
  const program = (page: Page) => page.getByRole('textbox', { name: 'Scratchpad' })
  await program(page).fill('a long program')
  // Lets the page do what it does when it is left, while the tab stays open with its program.
  await page.evaluate(() => dispatchEvent(new Event('pagehide')))
  const second = await page.context().newPage()
  await second.goto('/scratchpad')
  await expect(program(second)).toHaveText('a long program')
  // The empty text comes first: a scratchpad that was cleared must not fetch the copy again when
  // it is reloaded.
  for (const text of ['', '1']) {
    await program(second).fill(text)
    await second.reload()
    await expect(program(second)).toHaveText(text)
  }
  // With `runBeforeUnload` the page may react to being closed, which a plain `close` skips. This
  // tab leaves with 1, and the first must still keep its own program.
  await second.close({ runBeforeUnload: true })
  await page.reload()
  await expect(program(page)).toHaveText('a long program')
  const third = await page.context().newPage()
  await page.close({ runBeforeUnload: true })
  // Loaded only after the first tab was told to close, so the program has to come from what was
  // kept: that of the first tab, not the 1 of the second.
  await third.goto('/scratchpad')
  await expect(program(third)).toHaveText('a long program')
})

test('whoever has filled in a field on a Page leaves it, reloads and signs out without a question', async ({ instance, signIn }) => {
  const page = await signIn('amy')
  await instance.act('amy', 'pages/create', { title: 'A Page', name: 'page', summary: null, font: 'sans-serif', script: '', hideTitleWhenPinned: false, alignCenter: false, isPublic: true, variables: [], eyeCatchingImageId: null, content: [{ id: '1', type: 'textInput', name: 'said', text: 'Words' }] })
  await page.goto('/@amy/pages/page')
  let questions = 0
  // A dialog with a listener blocks the page until it is answered. Accepting lets the test go on
  // to the count at its end, and the number handed over only matters to a prompt.
  page.on('dialog', question => void question.accept(String(questions++)))
  await page.getByLabel('Words').fill('otters')
  await page.reload()
  // Filled in again, so that signing out is tried with a touched field too.
  await page.getByLabel('Words').fill('otters')
  await page.getByRole('button', { name: 'Account' }).click()
  await page.getByRole('menuitem', { name: 'Sign Out' }).click()
  await expect(page.getByRole('button', { name: 'Sign Up' })).toBeVisible()
  expect(questions).toBe(0)
})
