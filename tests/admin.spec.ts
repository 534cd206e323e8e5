/*
 * Works the administration pages in a browser and compares three things: what the form shows, what
 * instance.world holds, and what other people may read. Most tests let a request fail, get lost or
 * wait, or change the server behind an open form, and then check that the page ends up agreeing
 * with the server. A refusal or loss is set just before the click it's meant for and is spent on
 * one request, so a second try goes through. Saves are awaited by polling the server's state.
 */
import { expect, test } from './fixture'

test('a setting takes effect at once, a refused one stays in the form, and secrets stay with the administrators', async ({ instance, signIn, visit }) => {
  instance.addUser({ username: 'amy', isAdmin: true })
  const page = await signIn('amy', { path: '/admin/settings' })
  const name = page.getByRole('textbox', { name: 'Instance name' })
  const save = page.getByRole('button', { name: 'Save' })
  await name.fill('Tea House')
  await page.getByText('Let anybody sign up').click()

  instance.fail('admin/update-meta', { message: 'Not now', code: 'BUSY', id: 'x1' })
  await save.click()
  await page.getByRole('button', { name: 'Got it!' }).click()
  await expect(name).toHaveValue('Tea House')
  await save.click()
  await expect.poll(() => instance.world.meta.name).toBe('Tea House')
  expect(instance.world.meta.disableRegistration).toBe(true)
  // The form was saved with the field for pinned people left empty. That has to arrive as an empty
  // list, not as a list with one empty name.
  expect(instance.world.meta.pinnedUsers).toEqual([])

  instance.world.meta.smtpPass = 'hush'
  instance.addUser({ username: 'bob', isModerator: true })
  // A moderator may read the settings, but the password comes as null instead of its value, and
  // changing a setting is rejected.
  expect(await instance.act('bob', 'admin/meta', {})).toMatchObject({ name: 'Tea House', smtpPass: null })
  await expect(instance.act('bob', 'admin/update-meta', { name: 'Mine' })).rejects.toThrow()
  const visitor = await visit()
  await expect(visitor.getByRole('heading', { name: 'Tea House' })).toBeVisible()
  expect(await visitor.evaluate(() => fetch('/api/meta', { method: 'POST', body: '{}' }).then(answer => answer.text()))).not.toContain('hush')

  await page.goto('/admin/security')
  await page.getByRole('button', { name: 'Protection against bots' }).click()
  await page.getByRole('radio', { name: 'hCaptcha' }).press('Space')
  await expect(page.getByLabel('I am human')).toBeVisible()
  await page.getByRole('textbox', { name: 'Site key' }).fill('key')
  // Another administrator has chosen the other one since.
  instance.world.meta.enableRecaptcha = true
  // The form was loaded before that change and doesn't know of it. Saving hCaptcha has to switch
  // the other one off all the same, while smtpPass, which this page's save has no part in, keeps
  // its value.
  await save.click()
  await expect.poll(() => instance.world.meta).toMatchObject({ enableHcaptcha: true, hcaptchaSiteKey: 'key', enableRecaptcha: false, smtpPass: 'hush' })
})

test('hosts are taken as people paste them, and nothing is saved with a theme that can\'t be read', async ({ instance, signIn }) => {
  instance.addUser({ username: 'amy', isAdmin: true })
  const page = await signIn('amy', { path: '/admin/instance-block' })
  const save = page.getByRole('button', { name: 'Save' })
  const hosts = page.getByRole('textbox')
  // Three ways to write a host: the address becomes far.example, without scheme, capital and
  // slash; the mention loses its name and becomes silent.example; the wildcard stays as it is.
  await hosts.fill('https://Far.example/\n@spam@silent.example\n*.loud.example')
  await save.click()
  await expect(hosts).toHaveValue('far.example\nsilent.example\n*.loud.example')
  expect(instance.world.meta.blockedHosts).toEqual(['far.example', 'silent.example', '*.loud.example'])

  await page.getByRole('link', { name: 'General' }).click()
  const theme = page.getByRole('textbox', { name: 'light theme' })
  await theme.fill('{ id: "sea" ')
  await expect(page.getByText('The format of this theme is invalid')).toBeVisible()
  await save.click()
  await page.getByRole('dialog').getByRole('button', { name: 'Got it!' }).click()
  // The one request is the save of the hosts above. With a theme that lacks its closing brace,
  // nothing was sent at all.
  expect(instance.requests.filter(({ endpoint }) => endpoint === 'admin/update-meta')).toHaveLength(1)
})

test('what one administrator saves isn\'t undone by the older form of another', async ({ instance, signIn }) => {
  const [amy, bob] = [await signIn('amy', { path: '/admin/settings', profile: { isAdmin: true } }), await signIn('bob', { path: '/admin/settings', profile: { isAdmin: true } })]
  const change = async (page: typeof amy, changes: Record<string, string>) => {
    for (const [name, text] of Object.entries(changes))
      await page.getByRole('textbox', { name, exact: true }).fill(text)
    await page.getByRole('button', { name: 'Save' }).click()
  }
  // Amy's form has to be filled before bob saves. Otherwise she would start from his description,
  // and hers wouldn't be the older form.
  await expect(amy.getByRole('textbox', { name: 'Instance name' })).toBeVisible()
  await change(bob, { 'Instance description': 'By the river', 'Pinned people': 'bob' })
  await expect.poll(() => instance.world.meta.description).toBe('By the river')
  await change(amy, { 'Instance name': 'Tea House', 'Pinned people': 'amy' })
  // Amy's form still had the old description and no pinned people. Only what she changed may be
  // sent: the description stays bob's, and her amy joins his bob in the list instead of replacing
  // it.
  await expect.poll(() => instance.world.meta).toMatchObject({ name: 'Tea House', description: 'By the river', pinnedUsers: ['bob', 'amy'] })
  await expect(amy.getByRole('textbox', { name: 'Instance description' })).toHaveValue('By the river')
})

test('reports that came in meanwhile are there when the page is shown again', async ({ instance, signIn }) => {
  instance.addUser({ username: 'amy', isAdmin: true })
  const { user: bob } = instance.addUser({ username: 'bob' })
  const page = await signIn('amy', { path: '/admin/abuses' })
  await expect(page.getByText('There\'s nothing to see here')).toBeVisible()
  // Leaves by a link and returns with Back instead of reloading, so the page has to ask for the
  // list again by itself to show the new report.
  await page.getByRole('link', { name: 'Explore' }).click()
  await instance.act('amy', 'users/report-abuse', { userId: bob.id, comment: 'Rude' })
  await page.goBack()
  await expect(page.getByRole('article')).toContainText('Rude')
})

test('a moderator reaches what is theirs, and nobody is mailed by mistake', async ({ instance, signIn }) => {
  instance.addUser({ username: 'bob', isModerator: true })
  const bob = await signIn('bob', { path: '/admin' })
  await expect(bob.getByRole('link', { name: 'Federation' })).toBeVisible()
  // Names match in part, so this covers a longer label, too. It follows the wait for Federation,
  // when the menu is there.
  await expect(bob.getByRole('link', { name: 'Mass' })).toBeHidden()
  // On a phone a page stands alone, and leads back to the menu.
  await bob.setViewportSize({ width: 390, height: 800 })
  await expect(bob.getByRole('link', { name: 'Federation' })).toBeHidden()
  await bob.getByRole('main').getByRole('link', { name: 'Dashboard' }).click()
  await expect(bob.getByRole('main').getByRole('link', { name: 'Federation' })).toBeVisible()
  await bob.goto('/admin/mass-email')
  await expect(bob.getByRole('img', { name: 'Not found' })).toBeVisible()

  instance.addUser({ username: 'amy', isAdmin: true, email: 'amy@example.com' })
  const amy = await signIn('amy', { path: '/admin/mass-email' })
  await amy.getByRole('button', { name: 'Send' }).click()
  await expect(amy.getByRole('dialog')).toContainText('Nobody is chosen yet.')
  expect(instance.mails).toEqual([])
  await amy.getByRole('button', { name: 'Got it!' }).click()

  // Thousands of messages take their time: nobody is told to send them again.
  await amy.clock.install()
  // Loads the page again under the fake clock, so that the client's timers follow fastForward and
  // not real time.
  await amy.reload()
  const release = instance.hold('admin/mass-email')
  await amy.getByText('Send to everybody').click()
  await amy.getByRole('button', { name: 'Send' }).click()
  await expect.poll(() => instance.requests.some(({ endpoint }) => endpoint === 'admin/mass-email')).toBe(true)
  // The request is on its way and held. After 100 seconds there may be no notice yet, after 200
  // there must be one, and it says that the mail may be on its way.
  await amy.clock.fastForward(100_000)
  await expect(amy.getByRole('button', { name: 'Got it!' })).toBeHidden()
  await amy.clock.fastForward(100_000)
  await expect(amy.getByText('may be on its way')).toBeVisible()
  release()
})

test('whoever is found first opens first, and nobody only after both searches', async ({ instance, signIn }) => {
  instance.addUser({ username: 'amy', isAdmin: true })
  instance.addUser({ username: 'bob' })
  const amy = await signIn('amy', { path: '/admin/overview' })
  let letGo = () => {}
  // The executor runs at once, so letGo is the real resolve before any request comes, and the
  // empty function above is never called.
  const isOpen = new Promise<void>(resolve => letGo = resolve)
  // The text is looked up both as an id and as a username, through the same endpoint. Only the
  // request that takes bob for an id is held back, so the window must open from the other answer
  // alone.
  await amy.route(/users\/show$/, async (route) => {
    if (route.request().postDataJSON().userId === 'bob')
      await isOpen
    await route.continue()
  })
  async function lookUp(text: string) {
    await amy.getByRole('button', { name: 'Look up' }).click()
    await amy.getByRole('menuitem', { name: 'User' }).click()
    await amy.getByRole('dialog').getByRole('searchbox').fill(text)
    await amy.keyboard.press('Enter')
  }
  await lookUp('bob')
  const window = amy.getByRole('dialog', { name: 'bob' })
  await expect(window).toBeVisible()
  // Lets the late answer in while the window is open. Bob isn't an id, and that mustn't get in the
  // way of the person already found.
  letGo()
  await window.getByRole('button', { name: 'Close' }).click()
  await lookUp('nobody')
  await expect(amy.getByText('User not found')).toBeVisible()
})

test('the staff deals with people and their files, and each switch shows what the server holds', async ({ instance, signIn }) => {
  instance.addUser({ username: 'amy', isAdmin: true })
  const { user: bob } = instance.addUser({ username: 'bob', password: 'old' })
  for (const comment of ['Rude, [see](javascript:alert(1))', 'Rude again'])
    await instance.act('amy', 'users/report-abuse', { userId: bob.id, comment })
  const page = await signIn('amy', { path: '/admin/abuses' })
  const warning = page.getByText('There are open abuse reports.')
  await expect(warning).toBeVisible()
  const resolve = page.getByRole('button', { name: 'Mark' })
  await resolve.first().click()
  await expect(page.getByRole('article')).toHaveCount(1)
  // Here the server does the work and only its answer gets lost. The page reports a failure, and
  // yet the report has to vanish, because it's resolved on the server.
  instance.lose('admin/resolve-abuse-user-report')
  await resolve.click()
  await page.getByRole('button', { name: 'Got it!' }).click()
  await expect(page.getByRole('article')).toBeHidden()
  await expect(warning).toBeHidden()

  await page.goto(`/user-info/${bob.id}`)
  await page.getByRole('tab', { name: 'Moderation' }).click()
  const silenced = page.getByRole('switch', { name: 'Silence' })
  await page.getByRole('textbox', { name: 'Moderation note' }).fill('Talked to him')
  instance.fail('admin/silence-user', { message: 'Not now', code: 'BUSY', id: 'x1' })
  // In the first round the server refuses, so the switch has to fall back to off; in the second it
  // accepts, and the switch stays on.
  for (const isTaken of [false, true]) {
    await page.getByText('Silence', { exact: true }).click()
    await expect(page.getByRole('dialog', { name: '@bob' })).toBeVisible()
    await page.getByRole('button', { name: 'OK' }).click()
    if (!isTaken)
      await page.getByRole('button', { name: 'Got it!' }).click()
    await expect(silenced).toBeChecked({ checked: isTaken })
  }
  instance.fail('admin/update-user-note', { message: 'Not now', code: 'BUSY', id: 'x1' })
  await page.getByRole('button', { name: 'Save' }).click()
  await page.getByRole('button', { name: 'Got it!' }).click()
  await page.getByRole('button', { name: 'Save' }).click()
  await expect.poll(() => instance.act('amy', 'admin/show-user', { userId: bob.id })).toMatchObject({ moderationNote: 'Talked to him' })

  await page.getByRole('button', { name: 'Reset password' }).click()
  const answer = page.getByRole('dialog').getByText(/[0-9a-f]{16}/)
  const password = /[0-9a-f]{16}/.exec(await answer.textContent() ?? '')![0]
  // The dialog shows the new password, 16 hexadecimal digits. Signing in with it proves that it
  // has replaced the old one.
  await expect(instance.act('bob', 'signin', { username: 'bob', password })).resolves.toBeTruthy()
})

test('the proxy account shows as the server has it, though the answer was lost', async ({ instance, signIn }) => {
  instance.addUser({ username: 'bob' })
  const page = await signIn('amy', { path: '/admin/proxy-account', profile: { isAdmin: true } })
  // The change is made but its answer is lost, so the page can show bob only by asking the server
  // again.
  instance.lose('admin/update-meta')
  await page.getByRole('main').getByRole('button', { name: 'Choose an account' }).click()
  await page.getByRole('dialog').getByRole('textbox').first().fill('bob')
  await page.getByRole('dialog').getByText('@bob').first().click()
  await page.getByRole('dialog').getByRole('button', { name: 'OK' }).click()
  await page.getByRole('button', { name: 'Got it!' }).click()
  await expect(page.getByRole('main').getByText('@bob')).toBeVisible()
})

test.describe('with a sample world', () => {
  test.use({ instanceOptions: { sample: true } })

  test('moderators deal with emoji that a search no longer shows, and filter the servers that the instance knows', async ({ instance, signIn }) => {
    const page = await signIn('theo', { path: '/admin/emojis' })
    await page.getByText('Select mode').click()
    await page.getByRole('button', { name: 'otter' }).click()
    await page.getByRole('searchbox', { name: 'Search' }).fill('party')
    // The search hides the otter, but it stays selected: the question before deleting has to name
    // both emoji.
    await expect(page.getByRole('button', { name: 'otter' })).toBeHidden()
    await page.getByRole('button', { name: 'party' }).click()
    await page.getByRole('button', { name: 'Delete' }).click()
    await expect(page.getByRole('dialog')).toContainText(':otter: :party:')
    await page.getByRole('dialog').getByRole('button', { name: 'OK' }).click()
    await expect.poll(() => instance.world.meta.emojis.filter(({ name }) => ['otter', 'party'].includes(name))).toEqual([])
    // The emoji of this window follow, too.
    await page.waitForFunction(() => !localStorage.instance.includes('otter.svg'))

    await page.getByRole('searchbox', { name: 'Search' }).fill('')
    await expect(page.getByRole('button', { name: 'sleepy' }).first()).toBeVisible()
    await page.getByRole('tab', { name: 'Remote' }).click()
    await page.getByRole('main').getByRole('button', { name: 'feather' }).click()
    await page.getByRole('menuitem', { name: 'Import' }).click()
    await expect.poll(() => instance.world.meta.emojis.some(({ name }) => name === 'feather')).toBe(true)
    await page.getByRole('tab', { name: 'Local' }).click()
    await expect(page.getByRole('button', { name: 'feather' })).toBeVisible()

    await page.goto('/admin/federation')
    await expect(page.getByRole('link', { name: 'far.example' })).toBeVisible()
    // The list starts with a filter that leaves this server out. Choosing All below brings it in.
    await expect(page.getByRole('link', { name: 'silent.example' })).toBeHidden()
    await page.getByRole('combobox', { name: 'State' }).press('Enter')
    await page.getByRole('menuitem', { name: 'All' }).click()
    await expect(page.getByRole('link', { name: 'silent.example' })).toBeVisible()
  })

  test('the chosen chart of a server is still there after a look at its people', async ({ signIn }) => {
    const page = await signIn('theo', { path: '/instance-info/far.example' })
    const chart = page.getByRole('combobox', { name: 'Charts' })
    const open = (tab: string) => page.getByRole('tab', { name: tab }).click()
    await open('Charts')
    await chart.press('Enter')
    await page.getByRole('menuitem', { name: 'Cumulative total cache size' }).click()
    await open('Users')
    // Waits until the chart is gone, so that the check below reads one that was built anew and not
    // the old one still on the page.
    await expect(chart).toHaveCount(0)
    await open('Charts')
    await expect(chart.locator('option:checked')).toHaveText('Cumulative total cache size')
  })
})
