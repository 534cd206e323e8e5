/*
 * Checks the pages on which people look around: the search, polls, what is known of another
 * instance, and announcements. Each test first fills the instance with what is to be found, then
 * acts in the page. The last three also refuse a request, cut the connection or change the data
 * behind the page's back, so that it can't get by with what it loaded at first.
 */
import { expect, test } from './fixture'

test('people find what they look for, by typing or by the quick search', async ({ instance, signIn }) => {
  instance.addUser({ username: 'bob', name: 'Bob the Baker' })
  instance.addNote({ by: 'bob', text: 'Fresh loaves #bread' })
  instance.addNote({ by: 'bob', text: 'Rain again' })
  await instance.act('bob', 'channels/create', { name: 'Bakers at night', description: null, bannerId: null })
  const page = await signIn('amy', { path: '/explore' })
  await expect(page.getByRole('heading', { name: 'Popular users' })).toBeVisible()

  await page.getByRole('searchbox', { name: 'Search' }).fill('loaves')
  await expect(page.locator('article')).toHaveCount(1)
  await page.getByRole('searchbox', { name: 'Search' }).fill('baker')
  await expect(page.getByRole('list', { name: 'Users' })).toContainText('Bob the Baker')
  await expect(page.getByRole('list', { name: 'Channels' }).getByRole('link', { name: 'Bakers at night' })).toBeVisible()

  // A tag and a name lead straight to their pages, anything else to the search. The question mark
  // has to arrive as %3F, or it wouldn't be part of the text.
  for (const [text, path] of [['#bread', '/tags/bread'], ['@bob', '/@bob'], ['Rain?', '/search?q=Rain%3F']]) {
    // Takes the focus out of any text field, where an `s` would just be typed.
    await page.locator('#maincontent').focus()
    await page.keyboard.press('s')
    await page.getByRole('dialog').getByRole('searchbox').fill(text!)
    await page.keyboard.press('Enter')
    await expect(page).toHaveURL(instance.url + path)
    await expect(page.getByRole('dialog')).toBeHidden()
  }
})

test('a poll that one has voted in stays where it is, also after Back and a lost connection', async ({ instance, signIn }) => {
  instance.addUser({ username: 'bob' })
  const ask = (text: string) => instance.addNote({ by: 'bob', text, poll: { choices: ['Yes', 'No'], multiple: false } })
  ask('Tea?')
  ask('Rain?')
  const page = await signIn('amy', { path: '/explore' })
  await page.getByRole('tab', { name: 'Poll' }).click()
  const polls = page.locator('article')
  // A list of patterns checks number and order at once: the newest poll is first, so Tea has to
  // stay last throughout.
  await expect(polls).toHaveText([/Rain\?/, /Tea\?/])
  await polls.last().getByRole('button', { name: 'Yes' }).click()
  await page.getByRole('dialog').getByRole('button', { name: 'OK' }).click()
  await expect(polls.last()).toContainText('Voted')
  await page.getByRole('navigation').getByRole('link', { name: 'Notifications' }).click()
  await expect(page).toHaveTitle(/Notifications/)
  // Asked while the list isn't shown. After Back it has to be on top, with the poll voted in still
  // in its place.
  ask('Snow?')
  await page.goBack()
  await expect(polls).toHaveText([/Snow\?/, /Rain\?/, /Tea\?/])
  instance.dropSockets()
  // Asked right after the connection is cut, so the page has to catch up on it later.
  ask('Wind?')
  await expect(polls).toHaveText([/Wind\?/, /Snow\?/, /Rain\?/, /Tea\?/])
})

test('a moderator\'s switch shows what the server holds, and keeps what others blocked', async ({ instance, signIn }) => {
  instance.addUser({ username: 'amy', isModerator: true })
  instance.addUser({ username: 'wren', host: 'far.example' })
  const now = new Date().toISOString()
  instance.world.db.instances.add({ id: 'far', host: 'far.example', name: null, description: null, iconUrl: 'javascript:alert(1)', faviconUrl: null, themeColor: null, softwareName: null, softwareVersion: null, maintainerName: null, maintainerEmail: null, isSuspended: false, isNotResponding: false, caughtAt: now, infoUpdatedAt: null, lastCommunicatedAt: now, latestRequestSentAt: null, latestRequestReceivedAt: null, latestStatus: null })
  const page = await signIn('amy', { path: '/instance-info/far.example' })
  const block = page.getByRole('switch', { name: 'Block this instance' })

  // The refused request must not leave the switch on. The next click gets through.
  instance.fail('admin/update-meta', { message: 'Not now', code: 'BUSY', id: 'x1' })
  await page.getByText('Block this instance').click()
  await page.getByRole('button', { name: 'Got it!' }).click()
  await expect(block).not.toBeChecked()

  // Blocked by somebody else after the page has loaded. If the switch sent the list as it was
  // then, with far.example added, spam.example would be lost.
  instance.world.meta.blockedHosts.push('spam.example')
  await page.getByText('Block this instance').click()
  await expect(block).toBeChecked()
  await expect.poll(() => instance.world.meta.blockedHosts).toEqual(['spam.example', 'far.example'])
})

test('an announcement is read once, and visitors read it without an account', async ({ instance, signIn, visit }) => {
  instance.world.db.announcements.add({ id: 'a1', title: 'Tea at four', text: 'Bring **cups**.', imageUrl: null })
  const page = await signIn('amy', { path: '/announcements' })
  instance.fail('i/read-announcement')
  await page.getByRole('button', { name: 'Got it!' }).click()
  // It comes back, since the server still calls it new.
  await page.getByRole('button', { name: 'Got it!' }).press('Enter')
  await expect(page.getByRole('button', { name: 'Got it!' })).toBeHidden()
  // The reload asks the server again, so the missing mark shows that the reading was stored, not
  // just hidden in the page.
  await page.reload()
  await expect(page.getByText('Tea at four')).toBeVisible()
  await expect(page.getByText('🆕')).toBeHidden()

  const visitor = await visit({ path: '/announcements' })
  await expect(visitor.getByRole('article').filter({ hasText: 'Tea at four' }).first()).toBeVisible()
  // Without an account there is nobody for whom the reading could be noted.
  await expect(visitor.getByRole('button', { name: 'Got it!' })).toBeHidden()
})
