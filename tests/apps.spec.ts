/*
 * Follows apps as they ask for access to an account: by tokens made by hand, by sessions of
 * registered and unregistered apps, and by OAuth 2. The tests press through the pages as a user
 * would, then compare the address the browser ends on, or the requests the instance has recorded,
 * with what the app should get. Answers to app.example are caught in the browser, and a
 * javascript: address as the callback leaves a mark on the window if it ever runs. Later tests
 * bring the questions up in frames, through presses that nobody meant, and after a sign-in by an
 * outside service.
 */
import type { Page } from '@playwright/test'
import { expect, test } from './fixture'
import { kept } from './kept'

// A dialog before may still be on its way out.
const press = (page: Page, name: string) => page.getByRole('button', { name, exact: true }).last().click()
/**
 * The last one is the newest, as one before may still be closing.
 */
const dialog = (page: Page) => page.getByRole('dialog').last()

/** Apps live elsewhere: their pages say that they were reached. */
async function openApps(page: Page) {
  // Answers each request of this page to that host, so a redirect ends on a page that loads and
  // whose address can be read.
  await page.route('https://app.example/**', route => route.fulfill({ contentType: 'text/html', body: 'Back in the app' }))
}

/** Whether a script of an address has run in the client's name. */
const hasRun = (page: Page) => page.evaluate(() => 'hasRun' in window)
/**
 * Thanks to `void` the address yields no value, so the browser stays on the page and the mark can
 * still be read.
 */
const script = 'javascript:void(window.hasRun=1)'

test('a token does what its rights say, and nothing after it was revoked', async ({ instance, signIn }) => {
  const amy = await signIn('amy', { path: '/settings/api' })
  instance.fail('orauth/gen-token', { message: 'Not now' })
  await press(amy, 'Generate access token')
  await dialog(amy).getByRole('textbox', { name: 'Name' }).fill('My_little_bot')
  await dialog(amy).getByText('Compose or delete pruffs').click()
  await press(amy, 'OK')
  await expect(dialog(amy)).toContainText('Not now')
  await press(amy, 'Got it!')
  // What was chosen is still there.
  await press(amy, 'Generate access token')
  await expect(dialog(amy).getByRole('textbox', { name: 'Name' })).toHaveValue('My_little_bot')
  await press(amy, 'OK')

  await expect(dialog(amy)).toContainText('Token')
  // The token is the first run of 32 hexadecimal digits in the dialog's text.
  const token = /[0-9a-f]{32}/.exec((await dialog(amy).textContent())!)![0]
  // Escape and a press beside the dialog are common ways to close one; neither may take the token
  // away before it was copied.
  await amy.keyboard.press('Escape')
  await amy.mouse.click(5, 5)
  await expect(dialog(amy)).toContainText(token)
  await press(amy, 'Copy: Token')
  await expect(amy.getByText('Copied to clipboard').first()).toBeVisible()
  await press(amy, 'Got it!')
  await expect(dialog(amy)).toBeHidden()
  // Checked after the dialog has gone, so that what is found would be a copy left behind.
  expect(await kept(amy)).not.toContain(token)

  await amy.getByRole('link', { name: 'API console' }).click()
  const params = amy.getByRole('textbox', { name: 'Params' })
  const response = amy.getByRole('textbox', { name: 'Response' })
  async function send(endpoint: string, text: string) {
    await amy.getByRole('combobox', { name: 'Endpoint' }).fill(endpoint)
    // Choosing an endpoint fills in its params, which would overwrite text typed too early. From
    // the second call on the old text may already begin with a brace, so it takes the wait for a
    // quiet network as well.
    await expect(params).toHaveValue(/^\{/)
    await amy.waitForLoadState('networkidle')
    await params.fill(text)
    await press(amy, 'Send')
  }
  // The `i` in the params decides who acts: with the token a note can be written, but the endpoint
  // 'i' is denied, though amy herself is signed in. Keys without quotes are accepted.
  await send('notes/create', `{ i: '${token}', text: 'Hello from a bot' }`)
  await expect(response).toHaveValue(/Hello from a bot/)
  await send('i', `{ i: '${token}' }`)
  await expect(response).toHaveValue(/PERMISSION_DENIED/)
  // A list can be parsed, but it isn't a set of named params, so the console itself must object.
  await send('i', '[1]')
  await expect(response).toHaveValue(/must stand in braces/)

  // Wherever people look for what may act for them.
  await amy.goto('/settings/authorized-apps')
  await expect(amy.getByText('There\'s nothing to see here')).toHaveCount(0)
  await press(amy, 'Delete: My_little_bot')
  await expect(amy.getByText('There\'s nothing to see here')).toBeVisible()
  await amy.goto('/api-console')
  await send('notes/create', `{ i: '${token}', text: 'Once more' }`)
  // After its deletion the token isn't known at all, hence another error than the missing right
  // before.
  await expect(response).toHaveValue(/WRONG_CREDENTIAL/)
})

test('a developer registers an app, reads its secret, and deletes it', async ({ instance, signIn }) => {
  const amy = await signIn('amy', { path: '/settings/api' })
  const main = amy.getByRole('main')
  await expect(main.getByText('No applications')).toBeVisible()
  // The asterisks would turn bold if the name were read as markup; the question before deletion
  // must show them as typed.
  await main.getByRole('textbox', { name: 'Name' }).fill('**Otter**')
  await main.getByRole('textbox', { name: 'Description' }).fill('Counts otters')
  await press(amy, 'Create')
  await expect(dialog(amy)).toContainText('At least one redirect URI')
  await press(amy, 'Got it!')
  await press(amy, 'Add redirect URI')
  await main.getByRole('textbox', { name: 'Redirect URI #1' }).fill('https://app.example/return')
  await main.getByText('View your account information').click()
  instance.fail('app/create', { message: 'Not now' })
  await press(amy, 'Create')
  await expect(dialog(amy)).toContainText('Not now')
  await press(amy, 'Got it!')
  await press(amy, 'Create')
  // The example request carries the values encoded: ':' becomes %3A and '/' becomes %2F, so
  // 'read:account' stands as 'read%3Aaccount'.
  await expect(dialog(amy)).toContainText('redirect_uri=https%3A%2F%2Fapp.example%2Freturn&response_type=code&scope=read%3Aaccount')
  await press(amy, 'Close')
  // The form is emptied only by success; after the refusal above the same values could be sent
  // again.
  await expect(main.getByRole('textbox', { name: 'Name' })).toHaveValue('')
  await expect(main.getByText('Secret:')).toBeVisible()
  await press(amy, 'Delete: **Otter**')
  await expect(dialog(amy)).toContainText('"**Otter**"')
  await press(amy, 'OK')
  await expect(main.getByText('No applications')).toBeVisible()
})

/**
 * What the registered apps have in common; the tests add the addresses and the kind of sign-in.
 * `as const` keeps the right a literal instead of any string.
 */
const draft = { name: 'Otter', description: 'Counts otters', permission: ['read:account' as const] }

test('a registered app is let in by its session, refused, and shut out again', async ({ instance, signIn }) => {
  instance.addUser({ username: 'dev' })
  // The app belongs to dev, so amy meets it as somebody else's.
  const register = (address: string) => instance.act('dev', 'app/create', { ...draft, redirectUris: [address], oauth2: false })
  const app = await register('https://app.example/return?a=b')
  const amy = await signIn('amy')
  await openApps(amy)

  await amy.goto(`/auth/${instance.addAuthSession(app.id)}`)
  await expect(amy.getByText('View your account information')).toBeVisible()
  // The refusal is shown in the client. The same session isn't used again: accepting starts with a
  // new one.
  await press(amy, 'Cancel')
  await expect(amy.getByText('Access denied')).toBeVisible()

  const token = instance.addAuthSession(app.id)
  instance.fail('auth/accept', { message: 'Not now' })
  await amy.goto(`/auth/${token}`)
  await press(amy, 'Accept')
  await expect(dialog(amy)).toContainText('Not now')
  await press(amy, 'Got it!')
  await press(amy, 'Accept')
  // This way of signing in appends '?token=' as it is, even to an address that already has a
  // query.
  await expect(amy).toHaveURL(`https://app.example/return?a=b?token=${token}`)

  // It's known now, and isn't asked about again.
  const next = instance.addAuthSession(app.id)
  await amy.goto(`${instance.url}/auth/${next}`)
  await expect(amy).toHaveURL(new RegExp(next))
  await expect(amy.getByText('Back in the app')).toBeVisible()

  await amy.goto(`${instance.url}/settings/authorized-apps`)
  // Works on the app as a whole, so the sessions used above don't matter here.
  await press(amy, 'Revoke: Otter')
  await press(amy, 'OK')
  await expect(amy.getByText('There\'s nothing to see here')).toBeVisible()

  // The callback of this app is a script. Accepting still counts, but the client must stay where
  // it is and tell people to go back themselves.
  await amy.goto(`/auth/${instance.addAuthSession((await register(script)).id)}`)
  await press(amy, 'Accept')
  const isAllowed = () => expect(amy.getByText('Please go back to the application')).toBeVisible()
  await isAllowed()
  expect(await hasRun(amy)).toBe(false)

  // Whoever looks at the page again doesn't let it in once more.
  const asked = () => instance.requests.filter(({ endpoint }) => endpoint.startsWith('auth/')).length
  const before = asked()
  // Leaving within the client and going back draws the page anew without loading the document
  // again.
  await amy.getByRole('navigation').getByRole('link', { name: 'Notifications' }).click()
  await expect(amy).toHaveTitle(/Notifications/)
  await amy.goBack()
  await isAllowed()
  // A request sent by the page on its return would have left before this one, so once the ping is
  // answered it would be in the count.
  await amy.evaluate(() => fetch('/api/ping', { method: 'POST', body: '{}' }))
  expect(asked()).toBe(before)
})

test('an unregistered app gets back its own session, never a token', async ({ instance, signIn }) => {
  const amy = await signIn('amy')
  await openApps(amy)
  // The list of rights holds a gap, an unknown right and a repeated one.
  // 'write:notes,,fly:away,write:notes' has to arrive as ['write:notes', 'fly:away'], with the
  // unknown one named to the user.
  const open = (callback: string) => amy.goto(`${instance.url}/orauth/s1?${new URLSearchParams({ callback, name: '<b>Otter</b>', permission: 'write:notes,,fly:away,write:notes' })}`)
  const granted = () => instance.requests.filter(({ endpoint }) => endpoint === 'orauth/gen-token').map(({ body }) => body.permission)

  await open(script)
  await expect(amy.getByText('<b>Otter</b>', { exact: true })).toBeVisible()
  await expect(amy.getByRole('heading', { name: 'Unknown Permissions' })).toBeVisible()
  await press(amy, 'Cancel')
  await expect(amy.getByText('Access denied')).toBeVisible()
  // Cancelling must not have asked for a token at all.
  expect(granted()).toEqual([])

  await open(script)
  await press(amy, 'Accept')
  await expect(amy.getByText('Please go back to the application')).toBeVisible()
  expect(await hasRun(amy)).toBe(false)
  expect(granted()).toEqual([['write:notes', 'fly:away']])

  await open('https://app.example/return?a=1&b=2')
  await press(amy, 'Accept')
  // The address already has a query, so the session is joined by '&'. The app gets the session it
  // came with, and the token stays out of the address.
  await expect(amy).toHaveURL('https://app.example/return?a=1&b=2&session=s1')
})

test('by OAuth 2 only a registered address hears the answer', async ({ instance, visit, signIn }) => {
  instance.addUser({ username: 'dev' })
  const { id } = await instance.act('dev', 'app/create', { ...draft, redirectUris: ['https://app.example/return', script], oauth2: true })
  // The state holds an '&', which must come back as %26, or the app would read it as two params.
  const address = (redirectUri: string, scope = 'read:account write:notes') =>
    `${instance.url}/oauth/authorize?${new URLSearchParams({ client_id: id, redirect_uri: redirectUri, scope, state: 'a&b' })}`
  const amy = await signIn('amy')
  await openApps(amy)
  const accept = amy.getByRole('button', { name: 'Accept' })

  // Before the server has checked it, nobody is sent there.
  const release = instance.hold('oauth/authorize')
  await amy.goto(address('https://app.example/return'))
  await expect(amy.getByText('Compose or delete pruffs')).toBeVisible()
  await expect(accept).toBeDisabled()
  // Refusing is possible before the check is done, but then the answer stays in the client, as the
  // address isn't confirmed yet.
  await press(amy, 'Cancel')
  await expect(amy.getByRole('heading', { name: 'Access Denied' })).toBeVisible()
  release()

  await amy.goto(address('https://evil.example/'))
  await expect(amy.getByText('The app has not registered this address')).toBeVisible()
  await expect(accept).toBeDisabled()
  await press(amy, 'Cancel')
  await expect(amy.getByRole('heading', { name: 'Access Denied' })).toBeVisible()
  // An address that wasn't registered doesn't even hear of the refusal.
  expect(amy.url()).toContain(instance.url)

  // Being registered isn't enough for a script: it passes the server's check, and still the client
  // must not follow it.
  await amy.goto(address(script))
  await accept.click()
  await expect(amy.getByText('Please go back to the application')).toBeVisible()
  expect(await hasRun(amy)).toBe(false)

  // An empty scope is a valid question: the app is shown, with the note that it asks for no
  // rights.
  await amy.goto(address('https://app.example/return', ''))
  await expect(amy.getByText('Otter', { exact: true })).toBeVisible()
  await expect(amy.getByText('No specific permissions requested')).toBeVisible()
  await press(amy, 'Cancel')
  // Here the address is registered and checked, so the refusal is passed on, together with the
  // state.
  await expect(amy).toHaveURL('https://app.example/return?error=access_denied&state=a%26b')

  await amy.goto(address('https://app.example/return'))
  await accept.click()
  await expect(amy).toHaveURL(/^https:\/\/app\.example\/return\?state=a%26b&code=[0-9a-f]+$/)

  // A visitor signs in first, and finds the same request.
  instance.addUser({ username: 'ben', password: 'otter' })
  const ben = await visit({ path: address('https://app.example/return') })
  await expect(ben.getByRole('main')).toContainText('Otter')
  await expect(ben.getByRole('main').getByRole('button', { name: 'Sign Up' })).toBeVisible()
  await ben.getByRole('textbox', { name: 'Username' }).fill('ben')
  await ben.getByLabel('Password').first().fill('otter')
  await ben.getByRole('main').getByRole('button', { name: 'Sign In' }).click()
  // The button opens only after the server's check, so the request has come through the sign-in
  // with its params whole.
  await expect(ben.getByRole('button', { name: 'Accept' })).toBeEnabled()
})

test('the question says whose account an app asks for and where the answer goes, and its name can\'t pose as a part of that', async ({ instance, signIn }) => {
  const amy = await signIn('amy')
  const sides = amy.getByRole('main').locator('dl')
  const ask = (query: Record<string, string>) => amy.goto(`/orauth/s1?${new URLSearchParams({ permission: 'write:notes', ...query })}`)
  // The name tries to continue the sentence around it, turns the writing direction by U+202E, and
  // runs to 167 characters. The client has to drop the mark and cut the rest: 38 fixed characters
  // and 20 to 30 more are let through, then an ellipsis.
  await ask({ name: `x" to \u202Esee your name only? ${'Press Accept. '.repeat(10)}`, callback: 'https://app.example/return' })
  await expect(sides.locator('strong')).toHaveText(/^x" to see your name only\? Press Accept.{20,30}…$/)
  await expect(sides).toContainText(`@amy@${new URL(instance.url).host}`)
  // Term and value are separate elements, so their texts meet without a space. Of a web address
  // only the host is named.
  await expect(sides).toContainText('The answer goes toapp.example')
  // Without a callback the receiver is unknown, and a scheme that isn't the web's leads to an app
  // on the device.
  for (const [callback, receiver] of [['', 'Unknown'], ['otter://app.example/', 'An app on this device']]) {
    await ask({ callback: callback! })
    await expect(sides).toContainText(`The answer goes to${receiver}`)
  }
})

test.describe('where a server lets the client stand in frames', () => {
  const question = '/orauth/s1?name=Otter&permission=write:notes'

  async function openFrames(page: Page) {
    await page.route('**/orauth/**', async (route) => {
      const response = await route.fetch()
      // Takes out the header by which the server forbids framing and passes on the rest, so that
      // what is tested is the client's own behaviour in a frame.
      const { 'content-security-policy': _, ...headers } = response.headers()
      await route.fulfill({ response, headers })
    })
  }

  test('an app\'s question isn\'t asked there', async ({ signIn }) => {
    const amy = await signIn('amy')
    await openFrames(amy)
    await amy.evaluate((address) => {
      const frame = document.createElement('iframe')
      frame.src = address
      document.body.append(frame)
    }, question)
    const frame = amy.frameLocator('iframe')
    await expect(frame.getByText('in a tab of its own')).toBeVisible()
    // Checked after the hint has appeared, when the page in the frame has made up its mind.
    await expect(frame.getByRole('button', { name: 'Accept' })).toHaveCount(0)
  })

  test('neither a player nor the in-app browser shows the client', async ({ instance, signIn }) => {
    instance.addUser({ username: 'bob' })
    const outside = `${instance.url.replace('localhost', '127.0.0.1')}/sample/player.html`
    // The first address brings the video player, the second the link for the in-app browser.
    const { id } = instance.addNote({ by: 'bob', text: `https://example.com/films/river ${outside}?x` })
    const amy = await signIn('amy', { path: `/notes/${id}` })
    await openFrames(amy)
    // The outside page sends its own frame on to the client's question at once.
    await amy.route('**/sample/player.html*', route => route.fulfill({ contentType: 'text/html', body: `<script>location = ${JSON.stringify(instance.url + question)}</script>` }))

    // The waiting must begin before the press, or a quick request could be missed.
    const hasArrived = () => amy.waitForRequest('**/orauth/**')
    let arrival = hasArrived()
    await amy.getByRole('button', { name: 'Open video player' }).click()
    await arrival
    // As soon as the client turns up in the frame, the frame has to go.
    await expect(amy.locator('iframe')).toHaveCount(0)

    arrival = hasArrived()
    await amy.getByRole('link', { name: /player\.html/ }).first().click()
    await press(amy, 'OK')
    await arrival
    await expect(amy.locator('iframe')).toHaveCount(0)
  })
})

// Each row holds a page that can be reached by a link, the button on it that gives something away,
// and the endpoint this button calls.
for (const [path, name, endpoint] of [
  ['/orauth/s1?name=Otter&permission=write:notes', 'Accept', 'orauth/gen-token'],
  ['/authorize-follow?acct=%40bob', 'OK', 'following/create'],
  ['/share?text=Otters', 'Pruff', 'notes/create'],
] as const) {
  test(`the second half of a double click on another site's page gives nothing away: ${endpoint}`, async ({ instance, signIn }) => {
    instance.addUser({ username: 'bob' })
    const amy = await signIn('amy', { path: '/ofm-cheat-sheet' })
    // What a page from outside can bring about: a press on whatever has just appeared …
    await amy.addInitScript((name) => {
      // Remembers the buttons already pressed, as the observer runs at each change of the page and
      // would press the same one over and over.
      const pressed = new WeakSet()
      new MutationObserver(() => document.querySelectorAll<HTMLElement>('main button, [role="dialog"] button').forEach((button) => {
        if (button.textContent?.trim() !== name || pressed.has(button))
          return
        pressed.add(button)
        button.click()
      })).observe(document, { childList: true, subtree: true })
    }, name)
    // Held from before the page is opened, so the later press of Enter reaches the button as a
    // repeat of a key that never came up.
    await amy.keyboard.down('Enter')
    await amy.goto(path)
    const button = amy.locator('main, [role="dialog"]').getByRole('button', { name, exact: true }).last()
    await expect(button).toBeEnabled()
    // … or by a key that is still held down from there …
    await button.press('Enter')
    // … or as soon as a window that lay over it has gone.
    await button.evaluate((element: HTMLElement) => {
      // Focus and click follow each other in one go, with no time between them for anybody to have
      // seen the button.
      window.dispatchEvent(new Event('focus'))
      element.click()
    })
    await button.click()
    const given = () => instance.requests.filter(request => request.endpoint === endpoint)
    // Of all these presses only the last, a plain click, may count, hence one request in all.
    await expect.poll(given).toHaveLength(1)
  })
}

test('whoever signs in through an outside service comes back to the question', async ({ instance, visit }) => {
  instance.world.meta.enableGithubIntegration = true
  const { credential } = instance.addUser({ username: 'ben' })
  const ben = await visit({ path: '/orauth/s1?name=Otter&permission=write:notes' })
  // Once the service knows them, the server leaves the credential and leads them to its home page.
  await ben.route('**/api/signin/github', async (route) => {
    // The cookie is set before the answer goes out, so it is there when the home page loads.
    await ben.context().addCookies([{ name: 'igi', value: credential, url: instance.url }])
    await route.fulfill({ contentType: 'text/html', body: '<script>location = "/"</script>' })
  })
  await ben.getByRole('link', { name: 'Sign in with GitHub' }).click()
  // The service led to '/', so the client itself must have remembered the question and gone back
  // to it.
  await expect(ben.getByRole('button', { name: 'Accept' })).toBeVisible()
  await expect(ben.getByText('Otter', { exact: true })).toBeVisible()
})
