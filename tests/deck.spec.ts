/*
 * Drives the deck, a row of columns kept with the account, in wide windows and on phones: filling
 * it, sharing it between devices, moving columns, switching profiles, and keeping the place where
 * people read. Most tests call `keepDeck` first, which writes a finished deck to amy's registry,
 * and then sign in with the deck layout stored, so that the app loads those columns when it
 * starts. Columns are found by their accessible names, and their order in the document is compared
 * with a list. Where it matters what the app asked of the server, tests look through the
 * instance's recorded requests.
 */
import type { Page } from '@playwright/test'
import type { Instance } from '../instance'
import type { Deck, DeckColumn } from '@/settings/deckStore'
import { drag } from './finger'
import { expect, test } from './fixture'

test.use({ viewport: { width: 1280, height: 800 } })

/**
 * Spread into the options of `signIn`. Without `hasTouch` Playwright refuses `tap`.
 */
const phone = { viewport: { width: 375, height: 700 }, hasTouch: true, isMobile: true }

const column = (page: Page, name: string) => page.getByRole('region', { name, exact: true })
/**
 * Names come in document order, so stacked columns follow one another from top to bottom. It reads
 * what is there at this moment without waiting, which is why callers poll it.
 */
const columnNames = (page: Page) => page.getByRole('region').evaluateAll(columns => columns.map(({ ariaLabel }) => ariaLabel))

const inDeck = { stored: { ui: 'deck' } }

const main: DeckColumn = { id: 'm', type: 'main', name: 'Main', width: 400 }
/**
 * The id serves as the name too, so `columnOf('a')` is found as region 'a'. `fields` comes last
 * and can replace any of the defaults.
 */
const columnOf = (id: string, fields: Partial<DeckColumn> = {}): DeckColumn => ({ id, type: 'direct', name: id, width: 330, ...fields })

/** Keeps a deck with the account, for whoever chooses that layout. */
async function keepDeck(instance: Instance, columns: DeckColumn[], layout = columns.map(({ id }) => [id])) {
  // amy has to exist before the next call acts in her name, and so before `signIn` as well.
  instance.addUser({ username: 'amy' })
  // Each inner array of the layout is one place in the row. By default every column gets its own,
  // [['a'], ['b']], while [['a', 'b']] stacks the two.
  const value: Deck = { columns, layout }
  await instance.act('amy', 'i/registry/set', { scope: ['client', 'deck', 'profiles'], key: 'default', value })
}

test('people choose the deck, fill it, and find it on their other devices', async ({ signIn }) => {
  const page = await signIn('amy', { path: '/settings/general' })
  await page.getByRole('radiogroup', { name: 'Change the layout' }).getByRole('radio', { name: 'Deck' }).press('Space')
  await page.getByRole('button', { name: 'OK' }).click()
  // No column shows the page yet.
  await page.getByRole('dialog').filter({ hasText: 'Settings' }).getByRole('button', { name: 'Close' }).click()

  // A dialog that is still closing would be found along with the next one, and a locator that
  // matches two elements fails.
  const gone = () => expect(page.getByRole('dialog')).toHaveCount(0)
  const add = async (type: string, source?: string) => {
    await gone()
    // An empty deck may show several buttons of this name. Once there are columns one is left, and
    // the click further down does without `last`.
    await page.getByRole('button', { name: 'Add column' }).last().click()
    const choice = page.getByRole('dialog').getByRole('combobox')
    await choice.selectOption(type)
    await page.getByRole('button', { name: 'OK' }).click()
    // Of the types added here, just the timeline asks a second question, about its source.
    if (!source)
      return
    const question = page.getByRole('dialog', { name: 'Timeline' })
    await question.getByRole('combobox').selectOption(source)
    await question.getByRole('button', { name: 'OK' }).press('Enter')
  }
  await add('Notifications')
  await add('Timeline', 'Local')
  await add('Widgets')
  await expect(column(page, 'Notifications')).toContainText('No notifications')
  await expect(column(page, 'Timeline')).toContainText('No pruffs')

  // Whoever doesn't say what a timeline shows doesn't want it.
  await gone()
  await page.getByRole('button', { name: 'Add column' }).click()
  await page.getByRole('dialog').getByRole('combobox').selectOption('Timeline')
  await page.getByRole('button', { name: 'OK' }).click()
  await page.getByRole('dialog', { name: 'Timeline' }).getByRole('button', { name: 'Cancel' }).click()
  const all = ['Notifications', 'Timeline', 'Widgets']
  await expect.poll(() => columnNames(page)).toEqual(all)

  await page.reload()
  await expect.poll(() => columnNames(page)).toEqual(all)
  // This device has nothing stored but the layout's name, so its columns must come from the
  // account.
  const elsewhere = await signIn('amy', { ...phone, ...inDeck })
  await expect.poll(() => columnNames(elsewhere)).toEqual(all)
  // A column counts as seen when nine tenths of it are in view, which leaves room for edges and
  // rounding.
  await expect(column(elsewhere, all[0]!)).toBeInViewport({ ratio: 0.9 })
})

test('what two devices do to the same deck stays on both', async ({ instance, signIn }) => {
  await keepDeck(instance, [columnOf('a'), columnOf('b')])
  const [here, there] = [await signIn('amy', inDeck), await signIn('amy', inDeck)]
  // Neither page is reloaded, so a change made on one has to reach the other by itself.
  const both = (names: string[]) => Promise.all([here, there].map(page => expect.poll(() => columnNames(page)).toEqual(names)))
  const add = async (page: Page, type: string) => {
    await page.getByRole('button', { name: 'Add column' }).click()
    await page.getByRole('dialog').getByRole('combobox').selectOption(type)
    await page.getByRole('button', { name: 'OK' }).click()
  }
  const remove = async (page: Page, name: string) => {
    await column(page, name).getByRole('button', { name: 'Settings' }).click()
    await page.getByRole('menuitem', { name: 'Delete' }).click()
  }
  await both(['a', 'b'])
  await add(there, 'Widgets')
  await both(['a', 'b', 'Widgets'])
  await remove(here, 'Widgets')
  await both(['a', 'b'])
  await add(there, 'Mentions')
  await both(['a', 'b', 'Mentions'])

  // One of them is on a train.
  await there.context().setOffline(true)
  // Comes after going offline: both devices lose their connection, but only the one that is still
  // online can open a new one.
  instance.dropSockets()
  await add(there, 'Direct pruffs')
  // The column has to appear at once, without an answer from the server.
  await expect(column(there, 'Direct pruffs')).toBeVisible()
  await remove(here, 'a')
  await expect.poll(() => columnNames(here)).toEqual(['b', 'Mentions'])
  await there.context().setOffline(false)
  // Both started from a, b, Mentions. One device added 'Direct pruffs', the other removed a, and
  // the result holds both changes. If the later save simply replaced the deck, either a would come
  // back or the new column would be lost.
  await both(['b', 'Mentions', 'Direct pruffs'])
})

test('columns are moved with the mouse and by their menu, and no other one is loaded anew', async ({ instance, signIn }) => {
  await keepDeck(instance, ['a', 'b', 'c', 'd'].map(id => columnOf(id)))
  const page = await signIn('amy', inDeck)
  // Entries are clicked in the order given, so 'Move...' opens the inner menu in which the next
  // one is found. The menu has to be gone before the following step looks for another.
  const press = async (name: string, ...entries: string[]) => {
    await column(page, name).getByRole('button', { name: 'Settings' }).click()
    for (const entry of entries)
      await page.getByRole('menuitem', { name: entry }).click()
    await expect(page.getByRole('menu')).toHaveCount(0)
  }
  // All four columns have loaded by now, which is the count that the requests are compared with
  // below.
  await expect(page.getByText('No pruffs')).toHaveCount(4)

  // Dropping swaps the two: a, b, c, d becomes c, b, a, d. Had a been inserted beside c instead, b
  // would come first. The many steps give the page a series of moves to follow.
  await column(page, 'a').locator('header').dragTo(column(page, 'c'), { steps: 30 })
  await expect.poll(() => columnNames(page)).toEqual(['c', 'b', 'a', 'd'])
  await press('c', 'Move...', 'Swap with the right column')
  await expect.poll(() => columnNames(page)).toEqual(['b', 'c', 'a', 'd'])
  // Now a lies beneath c in one place, [b], [c, a], [d]. The order of names is the same as before,
  // so the stack shows only in the next step, which has an upper column to swap with: [b], [a, c],
  // [d].
  await press('a', 'Stack with the left column')
  await press('a', 'Move...', 'Swap with the above column')
  await expect.poll(() => columnNames(page)).toEqual(['b', 'a', 'c', 'd'])

  const toggle = column(page, 'c').getByRole('button', { name: 'c', exact: true })
  await toggle.click()
  await expect(column(page, 'c').getByText('No pruffs')).toBeHidden()
  // c is folded while it shares its place with a. Left alone there, it has to unfold by itself.
  await press('a', 'Delete')
  await expect(column(page, 'c').getByText('No pruffs')).toBeVisible()

  await press('c', 'Column settings')
  await page.getByRole('textbox', { name: 'Name' }).fill('Letters')
  await page.getByRole('spinbutton', { name: 'Width' }).fill('')
  await page.getByRole('dialog').getByRole('button', { name: 'OK' }).click()
  // An emptied width must not be taken for 0: the column keeps the 330 that `columnOf` gave it.
  expect((await column(page, 'Letters').boundingBox())!.width).toBe(330)
  // These columns load from this endpoint, once each, so 4 columns make 4 requests. A column built
  // anew by a move, a stack or a deletion would add a fifth. It is checked before the reload,
  // which loads the remaining ones again.
  expect(instance.requests.filter(({ endpoint }) => endpoint === 'notes/mentions')).toHaveLength(4)
  await page.reload()
  await expect.poll(() => columnNames(page)).toEqual(['b', 'Letters', 'd'])
})

test('the main column keeps the place on every page, and notes that come meanwhile don\'t move it', async ({ instance, signIn }) => {
  await keepDeck(instance, [main, columnOf('h', { type: 'tl', tl: 'local', name: 'Local' })])
  instance.addUser({ username: 'bob' })
  // Enough notes to make the column scroll by 500 pixels.
  for (let i = 1; i <= 20; i++)
    instance.addNote({ by: 'bob', text: `note ${i}` })
  const page = await signIn('amy', inDeck)
  const body = page.getByRole('main')
  // How far the column is from where it was left. Anything under 2 passes, which allows for
  // rounding.
  const distance = () => body.evaluate(body => Math.abs(body.scrollTop - 500))

  // By default every page has its own window.
  await page.getByRole('link', { name: 'Notifications' }).click()
  await page.getByRole('dialog').getByRole('button', { name: 'Close' }).click()
  await page.getByRole('toolbar').getByRole('button', { name: 'Settings' }).click()
  // Turns the windows off, so that the link further down opens its page in the main column and
  // changes the address.
  await page.getByRole('switch', { name: 'Open in window' }).press('Space')
  await page.getByRole('dialog').getByRole('link', { name: 'Settings' }).click()
  await expect(page.getByRole('dialog')).toContainText('Basic settings')
  await page.getByRole('dialog').getByRole('button', { name: 'Close' }).click()

  await expect(body.getByText('note 20', { exact: true })).toBeVisible()
  await body.evaluate(body => body.scroll(0, 500))
  // The place must be reached before leaving, as it is what Back should restore.
  await expect.poll(distance).toBeLessThan(2)
  await page.getByRole('link', { name: 'Notifications' }).click()
  await expect(page).toHaveURL('/my/notifications')
  // The main column's region is named after the page it shows: Notifications here, Timeline at
  // home.
  await expect(column(page, 'Notifications')).toContainText('No notifications')
  instance.addNote({ by: 'bob', text: 'fresh' })
  // Proves that the note has arrived while the main column shows something else. Otherwise its
  // absence after Back would say nothing.
  await expect(column(page, 'Local')).toContainText('fresh')
  await page.goBack()
  await expect.poll(distance).toBeLessThan(2)
  await expect(body.getByText('fresh', { exact: true })).toHaveCount(0)

  // The wheel moves what lies under it, or else the row.
  await page.setViewportSize({ width: 700, height: 600 })
  // The header has nothing to scroll, so turning the wheel there moves the row sideways and leaves
  // the notes in place.
  await column(page, 'Timeline').locator('header').first().hover()
  await page.mouse.wheel(0, 200)
  await expect.poll(() => page.locator('[data-takes-swipes]').evaluate(row => row.scrollLeft)).toBeGreaterThan(0)
  await expect.poll(distance).toBeLessThan(2)
})

for (const alwaysShowMainColumn of [true, false]) {
  test(`on a phone people stand at the column that they were reading, after a reload and after Back, ${alwaysShowMainColumn ? 'beside' : 'without'} the home page`, async ({ instance, signIn }) => {
    await keepDeck(instance, [main, columnOf('a'), columnOf('b', { type: 'tl', tl: 'local' }), columnOf('c')])
    instance.addNote({ by: 'amy', text: 'In the third column' })
    // The deck's settings are stored under a key that contains the user's id, so the id is needed
    // before signing in.
    const { id } = await instance.act('amy', 'i', {})
    const page = await signIn('amy', { ...phone, stored: { ...inDeck.stored, [`panvex::deck::${id}`]: { navWindow: false, alwaysShowMainColumn } } })
    const isRead = (name: string) => expect(column(page, name)).toBeInViewport({ ratio: 0.9 })
    await expect(column(page, 'c')).toBeAttached()
    // One swipe goes one column further. With the home page the row starts at main, and b is two
    // swipes away; without it the row starts at a, and one is enough.
    for (const name of alwaysShowMainColumn ? ['a', 'b'] : ['b']) {
      await drag(page, { x: 300, y: 400 }, { x: 50, y: 400 })
      await isRead(name)
    }
    await column(page, 'b').getByRole('article').getByRole('link', { name: /now|ago/ }).tap()
    await expect(page).toHaveURL(/pruffs/)
    // The note opens in the main column even where that one isn't shown otherwise, and the row has
    // to move there.
    await expect(page.getByRole('main')).toBeInViewport({ ratio: 0.9 })
    await page.goBack()
    await isRead('b')
    await page.reload()
    // A reload must not start again from the first column.
    await isRead('b')
  })
}

test('a page stays in a window where no column could show it', async ({ instance, signIn }) => {
  await keepDeck(instance, [columnOf('a')])
  const page = await signIn('amy', inDeck)
  await page.getByRole('link', { name: 'Notifications' }).click()
  const pageWindow = page.getByRole('dialog').filter({ hasText: 'No notifications' })
  // This deck has no main column that could take the page, so the window must stay, and the
  // address must not change.
  await pageWindow.getByRole('button', { name: 'Show in page' }).click()
  await expect(page.getByRole('dialog')).toHaveCount(1)
  await expect(pageWindow).toBeVisible()
  await expect(page).toHaveURL('/')
})

test('a deck that can\'t be loaded is left alone until it can', async ({ instance, signIn }) => {
  await keepDeck(instance, [columnOf('a')])
  instance.fail('i/registry/get', { message: 'Too much to do', code: 'BUSY', id: 'x' })
  const page = await signIn('amy', inDeck)
  await expect(page.getByRole('alert')).toContainText('An error has occurred')
  // The failure was meant for one request: the second attempt gets the deck.
  await page.getByRole('button', { name: 'Retry' }).click()
  await expect(column(page, 'a')).toBeVisible()
  await expect(page.getByRole('alert')).toBeHidden()
  // Saving before the deck is known could replace the kept one with an empty one. What `keepDeck`
  // wrote through `act` isn't among these requests, so an entry here would come from the app.
  expect(instance.requests.filter(({ endpoint }) => endpoint === 'i/registry/set')).toEqual([])
})

test('profiles keep different decks, each with what was last done to it', async ({ instance, signIn }) => {
  await keepDeck(instance, [columnOf('a')])
  const page = await signIn('amy', inDeck)
  // The button's label goes on with the profile's name, so only its beginning is matched. The
  // anchor leaves out 'Delete profile'.
  const openProfiles = () => page.getByRole('button', { name: /^Profile/ }).click()
  await column(page, 'a').getByRole('button', { name: 'Settings' }).click()
  // The new profile is made right after this, so the deletion has to be kept for 'default'
  // although amy leaves it at once.
  await page.getByRole('menuitem', { name: 'Delete' }).click()
  await openProfiles()
  await page.getByRole('menuitem', { name: 'New profile' }).click()
  // The asterisks must come out as typed, in the button and in the question before deleting, and
  // not turn into emphasis.
  await page.getByRole('textbox').fill('*work*')
  await page.getByRole('button', { name: 'OK' }).click()

  await expect(page.getByRole('button', { name: 'Profile: *work*' })).toBeVisible()
  await page.getByRole('button', { name: 'Add column' }).first().click()
  await page.getByRole('dialog').getByRole('combobox').selectOption('Mentions')
  await page.getByRole('button', { name: 'OK' }).click()
  await expect(column(page, 'Mentions')).toBeVisible()
  await openProfiles()
  await page.getByRole('menuitem', { name: 'default' }).click()
  // An empty deck shows this text, so column a has stayed deleted, and Mentions hasn't slipped
  // into this profile.
  await expect(page.getByText('Create the perfect interface')).toBeVisible()

  await openProfiles()
  await page.getByRole('menuitem', { name: '*work*' }).click()
  await expect(column(page, 'Mentions')).toBeVisible()
  await page.getByRole('button', { name: 'Delete profile' }).click()
  await expect(page.getByText('want to delete "*work*"')).toBeVisible()
  await page.getByRole('button', { name: 'OK' }).click()
  // Deleting the open profile leads back to 'default', which is still as empty as it was left.
  await expect(page.getByRole('button', { name: 'Profile: default' })).toBeVisible()
  await expect(page.getByText('Create the perfect interface')).toBeVisible()
})

test('on a phone a swipe moves the columns, and neither the page in them nor the history', async ({ instance, signIn }) => {
  await keepDeck(instance, [main, columnOf('a'), columnOf('b')])
  const page = await signIn('amy', { ...phone, ...inDeck })
  const timelines = page.getByRole('main').getByRole('tab')
  await expect(timelines.first()).toHaveAttribute('aria-selected', 'true')
  // Gives the history one more entry, so that a swipe taken for Back would show in the address:
  // `/?later` would become `/`.
  await page.evaluate(() => history.pushState({}, '', '/?later'))

  // A negative `by` moves the finger to the left and brings the next column; a positive one goes
  // back.
  const swipe = (from: number, by: number) => drag(page, { x: from, y: 400 }, { x: from + by, y: 400 })
  // What isn't there yet can't hold the row.
  await expect(column(page, 'b')).toBeAttached()
  await swipe(300, -250)
  await expect(column(page, 'a')).toBeInViewport({ ratio: 0.9 })
  // Starts 30 pixels from the left edge, where a swipe to the right is easily taken for Back.
  await swipe(30, 300)
  await expect(page.getByRole('main')).toBeInViewport({ ratio: 0.9 })
  // The main column has tabs of its own, and swiping across it mustn't switch them.
  await expect(timelines.first()).toHaveAttribute('aria-selected', 'true')
  await expect(page).toHaveURL('/?later')

  // Whoever goes to a page sees it, however far its column is.
  await swipe(300, -250)
  await expect(column(page, 'a')).toBeInViewport({ ratio: 0.9 })
  await page.getByRole('button', { name: 'Home' }).tap()
  await expect(page.getByRole('main')).toBeInViewport({ ratio: 0.9 })
})

test('a column under another one stays where it is read, however much comes in', async ({ instance, signIn }) => {
  // Both ids are in one inner array, so the columns are stacked. They show the same timeline, so
  // new notes come into both.
  await keepDeck(instance, ['above', 'below'].map(id => columnOf(id, { type: 'tl', tl: 'local' })), [['above', 'below']])
  // The count is part of the text, so that 'Note 5 of 11.' can't be mistaken for a note of the
  // second batch.
  const post = (count: number) => Array.from({ length: count }, (_, index) => instance.addNote({ by: 'amy', text: `Note ${index + 1} of ${count}.` }))
  post(11)
  const page = await signIn('amy', inDeck)
  const read = column(page, 'below').getByText('Note 5 of 11.')
  await read.evaluate(note => note.scrollIntoView({ block: 'center' }))
  // Measured once, before anything new comes in; the last line compares with it.
  const { y } = (await read.boundingBox())!
  post(30)
  // New notes go in above the one being read, out of view, so being attached is all that can be
  // asked of them.
  await expect(column(page, 'below').getByText('Note 29 of 30.')).toBeAttached()
  // With 0 digits `closeTo` allows a difference of less than half a pixel.
  await expect.poll(() => read.boundingBox()).toMatchObject({ y: expect.closeTo(y, 0) })
})
