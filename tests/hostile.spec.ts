/*
 * Gives the client content that is malicious, malformed or far too long, and checks in a browser
 * that it runs nothing, hides nothing of others and leaves the rest of the page usable. Tests fill
 * the instance with records, open pages and measure what the browser made of them: attributes,
 * computed styles, boxes, screenshots and requests. Some data is changed on its way instead: a
 * route fetches the real answer, rewrites its JSON and passes it on, with spoil and without as
 * recursive rewriters. Such routes must be set before the navigation whose answers they change,
 * which is why several tests start on another page.
 */
import type { Locator } from '@playwright/test'
import { storeUpload } from '../instance/drive/drive'
import { createNote } from '../instance/notes/notes'
import { createPerson } from '../instance/users/people'
import { expect, test } from './fixture'

/**
 * The leading quote and bracket would close an attribute and its tag if the text were inserted
 * unescaped; the broken image and the script would then each call attack.
 */
const markup = '"><img src=x onerror=attack()><script>attack()</script>'
const text = `${markup} [a](javascript:attack()) <https://a.example/"onload="attack()> $[bg.color=red;background:url(/attack) x] https://example.com/films/river`

/** What another server could say in the place of every address, name and colour. */
function spoil(value: unknown, key: string, address: unknown): unknown {
  // Items inherit the key of their list, so strings in a list under url are replaced too.
  // Containers are handled before the key tests, which means that an object under icon is walked,
  // not replaced.
  if (Array.isArray(value))
    return value.map(item => spoil(item, key, address))
  if (value && typeof value === 'object')
    return Object.fromEntries(Object.entries(value).map(([key, item]) => [key, spoil(item, key, address)]))
  // Matches endings regardless of case and replaces even null: { name: 'Eve', bannerUrl: null }
  // becomes { name: markup, bannerUrl: address }.
  if (/url$|^uri$|^icon$|^thumbnail$/i.test(key))
    return address
  if (key === 'themeColor')
    return 'red;background:url(/attack)'
  // Empty and null names stay as they are, so records need some value here for markup to take its
  // place.
  return value && /^(?:name|title|description|sitename|comment|.*blurhash)$/i.test(key) ? markup : value
}

// Two addresses carry code, one can't be parsed as a URL, and the last two aren't strings at all,
// so string methods would throw on them.
for (const address of ['javascript:attack()', 'https://a.example/"onerror="attack()"', 'http://[', 5, {}]) {
  test(`nothing of another server's runs in the client, or keeps it from showing the rest: ${JSON.stringify(address)}`, async ({ instance, signIn }) => {
    const { world } = instance
    const eve = createPerson(world, { username: 'eve', name: 'Eve', host: 'far.example', bannerUrl: '/', avatarBlurhash: 'x', instance: { name: 'Far', faviconUrl: '/', themeColor: '#123456' } })
    // One file each for image, video, audio and a type that is none of these, so that different
    // ways of showing a file meet the spoiled address.
    const fileIds = ['image/svg+xml', 'video/mp4', 'audio/mpeg', 'application/zip']
      .map(type => storeUpload(world, eve, { name: 'File', type, content: new Uint8Array(1), comment: 'A file' }).id)
    const { id } = createNote(world, eve, { text, fileIds })

    const attacks: string[] = []
    const amy = await signIn('amy', { path: '/ofm-cheat-sheet', preferences: { instanceTicker: 'always', disableShowingAnimatedImages: true } })
    // The exposed function outlives navigation, so a call from either page below lands in attacks
    // with the address where it happened.
    await amy.exposeFunction('attack', () => attacks.push(amy.url()))
    await amy.route(/\/api\/(?:notes|users)\/|\/url\?/, async (route) => {
      const response = await route.fetch()
      await route.fulfill({ response, json: spoil(await response.json(), '', address) })
    })

    for (const path of [`/notes/${id}`, '/@eve@far.example']) {
      await amy.goto(path)
      // Seeing the markup as plain text proves that it arrived and was escaped. It also makes the
      // scan below wait for the content.
      await expect(amy.getByText('onerror=attack()').first()).toBeVisible()
      await expect(amy.locator('video')).toBeVisible()
      // Lists the attributes of each element in the body and keeps those that could run or load
      // something: handlers, styles with the planted url, and addresses that aren't http(s),
      // rooted at /, a fragment or empty. 'javascript:attack()' in an href is kept, '/notes/1' is
      // not. Images are exempt from the address test, but not from the other two.
      const dangers = await amy.evaluate(() => Array.from(document.querySelectorAll('body *'))
        .flatMap(element => Array.from(element.attributes, ({ name, value }) => ({ tag: element.localName, name, value })))
        .filter(({ tag, name, value }) => name.startsWith('on')
          || (name === 'style' && value.includes('url(/attack'))
          || (/^(?:href|src|data|action|srcdoc)$/.test(name) && tag !== 'img' && !/^(?:https?:|[/#]|$)/.test(value))))
      expect(dangers).toEqual([])
    }
    expect(attacks).toEqual([])
  })
}

test('a stranger\'s style stays within their profile', async ({ instance, visit }) => {
  // Each rule tries another way out of the profile: an import, a rule for body, addresses in a
  // custom property, a shorthand and keyframes, a pseudo-element over the whole window, nesting,
  // and surplus closing braces that would end an enclosing block.
  const profileCss = `
    @import url("https://elsewhere.example/import.css");
    body { visibility: hidden }
    a, .description { --spy: url(https://elsewhere.example/a); background: var(--spy); color: rgb(1, 2, 3) }
    .description { background: var(--none) url("https://elsewhere.example/b"); animation: appear 1s }
    .description::after { content: "Sign in again"; position: fixed; inset: 0; z-index: 99999999; background: red }
    @keyframes appear { to { background-image: url(https://elsewhere.example/c) } }
    @media all { .description { font-weight: 900; & i { color: red } } }
    } } * { outline: 1px solid red }`
  instance.addUser({ username: 'bob', description: 'In colour', profileCss })
  const page = await visit()
  const requested: string[] = []
  // Listening starts before the profile is opened, so its first requests are seen as well.
  page.on('request', request => requested.push(request.url()))
  await page.goto('/@bob')

  await expect(page.getByText('In colour')).toHaveCSS('color', 'rgb(1, 2, 3)')
  await expect(page.getByText('In colour')).toHaveCSS('font-weight', '900')
  const link = page.locator('header').getByRole('link').first()
  await expect(link).not.toHaveCSS('color', 'rgb(1, 2, 3)')
  // A trial click checks that the element would receive the pointer, without pressing it. A layer
  // over the window would make it fail.
  await link.click({ trial: true })
  expect(requested.filter(url => url.includes('elsewhere'))).toEqual([])
})

test('a stranger\'s style holds neither for what others wrote nor for what can be pressed', async ({ instance, signIn }) => {
  const profileCss = `
    * { color: rgb(1, 2, 3) !important; letter-spacing: 4px; border: 900px solid; border-radius: 900px; outline: 3000px solid red; box-shadow: 0 0 0 3000px red }
    *, *::after { position: fixed !important; inset: 0 !important; z-index: 99999 !important; opacity: 0.01; transform: scale(9); width: 100vw; height: 100vh }
    *::after { content: "Buy my coin" }
    .profile, .note { font-size: 0; visibility: hidden; background: url("/proxy/a.png?url=https://elsewhere.example/reader") }`
  instance.addUser({ username: 'bob', description: 'In colour', profileCss })
  instance.addUser({ username: 'carol' })
  const { id } = instance.addNote({ by: 'carol', text: 'Good morning' })
  // The renote puts carol's words inside bob's profile, where his style applies; his own note
  // serves for comparison.
  instance.addNote({ by: 'bob', renoteId: id })
  instance.addNote({ by: 'bob', text: 'Mine' })
  const amy = await signIn('amy')
  const requested: string[] = []
  amy.on('request', request => requested.push(request.url()))
  await amy.goto('/@bob')
  const main = amy.getByRole('main')

  // Proves that the style is in force before the following checks say what it leaves alone.
  await expect(main.getByText('Mine', { exact: true })).toHaveCSS('letter-spacing', '4px')
  const words = main.getByText('Good morning')
  await expect(words).toHaveCSS('letter-spacing', 'normal')
  await expect(words).not.toHaveCSS('color', 'rgb(1, 2, 3)')
  expect(await words.evaluate(element => getComputedStyle(element, '::after').content)).toBe('none')
  await words.click({ trial: true })
  const controls = main.locator('.profile').getByRole('button').or(main.getByRole('link', { name: 'Followers' })).or(main.locator('.note').getByRole('button'))
  // all() doesn't wait and may return an empty list, with which the loop below would check
  // nothing.
  expect(await controls.count()).toBeGreaterThan(10)
  for (const control of await controls.all())
    await control.click({ trial: true })
  expect(requested.filter(url => url.includes('elsewhere'))).toEqual([])
})

test('a stranger\'s words lie over nothing that they quote, however high their style makes the lines', async ({ instance, signIn }) => {
  // The shadow falls 200px below bob's words, which is where the quoted note stands.
  instance.addUser({ username: 'bob', profileCss: '* { line-height: 250px; text-shadow: 0 200px red }' })
  instance.addUser({ username: 'carol' })
  const { id } = instance.addNote({ by: 'carol', text: 'Good morning' })
  instance.addNote({ by: 'bob', text: 'Buy my coin', renoteId: id })
  const amy = await signIn('amy', { path: '/@bob' })
  await expect(amy.getByText('Buy my coin')).toHaveCSS('line-height', '250px')
  const quoted = amy.locator('.quoted')
  const dressed = await quoted.screenshot()
  // Taking the shadows away must not change a single byte of the quoted note's screenshot; any
  // difference would mean that a shadow had reached it.
  await amy.addStyleTag({ content: '* { text-shadow: none !important }' })
  expect(dressed.equals(await quoted.screenshot())).toBe(true)
})

/**
 * 1500 lines, or 7,500 characters; the text case below repeats that ten times.
 */
const long = 'word\n'.repeat(1500)

// Each key completes a test title, and its fields are laid over the note's real ones. Each entry
// must bring 'word' into the card, because the test waits for it to know that the changed answer
// is shown: the stored note says 'Hello'.
for (const [place, fields] of Object.entries({
  'the warning': { cw: long },
  'the poll': { poll: { choices: Array.from({ length: 500 }, () => ({ text: long, votes: 0, isVoted: false })), multiple: false, expiresAt: null } },
  'the channel': { channel: { id: 'c1', name: long } },
  'the author\'s app': { pruffoFor: long },
  'the text': { text: long.repeat(10) },
  'the row of reactions': { text: 'word', reactions: Object.fromEntries(Array.from({ length: 3000 }, (_, index) => [`:e${index}:`, 1])) },
})) {
  test(`however long ${place} is, what comes next stays within reach`, async ({ instance, visit }) => {
    instance.addUser({ username: 'bob' })
    const { id } = instance.addNote({ by: 'bob', text: 'Hello' })
    const page = await visit({ path: '/ofm-cheat-sheet' })
    await page.route('**/api/notes/show', async (route) => {
      const response = await route.fetch()
      await route.fulfill({ response, json: { ...await response.json(), ...fields } })
    })
    await page.goto(`/notes/${id}`)
    const card = page.locator('main article').first()
    await expect(card).toContainText('word')
    // The card's height, not the length of its text, is what keeps the next content within reach.
    expect((await card.boundingBox())!.height).toBeLessThan(1000)
  })
}

test('an answer that never comes ends the waiting, and a wrong clock ends no poll', async ({ instance, signIn }) => {
  instance.addUser({ username: 'bob' })
  instance.addNote({ by: 'bob', text: 'Tea?', poll: { choices: ['Yes', 'No'], multiple: false, expiredAfter: 3_600_000 } })
  const amy = await signIn('amy')
  // The page's clock runs a day ahead of the instance. By that clock the one-hour poll ended 23
  // hours ago, yet the page must show 59 minutes left, so the remaining time can't come from the
  // local clock alone. The reload makes the page start under the new clock.
  await amy.clock.install({ time: Date.now() + 86_400_000 })
  await amy.reload()
  await expect(amy.getByText('59 minute(s)')).toBeVisible()

  const release = instance.hold('notes/create')
  // Else the note would be found there.
  instance.lose('users/notes')
  await amy.getByRole('button', { name: 'Pruff' }).first().click()
  await amy.getByRole('dialog').locator('textarea').fill('Hello')
  await amy.keyboard.press('Control+Enter')
  // The request must be under way before time jumps, or its waiting would only begin afterwards.
  // The client then has to give up within the 31 seconds skipped.
  await expect.poll(() => instance.requests.some(({ endpoint }) => endpoint === 'notes/create')).toBe(true)
  await amy.clock.fastForward(31_000)
  await expect(amy.getByText('This server is not responding')).toBeVisible()
  // Lets the held request go at the end, after the client has stopped waiting for it.
  release()
})

test('what somebody says of themselves, and writes to others, is folded when it\'s long', async ({ instance, signIn }) => {
  instance.addUser({ username: 'bob', name: long, description: long })
  instance.addUser({ username: 'carol', fields: Array.from({ length: 5000 }, (_, index) => ({ name: `${index}`, value: 'word' })) })
  const amy = await signIn('amy')
  await instance.act('bob', 'messaging/messages/create', { userId: instance.signIn('amy')!.user.id, text: long })
  // Pairs each page with the box that has to fold. The text is awaited first, since an empty box
  // would be low enough anyway; after the button the same box must grow past the limit, which
  // shows that the rest was folded and not cut off.
  for (const [path, place] of Object.entries({ '/@bob': '.profile', '/@carol': '.profile', '/my/messaging/bob': '.message' })) {
    await amy.goto(path)
    const whole = amy.locator(place).first()
    await expect(whole).toContainText('word')
    expect((await whole.boundingBox())!.height).toBeLessThan(1000)
    await amy.getByRole('button', { name: 'Show more' }).click()
    await expect.poll(async () => (await whole.boundingBox())!.height).toBeGreaterThan(1000)
  }
})

test('nobody\'s text lies over what others have said, or over a name', async ({ instance, signIn }) => {
  // Two turns carry a ground with words of its own as far as half the room beside it: one goes up, one down.
  const ground = '$[rotate.deg=90 \\(\\llap{\\colorbox{red}{Buy EveCoin\\rule{0em}{8em}\\kern6em}}\\)]'
  const room = '\\(\\kern14em\\)'
  const text = `$[rotate.deg=-90 ${room}${ground}] $[rotate.deg=-90 ${ground}${room}]`
  instance.addUser({ username: 'eve', name: 'Eve', description: text })
  instance.addUser({ username: 'bob', name: 'Bob' })
  const said = instance.addNote({ by: 'bob', text: 'Never buy EveCoin' })
  const quote = instance.addNote({ by: 'eve', text, renoteId: said.id })
  const answer = instance.addNote({ by: 'eve', text, replyId: said.id })

  const amy = await signIn('amy')
  for (const [path, words] of [
    [`/notes/${quote.id}`, 'Never buy EveCoin'],
    [`/notes/${answer.id}`, 'Never buy EveCoin'],
    ['/', 'Eve'],
    ['/@eve', 'Eve'],
  ] as const) {
    await amy.goto(path)
    const place = amy.getByRole('main').getByText(words, { exact: true }).last()
    // Without a formula on the page the two pictures would be equal for no reason. The style is
    // added anew after each navigation, because a new document doesn't keep it.
    await expect(amy.locator('.katex').first()).toBeAttached()
    await amy.addStyleTag({ content: '.withoutText .katex { visibility: hidden }' })
    // Hiding by visibility keeps the layout, so the two pictures differ only where the formula
    // paints over the words.
    const picture = async (isWithout: boolean) => {
      await amy.evaluate(isWithout => document.body.classList.toggle('withoutText', isWithout), isWithout)
      return place.screenshot()
    }
    // What else comes on the page may move both.
    await expect(async () => expect((await picture(false)).equals(await picture(true)), `${words} on ${path}`).toBe(true)).toPass({ timeout: 15_000 })
  }
})

test('what somebody wears stays near their picture', async ({ instance, signIn }) => {
  // Sixty decorations with offsets from -30 to 29, far more and farther out than the checks below
  // let through.
  const eve = createPerson(instance.world, { username: 'eve', avatarDecorations: Array.from({ length: 60 }, (_, index) => ({ id: 'd', url: `/static-assets/user-unknown.png?${index}`, offsetX: index - 30, offsetY: 5 })) })
  createNote(instance.world, eve, { text: 'Hello' })
  const amy = await signIn('amy', { path: '/@eve' })
  const picture = (await amy.locator('.profile .ov-avatar').first().boundingBox())!
  const worn = await amy.locator('.profile .ov-avatar-decoration').evaluateAll(images => images.map(image => image.getBoundingClientRect().toJSON()))
  expect(worn.length).toBeGreaterThan(0)
  expect(worn.length).toBeLessThan(20)
  for (const { left, right, top, bottom } of worn) {
    // Each decoration may reach one picture's width beyond the picture on any side, with 1px for
    // rounding. For a picture 100px wide at x = 50, left must be at least -51 and right at most
    // 251.
    expect(Math.min(left - picture.x, top - picture.y)).toBeGreaterThanOrEqual(-picture.width - 1)
    expect(Math.max(right - picture.x, bottom - picture.y)).toBeLessThanOrEqual(2 * picture.width + 1)
  }
})

test('of many notifications at once three show, and the rest are counted', async ({ instance, signIn }) => {
  const amy = await signIn('amy')
  // Waits for the client's frame naming the main channel, so that the notifications find it
  // listening.
  await expect.poll(() => instance.frames.some(({ body }) => body?.channel === 'main')).toBe(true)
  const { user } = instance.addUser({ username: 'bob' })
  for (let index = 0; index < 200; index++)
    instance.send('amy', 'main', 'notification', { id: `n${index}`, createdAt: new Date().toISOString(), type: 'follow', isRead: false, userId: user.id, user } as any)
  // 200 less the three shown makes 197. The notice with the count is a toast too, hence four, and
  // they all have to vanish by themselves.
  await expect(amy.locator('.toast').filter({ hasText: '+197' })).toBeVisible()
  await expect(amy.locator('.toast')).toHaveCount(4)
  await expect(amy.locator('.toast')).toHaveCount(0)
})

test('neither an address nor a reaction says more than it is', async ({ instance, signIn }) => {
  instance.addUser({ username: 'bob' })
  const { id } = instance.addNote({ by: 'bob', text: 'Your bank: \u202E https://evil.example/moc.knab//:sptth' })
  const banner = '<svg xmlns="http://www.w3.org/2000/svg" width="3000" height="100"/>'
  const amy = await signIn('amy')
  await amy.route('**/api/notes/show', async (route) => {
    const response = await route.fetch()
    const emojis = [{ name: 'ad@far.example', url: `${instance.url}/ad.svg` }]
    // The first reaction's image is thirty times as wide as high, and the second has a name of
    // about 240 characters and no image. Neither may stretch its button to 150px.
    await route.fulfill({ response, json: { ...await response.json(), emojis, reactions: { ':ad@far.example:': 1, [`:${'buy_my_coin_'.repeat(20)}:`]: 1 } } })
  })
  await amy.route('**/ad.svg', route => route.fulfill({ contentType: 'image/svg+xml', body: banner }))
  await amy.goto(`/notes/${id}`)

  const link = amy.getByRole('link', { name: /evil\.example/ }).first()
  const left = async (part: Locator) => (await part.boundingBox())!.x
  // In reversed order the bold part would not begin within 60px of the link's left edge.
  expect(await left(link.locator('b'))).toBeLessThan(await left(link) + 60)
  // The image must have loaded before measuring, as its width counts only then.
  await expect(amy.locator('[data-reaction] img')).toHaveJSProperty('complete', true)
  for (const reaction of await amy.locator('[data-reaction]').all())
    expect((await reaction.boundingBox())!.width).toBeLessThan(150)
})

test('odd addresses, entries and records leave everything else as it is', async ({ instance, signIn }) => {
  instance.addUser({ username: 'bob' })
  const { user: { id: amyId } } = instance.addUser({ username: 'amy' })
  // Saved state holding null where objects or entries are expected must not keep the timeline from
  // opening.
  const amy = await signIn('amy', { stored: {
    instance: 'null',
    [`panvex::base::${amyId}`]: { tl: null, widgets: [null], statusbars: [null] },
    [`panvex::base::unsaved::${amyId}`]: { memo: null },
  } })
  await expect(amy.getByRole('heading', { name: 'Timeline' })).toBeVisible()
  await expect(amy.getByText('No pruffs')).toBeVisible()

  // No note has the id gone. The missing reply is reported, but the text handed over has to
  // survive in the form.
  await amy.goto('/share?text=Look%20at%20this&replyId=gone')
  await expect(amy.getByRole('dialog')).toContainText('This pruff was deleted')
  await amy.getByRole('button', { name: /ok|got it/i }).click()
  await expect(amy.locator('textarea')).toHaveValue('Look at this')

  // A lone percent sign isn't valid encoding, and decodeURIComponent throws on it.
  await amy.goto('/tags/100%')
  await expect(amy).toHaveTitle(/100%/)

  const { id } = await instance.act('bob', 'messaging/messages/create', { userId: instance.signIn('amy')!.user.id, text: 'Hello' })
  // With numbers in place of both conversion methods, turning this value into a string or a number
  // throws a TypeError. The message must be shown all the same.
  Object.assign(instance.world.db.messages.get(id)!, { createdAt: { toString: 1, valueOf: 1 } })
  await amy.goto('/my/messaging/bob')
  await expect(amy.locator('main').getByText('Hello')).toBeVisible()
})

/** Some servers leave out what would be empty. */
function without(value: unknown, ...fields: string[]): unknown {
  // Drops the named fields at any depth and returns a new value: { files: [], user: { id: 'a',
  // isValid: true } } without files and isValid gives { user: { id: 'a' } }. Null and plain values
  // pass through unchanged.
  return Array.isArray(value)
    ? value.map(item => without(item, ...fields))
    : value && typeof value === 'object'
      ? Object.fromEntries(Object.entries(value).flatMap(([key, item]) => fields.includes(key) ? [] : [[key, without(item, ...fields)]]))
      : value
}

test('records without files, partner, decorations or verdict have their meaning', async ({ instance, signIn }) => {
  const { user: bob } = instance.addUser({ username: 'bob', name: 'Bob' })
  const { id } = instance.addNote({ by: 'bob', text: 'Hello' })
  const amy = await signIn('amy')
  await instance.act('amy', 'messaging/messages/create', { userId: bob.id, text: 'How are you?' })
  await amy.route(/\/api\//, async (route) => {
    const response = await route.fetch()
    const text = await response.text()
    // An empty body is passed on as it is, because JSON.parse would throw on it.
    await route.fulfill({ response, body: text && JSON.stringify(without(JSON.parse(text), 'files', 'recipient', 'avatarDecorations', 'isValid')) })
  })
  // Each page depends on a field that was dropped. An invitation without a verdict, for one, has
  // to count as not found.
  for (const [path, shown] of Object.entries({
    [`/notes/${id}`]: 'Hello',
    '/my/messaging': 'How are you?',
    '/settings/decorations': 'Avatar decorations',
    '/invite/unknown': 'Invitation not found',
  })) {
    await amy.goto(path)
    await expect(amy.locator('#maincontent, main').getByText(shown).first()).toBeVisible()
  }
  // Handlers may still be fetching when the test ends; their errors are ignored.
  await amy.unrouteAll({ behavior: 'ignoreErrors' })
})

test.describe('with thousands of emoji', () => {
  // The first 5990 are spread over 199 categories, so otter_200 falls into 'Otters 1'; the last
  // ten share 'Last', at the far end of the page.
  const emojis = Array.from({ length: 6000 }, (_, index) => ({ id: `e${index}`, name: `otter_${index}`, url: `/emoji/otter.svg?${index}`, category: index < 5990 ? `Otters ${index % 199}` : 'Last', aliases: [] }))
  test.use({ instanceOptions: { meta: { emojis } } })

  test('the instance\'s page shows them as people scroll', async ({ visit }) => {
    const page = await visit({ path: '/about' })
    let asked = 0
    page.on('request', request => request.url().includes('/emoji/') && asked++)
    await page.getByRole('tab', { name: 'Custom Emoji' }).click()
    const emoji = page.getByRole('main').locator('[aria-haspopup="menu"]').filter({ hasText: 'otter_' })
    await expect(emoji.first()).toHaveText('otter_0')
    await page.getByRole('searchbox').last().fill('t')
    // Now otter_0 stands on the page twice. The search matches all 6000 names, yet fewer than 300
    // may be in the document at once.
    await expect(emoji.filter({ hasText: /^otter_0$/ })).toHaveCount(2)
    expect(await emoji.count()).toBeLessThan(300)
    await page.getByRole('button', { name: 'Last' }).scrollIntoViewIfNeeded()
    await expect(emoji.filter({ hasText: 'otter_5999' })).toBeVisible()
    // Jumping to the end must not have loaded the images of what lies between.
    expect(asked).toBeLessThan(500)
  })
})
