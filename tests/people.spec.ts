/*
 * Plays through what one person can do to another or learn of them: follow, ask, block, report,
 * hover, look at a page. The tests put people and posts into the instance first, then open windows
 * with signIn or visit and check what these show. The same instance object steers the server
 * meanwhile: act does something as a named user without a window, hold keeps an endpoint's answer
 * back until the function it returned is called, and dropSockets cuts the connections. A fail or a
 * hold has to be set before the click that is to meet it.
 */
import type { NowPlayingSong } from '@/core/api/records/music'
import { storeUpload } from '../instance/drive/drive'
import { createPerson } from '../instance/users/people'
import { expect, test } from './fixture'

test('following settles by what the server tells, in every window', async ({ instance, signIn }) => {
  instance.addUser({ username: 'bob', name: 'Bob :otter:' })
  const amy = await signIn('amy', { path: '/@bob' })
  await expect(amy).toHaveTitle('Bob (@bob) | Pruffo')
  // A second window of the same account shows whether a change also reaches a window in which
  // nobody has clicked.
  const elsewhere = await signIn('amy', { path: '/@bob' })
  // Names are matched in part and without regard to case, so 'Follow' without exact would find
  // 'Unfollow' too, and the check would pass in the wrong state.
  await expect(elsewhere.getByRole('button', { name: 'Follow', exact: true })).toBeVisible()

  // The refusal is used up by one request: the next click on Follow goes through without anything
  // being reset.
  instance.fail('following/create', { message: 'They have blocked you.' })
  await amy.getByRole('button', { name: 'Follow', exact: true }).click()
  await expect(amy.getByText('They have blocked you.')).toBeVisible()
  // Enter dismisses the message. The next click waits until nothing lies over the button any more.
  await amy.keyboard.press('Enter')

  // The event comes before the answer, which must not undo it.
  const release = instance.hold('following/create')
  await amy.getByRole('button', { name: 'Follow', exact: true }).click()
  await expect(elsewhere.getByRole('button', { name: 'Unfollow' })).toBeVisible()
  release()
  // Enabled says more than visible: a button may bear its new name while it still waits for the
  // answer.
  await expect(amy.getByRole('button', { name: 'Unfollow' })).toBeEnabled()

  // Pressed by key, as the focus has to be back on this button, by then named Follow, once the
  // dialog has closed.
  await amy.getByRole('button', { name: 'Unfollow' }).press('Enter')
  await expect(amy.getByRole('dialog')).toContainText('unfollow Bob?')
  await amy.getByRole('dialog').getByRole('button', { name: 'OK' }).press('Enter')
  await expect(amy.getByRole('button', { name: 'Follow', exact: true })).toBeEnabled()
  await expect(amy.getByRole('button', { name: 'Follow', exact: true })).toBeFocused()
  await expect(elsewhere.getByRole('button', { name: 'Follow', exact: true })).toBeEnabled()

  // Nobody hears of it while the connection is lost.
  instance.dropSockets()
  // act wants an id and not a username, and instance.signIn is used here just to look that up.
  // With no event to go by, the button can turn only if the client asks anew once it is connected
  // again.
  await instance.act('amy', 'following/create', { userId: instance.signIn('bob')!.user.id })
  await expect(amy.getByRole('button', { name: 'Unfollow' })).toBeVisible()
  // Here the one who is followed acts: bob drops amy, so the id is hers, and her window has to
  // return to Follow without a click.
  await instance.act('bob', 'following/invalidate', { userId: instance.signIn('amy')!.user.id })
  await expect(amy.getByRole('button', { name: 'Follow', exact: true })).toBeVisible()
})

test('a locked account is asked, and can be asked no longer', async ({ instance, signIn }) => {
  instance.addUser({ username: 'bob', isLocked: true })
  const amy = await signIn('amy', { path: '/@bob' })

  await amy.getByRole('button', { name: 'Send follow request' }).click()
  // One press withdraws the request, with no dialog in between as there is for Unfollow.
  await amy.getByRole('button', { name: 'Follow request pending' }).press('Enter')
  await expect(amy.getByRole('button', { name: 'Send follow request' })).toBeEnabled()

  await amy.getByRole('button', { name: 'Send follow request' }).click()
  await expect(amy.getByRole('button', { name: 'Follow request pending' })).toBeEnabled()
  // Another window takes it back, and this one finds out by trying the same.
  await instance.act('amy', 'following/requests/cancel', { userId: instance.signIn('bob')!.user.id })
  // The button has to end at 'Send follow request' although there is nothing left to cancel; the
  // click after this waits for a button of that name.
  await amy.getByRole('button', { name: 'Follow request pending' }).press('Enter')
  await amy.getByRole('button', { name: 'Send follow request' }).click()
  await expect(amy.getByRole('button', { name: 'Follow request pending' })).toBeEnabled()

  const { id: userId } = instance.signIn('amy')!.user
  await instance.act('bob', 'following/requests/accept', { userId })
  await expect(amy.getByRole('button', { name: 'Unfollow' })).toBeEnabled()
  await expect(amy.getByRole('link', { name: '1 Followers' })).toBeVisible()
  // Posted while the page is already open, so it has to appear there without a reload.
  instance.addNote({ by: 'bob', text: 'Come in' })
  await expect(amy.getByText('Come in')).toBeVisible()
})

test('whom a newcomer has followed stays so while more people are looked up', async ({ instance, signIn }) => {
  instance.addUser({ username: 'bob' })
  const amy = await signIn('amy', { path: '/onboarding/follow-suggestions' })
  // With bob as the one person to suggest there is a single such button. Two would make the
  // locator ambiguous, and the click would fail.
  await amy.getByRole('button', { name: 'Follow', exact: true }).click()
  await expect(amy.getByRole('button', { name: 'Unfollow' })).toBeVisible()
  await amy.getByRole('button', { name: 'Show more' }).click()
  // The first request came with the page, the second comes from 'Show more'. Without this wait the
  // last check could pass before anything had been asked again.
  await expect.poll(() => instance.requests.filter(({ endpoint }) => endpoint === 'users/recommendation').length).toBe(2)
  await expect(amy.getByRole('button', { name: 'Unfollow' })).toBeVisible()
})

test('a card tells who it is under the pointer, and stays while it is read', async ({ instance, signIn }) => {
  instance.addUser({ username: 'bob', description: 'Bakes on Sundays' })
  const { id: noteId } = instance.addNote({ by: 'bob', text: 'Good morning' })
  const amy = await signIn('amy')
  // The note doesn't contain these words, so finding them means that the card is open.
  const card = amy.getByText('Bakes on Sundays')
  await amy.getByRole('article').getByRole('link', { name: 'bob' }).first().hover()
  await expect(card).toBeVisible()
  await card.hover()
  // This removes the link that the card was opened from. The pointer rests on the card by now, and
  // that alone has to keep it open.
  await instance.act('bob', 'notes/delete', { noteId })
  await expect(amy.getByText('Good morning')).toBeHidden()
  await expect(card).toBeVisible()
  await amy.mouse.move(5, 5)
  await expect(card).toBeHidden()
})

test('a person\'s own style dresses the client while their page is in front, and loads nothing', async ({ instance, visit }) => {
  // One part of the sheet must be dropped, the import that would fetch from another host, and one
  // must apply, the colour.
  const profileCss = '@import url("https://elsewhere.example/spy.css"); .description { color: rgb(1, 2, 3) }'
  instance.addUser({ username: 'bob', description: 'In colour', profileCss })
  instance.addUser({ username: 'amy', description: 'Plain' })
  instance.addNote({ by: 'bob', text: 'Say hello to @amy' })
  const page = await visit()
  const requested: string[] = []
  // Listening starts before bob's page is opened, so that a request made while his style is first
  // applied is counted as well.
  page.on('request', request => requested.push(request.url()))
  await page.goto('/@bob')

  await expect(page.getByText('In colour')).toHaveCSS('color', 'rgb(1, 2, 3)')
  await page.getByRole('link', { name: '@amy' }).click()
  // amy's description would take on the colour if bob's rule were still in force on her page.
  await expect(page.getByText('Plain', { exact: true })).not.toHaveCSS('color', 'rgb(1, 2, 3)')
  await page.goBack()
  await expect(page.getByText('In colour')).toHaveCSS('color', 'rgb(1, 2, 3)')
  // Checked at the end, when the style has been put on twice, by the first load and by Back.
  expect(requested.filter(url => url.includes('elsewhere'))).toEqual([])
})

test('whoever comes back to a page about somebody or something finds it as it is by then', async ({ instance, signIn }) => {
  instance.addUser({ username: 'bob' })
  const clip = await instance.act('bob', 'clips/create', { name: 'Old', description: 'Old words', isPublic: true })
  // Each change is a function, so that nothing happens until the loop calls it, between leaving
  // the page and coming back.
  const cases = [
    { path: '/@bob', change: () => instance.act('bob', 'i/update', { description: 'New words' }) },
    { path: `/clips/${clip.id}`, change: () => instance.act('bob', 'clips/update', { clipId: clip.id, name: 'New', description: 'New words', isPublic: true }) },
  ]
  const page = await signIn('amy')
  for (const { path, change } of cases) {
    await page.goto(path)
    await expect(page.getByRole('main')).toContainText('bob')
    // Left by a link and not by goto, so the client keeps running and might show what it still has
    // of the page.
    await page.getByRole('navigation').getByRole('link', { name: 'Notifications' }).click()
    await expect(page).toHaveTitle(/Notifications/)
    await change()
    await page.goBack()
    await expect(page.getByText('New words')).toBeVisible()
  }
})

test('a person\'s pictures are cut only where there are more than fit', async ({ instance, visit }) => {
  const bob = createPerson(instance.world, { username: 'bob' })
  // One stored file is enough, as all five notes carry its id. Its content is a single byte, since
  // only the number of pictures counts here.
  const { id } = storeUpload(instance.world, bob, { name: 'Otter', type: 'image/png', content: new Uint8Array(1) })
  for (let count = 1; count <= 5; count++)
    instance.addNote({ by: 'bob', fileIds: [id] })
  const page = await visit({ path: '/@bob', viewport: { width: 375, height: 800 } })
  const more = page.locator('.container').getByRole('button', { name: 'Show more' })
  await expect(more).toBeVisible()
  // The same five pictures are too many at 375 pixels and fit at 1040. Going back to 375 shows
  // that the cut is worked out anew both ways.
  await page.setViewportSize({ width: 1040, height: 800 })
  await expect(more).toBeHidden()
  await page.setViewportSize({ width: 375, height: 800 })
  await expect(more).toBeVisible()
})

test('what is done to a person shows at once in notices and in the next menu', async ({ instance, signIn }) => {
  instance.addUser({ username: 'bob' })
  const amy = await signIn('amy', { path: '/@bob' })
  const menu = amy.locator('main').getByRole('button', { name: 'Menu' }).first()

  // The menu stays open while the data under it changes, so Block is chosen from a menu that was
  // opened before the change.
  await menu.click()
  // Meanwhile the page draws the person anew.
  await instance.act('bob', 'i/update', { description: 'New words' })
  instance.dropSockets()
  await expect(amy.getByText('New words')).toBeVisible()
  await amy.getByRole('menuitem', { name: 'Block' }).click()
  await amy.getByRole('dialog').getByRole('button', { name: 'OK' }).click()
  await expect(amy.getByText('You have blocked this user')).toBeVisible()
  // Opened a second time, the menu has to be built from the person as they are now, with Unblock
  // in place of Block.
  await menu.click()
  await expect(amy.getByRole('menuitem', { name: 'Unblock' })).toBeVisible()
})

test('a report that fails can be sent again', async ({ instance, signIn }) => {
  instance.addUser({ username: 'bob' })
  const amy = await signIn('amy', { path: '/@bob' })
  instance.fail('users/report-abuse', { message: 'Not now' })

  await amy.locator('main').getByRole('button', { name: 'Menu' }).first().click()
  await amy.getByRole('menuitem', { name: 'Report' }).click()
  await amy.getByLabel('Details').fill('Sells my tea')
  await amy.getByRole('button', { name: 'Send' }).click()
  // Closing the message has to lead back to the form, where Send can be pressed again.
  await amy.getByRole('dialog').filter({ hasText: 'Not now' }).getByRole('button', { name: 'Got it!' }).click()
  // Two quick clicks must make one report. Together with the one that failed this gives 2
  // requests; 3 would mean that the second click was sent, too.
  await amy.getByRole('button', { name: 'Send' }).dblclick()
  await expect(amy.getByText('Your report has been sent')).toBeVisible()
  expect(instance.requests.filter(({ endpoint }) => endpoint === 'users/report-abuse')).toHaveLength(2)
})

test('somebody\'s page tells what they listen to, song by song', async ({ instance, signIn }) => {
  const song: NowPlayingSong = { service: 'lastfm', title: 'Low tide', artist: 'The Buoys', url: 'https://music.example/low-tide', isPlaying: true, progressMs: 0 }
  instance.addUser({ username: 'bob', song })
  const page = await signIn('amy', { path: '/@bob' })
  // The open channels are looked up at each call. If none were open, nothing would be sent and the
  // check that follows would fail.
  const tell = (song: NowPlayingSong | null) => {
    for (const { send } of instance.world.stream.openChannels('nowPlayingStream'))
      send('song', song)
  }
  await expect(page.getByText('Low tide')).toBeVisible()
  tell({ ...song, title: 'High tide' })
  await expect(page.getByText('High tide')).toBeVisible()
  // A null stands for no song at all, and the page has to take the last one away.
  tell(null)
  await expect(page.getByText('High tide')).toBeHidden()
})
