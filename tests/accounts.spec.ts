/*
 * Drives pages against a server that runs within the test process, and checks whom the browser is
 * signed in as after sign-ins, switches, sign-outs and failures. The current account is the entry
 * account in local storage; further ones are seeded as accounts, by hand or through signIn. A test
 * sets instance.fail or instance.hold before the step that sends the request, and reads
 * instance.requests to see what was sent. The outcome is read from the page: the avatar in the
 * Account button tells who is signed in, and Sign Up means that nobody is.
 */
import type { Page } from '@playwright/test'
import { startInstance } from '../instance'
import { expect, test } from './fixture'
import { kept } from './kept'

const openAccountMenu = (page: Page) => page.getByRole('button', { name: 'Account' }).click()

test('after signing out no window is signed in, and the browser keeps no credential, nor what was begun', async ({ instance, signIn }) => {
  const amy = await signIn('amy')
  const credential: string = await amy.evaluate(() => JSON.parse(localStorage.getItem('account')!).token)
  // Puts a second copy of the credential into a cookie, so that there is more than local storage
  // to clear.
  await amy.context().addCookies([{ name: 'token', value: credential, url: instance.url }])
  const second = await amy.context().newPage()
  await second.goto('/channels/new')
  await second.getByLabel('Name').fill('Half a thought')
  // The window stays open, so the event that goes with leaving a page is sent by hand, as the cue
  // to store what was begun.
  await second.evaluate(() => dispatchEvent(new Event('pagehide')))

  await openAccountMenu(amy)
  await amy.getByRole('menuitem', { name: 'Sign Out' }).click()
  // This is the one sign-out here that has to answer a question first; in the other tests nobody
  // has begun a text.
  await amy.getByRole('dialog').filter({ hasText: 'will be deleted' }).getByRole('button', { name: 'OK' }).click()
  for (const page of [amy, second])
    await expect(page.getByRole('button', { name: 'Sign Up' })).toBeVisible()
  // This looks once and doesn't retry, so it comes after both windows have shown Sign Up. Earlier,
  // the clearing could still be under way.
  for (const text of [credential, 'Half a thought'])
    expect(await kept(amy)).not.toContain(text)
})

test('whoever\'s session has ended elsewhere signs in again, and goes on writing', async ({ instance, signIn }) => {
  const amy = await signIn('amy', { profile: { password: 'a long otter song' } })
  await amy.getByRole('button', { name: 'Pruff', exact: true }).click()
  // A locator is looked up anew at each use, so this one also finds the form that opens after the
  // reload.
  const form = amy.getByRole('dialog').getByRole('textbox').first()
  await form.fill('Half a thought')
  // No window has heard of it.
  instance.world.db.credentials.deleteWhere(() => true)
  await amy.reload()
  await expect(amy.getByText('This sign-in is no longer valid')).toBeVisible()
  await amy.getByLabel('Password', { exact: true }).fill('a long otter song')
  await amy.keyboard.press('Enter')
  await expect(amy.getByText('This sign-in is no longer valid')).toBeHidden()
  await amy.getByRole('button', { name: 'Pruff', exact: true }).click()
  await expect(form).toHaveValue('Half a thought')
})

test('a page that Back brings as it was left belongs to whoever is signed in now', async ({ signIn }) => {
  const amy = await signIn('amy')
  await expect(amy.getByRole('heading', { name: 'Timeline' })).toBeVisible()
  await amy.evaluate(() => {
    // Storage events go to other windows only, so this one learns nothing from the removal itself.
    // It has to look again on pageshow, where persisted marks a page that was restored whole.
    localStorage.removeItem('account')
    // Here no browser keeps whole pages.
    dispatchEvent(new PageTransitionEvent('pageshow', { persisted: true }))
  })
  await expect(amy.getByRole('button', { name: 'Sign Up' })).toBeVisible()
})

test('somebody who was suspended is told so, and signed out', async ({ instance, signIn }) => {
  const amy = await signIn('amy')
  // A refusal is spent on one request. Without this wait, the first load could still be about to
  // ask for i, and would use up what is meant for the reload.
  await expect.poll(() => instance.requests.some(({ endpoint }) => endpoint === 'i')).toBe(true)
  instance.fail('i', { id: 'a8c724b3-6e9c-4b46-b1a8-bc3ed6258370', status: 403 })
  await amy.reload()
  await expect(amy.getByText('This account is suspended')).toBeVisible()
  await amy.getByRole('button', { name: 'Got it!' }).click()
  await expect(amy.getByRole('button', { name: 'Sign Up' })).toBeVisible()
})

test('people switch between their accounts, and signing out leads to the next one', async ({ instance, signIn }) => {
  const bob = instance.addUser({ username: 'bob', name: 'Bob' })
  const amy = await signIn('amy')
  // The client moves the list that it finds there to its own store.
  await expect.poll(() => amy.evaluate(() => localStorage.getItem('accounts'))).toBeNull()
  // Written only once the key is empty, or the client's own move could still take this entry away.
  // The reload that follows lets the client find the list as it starts.
  await amy.evaluate(account => localStorage.setItem('accounts', JSON.stringify([account])), {
    id: bob.user.id,
    token: bob.credential,
    instanceUrl: instance.url,
  })
  await amy.reload()
  const account = amy.getByRole('button', { name: 'Account' })

  await openAccountMenu(amy)
  await amy.getByRole('menuitem', { name: 'Bob' }).click()
  await expect(account.getByAltText('bob avatar')).toBeVisible()
  await openAccountMenu(amy)
  await amy.getByRole('menuitem', { name: 'Sign Out' }).click()
  // Nothing here stored amy by hand: switching to bob has to put her among the accounts, or
  // signing him out would end at Sign Up.
  await expect(account.getByAltText('amy avatar')).toBeVisible()
})

test('a window that has become another account\'s says so when somebody looks at it', async ({ instance, signIn }) => {
  const bob = instance.addUser({ username: 'bob' })
  const amy = await signIn('amy')
  await expect(amy.getByRole('heading', { name: 'Timeline' })).toBeVisible()
  // Does what another window would do on switching. The current account is a whole user record
  // with its token, whereas entries of accounts get by with three fields.
  await amy.evaluate(account => localStorage.setItem('account', JSON.stringify(account)), { ...bob.user, token: bob.credential, instanceUrl: instance.url })
  // Here each window thinks that it's in front.
  await amy.addInitScript(() => document.hasFocus = () => false)
  // Both loads show bob while nobody looks. The second makes sure that a load which no one saw
  // doesn't count as having given the notice.
  for (let loads = 0; loads < 2; loads++) {
    await amy.reload()
    await expect(amy.getByRole('button', { name: 'Account' }).getByAltText('bob avatar')).toBeVisible()
  }
  const notice = amy.getByText('You are signed in as @bob')
  // An absence passes at once, so it says something only because each round has waited for the
  // avatar: the client had already settled on bob.
  await expect(notice).toHaveCount(0)
  await amy.evaluate(() => {
    document.hasFocus = () => true
    window.dispatchEvent(new Event('focus'))
  })
  await expect(notice.first()).toBeVisible()
})

test('without a network people stay who they are, and go on', async ({ instance, signIn }) => {
  const bob = instance.addUser({ username: 'bob', name: 'Bob' })
  const amy = await signIn('amy', { stored: { accounts: [{ id: bob.user.id, token: bob.credential, instanceUrl: instance.url }] } })
  await openAccountMenu(amy)
  const entry = amy.getByRole('menuitem', { name: 'Bob' })
  await entry.waitFor()
  // By then the client has what people open soon.
  await amy.waitForLoadState('networkidle')
  await amy.context().setOffline(true)
  await entry.click()
  // The switch fails, and closing the notice leaves amy in place. Her form then opens with the
  // network still off, so what it needs must have been fetched before.
  await amy.getByRole('button', { name: 'Got it!' }).click()
  await amy.getByRole('button', { name: 'Pruff', exact: true }).click()
  await expect(amy.getByRole('dialog').getByRole('textbox').first()).toBeFocused()
})

test('somebody adds an account that they have, and stays who they are', async ({ instance, signIn }) => {
  instance.addUser({ username: 'bob', name: 'Bob', password: 'a long otter song' })
  const amy = await signIn('amy')
  await openAccountMenu(amy)
  await amy.getByRole('menuitem', { name: 'Add account' }).hover()
  await amy.getByRole('menuitem', { name: 'Existing account' }).click()
  await amy.getByLabel('Username').fill('bob')
  await amy.getByLabel('Password', { exact: true }).fill('a long otter song')
  await amy.keyboard.press('Enter')
  await amy.getByRole('dialog', { name: 'OK' }).waitFor()

  await openAccountMenu(amy)
  await expect(amy.getByRole('menuitem', { name: 'Bob' })).toBeVisible()
  await expect(amy.getByRole('button', { name: 'Account' }).getByAltText('amy avatar')).toBeVisible()
})

test('who signs out is signed out everywhere, and so is the next account when the server doesn\'t let it in', async ({ instance, signIn }) => {
  const bob = instance.addUser({ username: 'bob', name: 'Bob' })
  const amy = await signIn('amy', { stored: { accounts: [{ id: bob.user.id, token: bob.credential, instanceUrl: instance.url }] } })
  const second = await amy.context().newPage()
  await second.goto('/')
  await expect(second.getByRole('heading', { name: 'Timeline' })).toBeVisible()
  // Two windows, so two requests for i, one from each load. Both have to be in before the 502 is
  // set, or a late one would use it up and bob would be let in.
  await expect.poll(() => instance.requests.filter(({ endpoint }) => endpoint === 'i').length).toBe(2)
  instance.fail('i', { status: 502 })

  await openAccountMenu(amy)
  await amy.getByRole('menuitem', { name: 'Sign Out' }).click()
  await expect(amy.getByText('Could not fetch account information')).toBeVisible()
  await amy.getByRole('button', { name: 'Got it!' }).click()
  for (const page of [amy, second])
    await expect(page.getByRole('button', { name: 'Sign Up' })).toBeVisible()
  expect(await kept(amy)).not.toContain(bob.credential)
})

test('an account whose credential has expired asks for its password, and stands in nobody\'s way', async ({ instance, signIn }) => {
  const bob = instance.addUser({ username: 'bob', name: 'Bob', password: 'a long otter song' })
  const cleo = instance.addUser({ username: 'cleo', name: 'Cleo' })
  // The order matters: bob stands first with a credential that doesn't work, so signing amy out
  // has to pass over him and arrive at cleo.
  const amy = await signIn('amy', { stored: { accounts: [
    { id: bob.user.id, token: 'expired', instanceUrl: instance.url },
    { id: cleo.user.id, token: cleo.credential, instanceUrl: instance.url },
  ] } })
  const account = amy.getByRole('button', { name: 'Account' })
  await openAccountMenu(amy)
  await amy.getByRole('menuitem', { name: 'Sign Out' }).click()
  await expect(account.getByAltText('cleo avatar')).toBeVisible()

  await openAccountMenu(amy)
  await amy.getByRole('menuitem', { name: 'Bob' }).click()
  await expect(amy.getByLabel('Username')).toHaveValue('bob')
  // Known at once: some need no password.
  await expect(amy.getByRole('dialog').getByAltText('bob avatar')).toBeVisible()
  await amy.getByLabel('Password', { exact: true }).fill('a long otter song')
  await amy.keyboard.press('Enter')
  await expect(account.getByAltText('bob avatar')).toBeVisible()

  // A server that is silent keeps nobody signed in.
  instance.hold('i')
  await openAccountMenu(amy)
  await amy.getByRole('menuitem', { name: 'Sign Out' }).click()
  // Nothing ever releases the held i, so this notice appears only if the client gives up waiting
  // by itself, although cleo's credential is still good.
  await amy.getByRole('button', { name: 'Got it!' }).click()
  await expect(amy.getByRole('button', { name: 'Sign Up' })).toBeVisible()
})

test('somebody signs in though the browser\'s database is silent, and reads in words why not', async ({ instance, visit }) => {
  instance.addUser({ username: 'bob', password: 'a long otter song' })
  const page = await visit()
  // The object returned here never fires success or error, so whoever waits for the database waits
  // for ever. Init scripts run from the next load on, hence the reload.
  await page.addInitScript(() => IDBFactory.prototype.open = () => ({}) as IDBOpenDBRequest)
  await page.reload()
  await page.getByRole('button', { name: 'Sign In' }).first().click()
  await page.getByLabel('Username').fill(' bob ')
  await page.getByLabel('Password', { exact: true }).fill('a long otter song')
  instance.fail('signin', { message: 'Signing in is closed tonight', code: 'CLOSED', id: 'x1' })
  await page.keyboard.press('Enter')
  await expect(page.getByText('Signing in is closed tonight')).toBeVisible()
  await expect(page.getByText('"code"')).toBeHidden()
  // The first Enter closes the message, the second sends the form as it stands. The refusal is
  // used up by then, so the same name and password get through.
  await page.keyboard.press('Enter')
  await page.getByLabel('Password', { exact: true }).press('Enter')
  await expect(page.getByRole('button', { name: 'Account' }).getByAltText('bob avatar')).toBeVisible()
})

test('a lost connection stops nobody halfway to another account', async ({ instance, signIn }) => {
  const bob = instance.addUser({ username: 'bob' })
  const amy = await signIn('amy', {
    preferences: { serverDisconnectedBehavior: 'reload' },
    stored: { accounts: [{ id: bob.user.id, token: bob.credential, instanceUrl: instance.url }] },
  })
  await openAccountMenu(amy)
  const release = instance.hold('i')
  await amy.getByRole('menuitem', { name: 'Sign Out' }).click()
  await expect.poll(() => instance.requests.some(({ endpoint, body }) => endpoint === 'i' && body.i === bob.credential)).toBe(true)
  const connections = () => instance.frames.filter(({ type, body }) => type === 'connect' && body.channel === 'main').length
  // Counted before the drop, so that a higher number proves that the client came back after the
  // loss, all while the answer about bob is held.
  const before = connections()
  instance.dropSockets()
  await expect.poll(connections).toBeGreaterThan(before)
  release()
  await expect(amy.getByRole('button', { name: 'Account' }).getByAltText('bob avatar')).toBeVisible()
})

test('no server sees the credential of another one', async ({ instance, signIn }) => {
  // Port 0 lets the system pick a free port. This server isn't the fixture's, so the test closes
  // it at its end.
  const other = await startInstance({ port: 0 })
  const bob = other.addUser({ username: 'bob', name: 'Bob' })
  const amy = await signIn('amy', { stored: { accounts: [{ id: bob.user.id, token: bob.credential, instanceUrl: other.url }] } })

  await openAccountMenu(amy)
  await amy.getByRole('menuitem', { name: 'Bob' }).click()
  await expect(amy.getByText('Could not fetch account information')).toBeVisible()
  await expect(amy.getByText(other.url)).toBeVisible()
  await amy.getByRole('button', { name: 'Got it!' }).click()

  await openAccountMenu(amy)
  await amy.getByRole('menuitem', { name: 'Sign Out' }).click()
  await expect(amy.getByRole('button', { name: 'Sign Up' })).toBeVisible()

  expect(other.requests.map(({ endpoint, body }) => [endpoint, body.i])).toEqual(expect.arrayContaining([['users/show', bob.credential]]))
  // This would be true of an empty list, too. The check above demands at least one request with
  // bob's credential, which keeps this one from passing idly.
  expect(other.requests.every(({ body }) => body.i === bob.credential)).toBe(true)
  expect(JSON.stringify(instance.requests)).not.toContain(bob.credential)
  await other.close()
})

test('a sign-in through another service counts also where somebody is signed in', async ({ instance, signIn }) => {
  const amy = await signIn('amy', { path: '/settings/integration' })
  const account = amy.getByRole('button', { name: 'Account' })
  // Linking another service leaves a cookie of the same name.
  await expect.poll(async () => (await amy.context().cookies()).map(({ name }) => name)).toContain('igi')
  // A full load with the cookie in place: it must not be taken for a new sign-in, so amy stays,
  // and the cookie does as well.
  await amy.goto('/')
  await expect(account.getByAltText('amy avatar')).toBeVisible()
  expect((await amy.context().cookies()).map(({ name }) => name)).toContain('igi')
  await amy.goto(`${instance.url}/api/signin/github`)
  await expect(account.getByAltText('github_friend avatar')).toBeVisible()
})

test('whoever has signed out isn\'t brought back by what the settings leave for other services', async ({ instance, signIn }) => {
  const bob = instance.addUser({ username: 'bob' })
  const amy = await signIn('amy', { path: '/settings/integration' })
  await expect.poll(async () => (await amy.context().cookies()).map(({ name }) => name)).toContain('igi')
  // Another window has switched.
  await amy.evaluate(account => localStorage.setItem('account', JSON.stringify(account)), { ...bob.user, token: bob.credential, instanceUrl: instance.url })
  await openAccountMenu(amy)
  // This window still belongs to amy while the store already names bob, so signing her out has to
  // leave him as the current account.
  await amy.getByRole('menuitem', { name: 'Sign Out' }).click()
  await expect(amy.getByRole('button', { name: 'Account' }).getByAltText('bob avatar')).toBeVisible()
  expect((await amy.context().cookies()).map(({ name }) => name)).not.toContain('igi')
})

test('a sign-in through another service stays with the instance that it was for', async ({ instance, visit }) => {
  const other = await startInstance({ port: 0 })
  const page = await visit()
  await expect(page.getByRole('button', { name: 'Sign Up' })).toBeVisible()
  // Browsers share cookies among the ports of a host. While the first client starts, it would take this one for its own.
  await page.goto(`${other.url}/api/signin/github`)
  await expect(page.getByRole('heading', { name: 'Timeline' })).toBeVisible()
  // Another port is another origin with its own local storage, so this is the account at the other
  // server. Back at the first, only the cookies are shared.
  const credential: string = await page.evaluate(() => JSON.parse(localStorage.getItem('account')!).token)
  await page.goto(instance.url)
  await expect(page.getByRole('button', { name: 'Sign Up' })).toBeVisible()
  expect(JSON.stringify(instance.requests)).not.toContain(credential)
  await other.close()
})

test('a browser gets the pushes of those who are signed in there', async ({ instance, signIn }) => {
  // This is base64url for the bytes 251 and 255, which subscribe compares below. It's set before
  // amy's window loads and asks for it.
  instance.world.meta.swPublickey = '-_8'
  const others = ['bob', 'cleo'].map(username => instance.addUser({ username }))
  const amy = await signIn('amy', { stored: { accounts: others.map(({ user: { id }, credential: token }) => ({ id, token, instanceUrl: instance.url })) } })
  // No push service can be reached from here.
  let subscriptions = 0
  let present = 0
  // Null asks, true subscribes, false drops. Subscribing again keeps number 1; once it's dropped,
  // present is 0, and the next subscription becomes number 2, so its endpoint tells it from the
  // first.
  await amy.exposeFunction('push', (wanted: boolean | null) => present = wanted === null ? present : wanted ? present || ++subscriptions : 0)
  await amy.addInitScript(() => {
    const { push } = globalThis as unknown as { push: (wanted: boolean | null) => Promise<number> }
    const subscription = (number: number) => number
      ? {
          endpoint: `https://push.example/${number}`,
          // The last byte is the length of the key's name: auth gives 251, 255, 4, in base64 +/8E,
          // and p256dh gives 251, 255, 6, which is +/8G.
          getKey: (name: string) => Uint8Array.of(251, 255, name.length).buffer,
          unsubscribe: () => push(false),
        } as unknown as PushSubscription
      : null
    PushManager.prototype.getSubscription = () => push(null).then(subscription)
    PushManager.prototype.subscribe = async ({ userVisibleOnly, applicationServerKey } = {}) =>
      subscription(await push(userVisibleOnly! && String(applicationServerKey) === '251,255'))!
  })
  await amy.reload()
  const registered = (number: number) => instance.requests
    .filter(({ endpoint, body }) => endpoint === 'sw/register' && body.endpoint === `https://push.example/${number}`)
    .map(({ body }) => body)
  const credentials = others.map(({ credential }) => credential)
  // The arrays have to agree in length and order: amy, bob, cleo, and none of them registered
  // twice.
  await expect.poll(() => registered(1)).toMatchObject([{ auth: '+/8E', publickey: '+/8G' }, ...credentials.map(i => ({ i }))])

  await openAccountMenu(amy)
  await amy.getByRole('menuitem', { name: 'Sign Out' }).click()
  await expect.poll(() => registered(2)).toMatchObject(credentials.map(i => ({ i })))
  await amy.goto('/settings/accounts')
  // Bob is the current account by now, so the list holds cleo alone and the button needs no
  // filter. Without her, subscription 3 is registered for bob only.
  await amy.getByRole('main').getByRole('listitem').getByRole('button').click()
  await amy.getByRole('menuitem', { name: 'Delete' }).click()
  await expect.poll(() => registered(3)).toMatchObject([{ i: credentials[0] }])
  expect(instance.requests.filter(({ endpoint }) => endpoint.startsWith('firebase/')), 'what only phones send').toEqual([])
})

test('acting on a pushed notification leads to it, as the account that it was for', async ({ instance, signIn }) => {
  const bob = instance.addUser({ username: 'bob' })
  const amy = await signIn('amy', { stored: { accounts: [{ id: bob.user.id, token: bob.credential, instanceUrl: instance.url }] } })
  await expect(amy.getByRole('heading', { name: 'Timeline' })).toBeVisible()
  const order = (loginId: string, url: string) => amy.evaluate(data =>
    navigator.serviceWorker.dispatchEvent(new MessageEvent('message', { data: { type: 'order', order: 'push', ...data } })), { loginId, url })
  const { id } = await amy.evaluate(() => JSON.parse(localStorage.getItem('account')!))

  // An address that begins with two slashes leads to another host. It has to be passed over, so
  // that the next order decides.
  await order(id, '//evil.example/x')
  await order(id, '/my/favorites')
  await expect(amy).toHaveURL('/my/favorites')
  // No stored account has this id. Both orders name the same path, so bob's avatar shows which one
  // was followed.
  await order('nobody', '/my/notifications')
  await order(bob.user.id, '/my/notifications')
  await expect(amy.getByRole('button', { name: 'Account' }).getByAltText('bob avatar')).toBeVisible()
})

test('a second account is made once, however often signing in to it fails', async ({ instance, signIn }) => {
  const password = 'a long otter song'
  instance.addUser({ username: 'taken' })
  const amy = await signIn('amy', { profile: { password } })
  await openAccountMenu(amy)
  await amy.getByRole('menuitem', { name: 'Add account' }).hover()
  await amy.getByRole('menuitem', { name: 'Make alt account' }).click()
  const submit = async (username: string, password: string, answer: string) => {
    await amy.getByRole('textbox', { name: 'Username' }).fill(username)
    await amy.getByLabel('Current password').fill(password)
    await amy.keyboard.press('Enter')
    const alert = amy.getByRole('dialog').filter({ hasText: answer }).last()
    await alert.getByRole('button', { name: 'Got it!' }).click()
  }
  await submit('amys_other', 'wrong', 'Incorrect password.')
  await submit('taken', password, 'This username is already taken.')
  // The account gets made, and only signing in to it is refused. The form then offers Sign In,
  // which must not make it again: one such person exists at the end.
  instance.fail('signin', { message: 'Not now' })
  await submit('amys_other', password, 'Not now')
  await amy.getByRole('button', { name: 'Sign In' }).click()
  await expect(amy.getByRole('button', { name: 'Account' }).getByAltText('amys_other avatar')).toBeVisible()
  expect(instance.world.db.people.filter(({ username }) => username === 'amys_other')).toHaveLength(1)
})

test('stored accounts are listed, switched to and removed, also those that no server here knows', async ({ instance, signIn }) => {
  const bob = instance.addUser({ username: 'bob', name: 'Bob', password: 'a long otter song' })
  const elsewhere = { id: 'cleo-elsewhere', token: 'of another server', instanceUrl: 'https://other.example' }
  instance.fail('users/show')
  const amy = await signIn('amy', {
    path: '/settings/accounts',
    stored: { accounts: [elsewhere, { id: bob.user.id, token: 'expired', instanceUrl: instance.url }] },
  })
  await amy.getByRole('button', { name: 'Retry' }).click()
  const entries = amy.getByRole('main').getByRole('listitem')
  // The stored order was the other way round. Bob, whom this server knows, comes first with his
  // names; the other entry has just its id and host.
  await expect(entries).toHaveText([/Bob.*@bob/, /cleo-elsewhere.*other\.example/])

  await entries.last().getByRole('button').click()
  await expect(amy.getByRole('menuitem')).toHaveText(['Delete'])
  await amy.getByRole('menuitem', { name: 'Delete' }).click()
  await expect(entries).toHaveCount(1)
  expect(await kept(amy)).not.toContain(elsewhere.token)
  expect(JSON.stringify(instance.requests)).not.toContain(elsewhere.id)

  await entries.getByRole('button').click()
  await amy.getByRole('menuitem', { name: 'Switch' }).click()
  await amy.getByLabel('Password', { exact: true }).fill('a long otter song')
  await amy.keyboard.press('Enter')
  await expect(amy.getByRole('button', { name: 'Account' }).getByAltText('bob avatar')).toBeVisible()
})
