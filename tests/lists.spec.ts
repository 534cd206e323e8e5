/*
 * Leads people through the pages for lists, groups and follow requests, and compares the screen
 * with what the test's server holds. The helpers at the top work on the last dialog or button of a
 * kind: a test presses, answers or picks somebody, then waits for the page to show the result.
 * Behind the browser's back, instance.act() does something in another person's name,
 * instance.fail() lets a request fail, and instance.requests tells what was asked.
 */
import type { Page } from '@playwright/test'
import { expect, test } from './fixture'

// A dialog before may still be on its way out.
const press = (page: Page, name: string) => page.getByRole('button', { name, exact: true }).last().click()
const dialog = (page: Page) => page.getByRole('dialog').last()
/**
 * The child combinator starts at the row itself, so first children deeper inside aren't taken for
 * titles.
 */
const titles = (page: Page) => page.getByRole('main').getByRole('listitem').locator('> :first-child')

async function answer(page: Page, text: string) {
  await dialog(page).getByRole('textbox').fill(text)
  await press(page, 'OK')
}

/** What lies above a page is closed first. */
async function goBack(page: Page) {
  await expect(page.getByRole('dialog')).toHaveCount(0)
  await page.goBack()
}

/**
 * The handle matches as a part of the button's name, so the person is found whatever else the row
 * says. Nothing is sent back to the test: callers have to wait for the effect themselves.
 */
async function pick(page: Page, username: string) {
  await dialog(page).getByRole('textbox').fill(username)
  await dialog(page).getByRole('button', { name: `@${username}` }).click()
  await dialog(page).getByRole('button', { name: 'OK' }).click()
}

test('people keep lists, whose names and members are right on every page', async ({ instance, signIn }) => {
  instance.addUser({ username: 'bob' })
  instance.addNote({ by: 'bob', text: 'Hello from Bob' })
  const amy = await signIn('amy', { path: '/' })
  const asked = (endpoint: string) => instance.requests.filter(request => request.endpoint === endpoint).length
  await press(amy, 'Lists')
  await amy.getByRole('menuitem', { name: 'Manage lists' }).click()

  // Blanks alone count as no name: the dialog closes and no request goes out.
  await press(amy, 'Create list')
  await answer(amy, '  ')
  await expect(dialog(amy)).toBeHidden()
  expect(asked('users/lists/create')).toBe(0)

  // The failure is used up by the first attempt. The typed name has to be in the field still, so
  // that OK alone is enough to try again.
  instance.fail('users/lists/create', { message: 'Not now' })
  await press(amy, 'Create list')
  await answer(amy, '**Friends**')
  await expect(dialog(amy)).toContainText('Not now')
  await press(amy, 'Got it!')
  await expect(dialog(amy).getByRole('textbox')).toHaveValue('**Friends**')
  await press(amy, 'OK')
  // Were the name read as markup, the link would be called Friends and not be found.
  await amy.getByRole('link', { name: '**Friends**' }).click()

  await press(amy, 'Add a user')
  await pick(amy, 'bob')
  await expect(amy.getByRole('main').getByRole('link', { name: 'bob', exact: true }).last()).toBeVisible()
  await press(amy, 'Rename')
  await answer(amy, 'Old friends')
  await expect(amy).toHaveTitle(/^Old friends/)

  // The page behind was left before bob came in and the list got its new name. It has to show both
  // without a reload.
  await goBack(amy)
  await expect(titles(amy)).toHaveText(['Old friends'])
  await expect(amy.getByRole('img', { name: 'bob avatar' })).toBeVisible()
  await amy.goForward()

  // A refused removal leaves bob's row and its button, so the same press works the second time.
  instance.fail('users/lists/pull', { message: 'Not now' })
  await press(amy, 'Delete: bob')
  await expect(dialog(amy)).toContainText('Not now')
  await press(amy, 'Got it!')
  await press(amy, 'Delete: bob')
  await expect(amy.getByText('There are no users')).toBeVisible()

  await press(amy, 'Delete')
  await expect(dialog(amy)).toContainText('Are you sure that you want to remove "Old friends"?')
  await press(amy, 'OK')
  await expect(amy).toHaveURL('/my/lists')
  await expect(titles(amy)).toHaveCount(0)
  // Back leads to the address of the list that is gone, where an alert has to stand instead of its
  // old content.
  await goBack(amy)
  await expect(amy.getByRole('alert')).toBeVisible()
})

test('who was taken out of a list stays out while the server is asked about it again', async ({ instance, signIn }) => {
  const { id: listId } = await instance.act(instance.addUser({ username: 'amy' }).user.username, 'users/lists/create', { name: 'Friends' })
  const [bob, cat] = ['bob', 'cat'].map(username => instance.addUser({ username }).user.id)
  for (const userId of [bob!, cat!])
    await instance.act('amy', 'users/lists/push', { listId, userId })
  const amy = await signIn('amy', { path: `/my/lists/${listId}` })
  await expect(amy.getByRole('button', { name: 'Delete: cat' })).toBeVisible()
  // Requests are counted from before the removal. The reconnection below accounts for one about
  // people, so a second would be there only because of bob.
  const asked = instance.requests.length
  await press(amy, 'Delete: bob')
  await expect(amy.getByRole('button', { name: 'Delete: bob' })).toBeHidden()
  // With the list's own answer held back, the page can only ask for the members it knows by itself
  // after the connection is lost. Bob mustn't be among them again.
  instance.hold('users/lists/show')
  // Waiting begins before the sockets drop, or the request could pass unseen.
  const people = amy.waitForRequest('**/api/users/show')
  instance.dropSockets()
  // Arrays have to agree in length here too, so bob's id beside cat's would fail.
  expect((await people).postDataJSON()).toMatchObject({ userIds: [cat] })
  // Nobody has asked for the others only because of him.
  expect(instance.requests.slice(asked).filter(({ endpoint }) => endpoint === 'users/show').length).toBeLessThan(2)
})

test('groups are made, joined, handed over and left', async ({ instance, signIn }) => {
  const { user: bob } = instance.addUser({ username: 'bob' })
  const amy = await signIn('amy', { path: '/my/groups' })
  await expect(amy.getByText('You have no groups')).toBeVisible()
  await amy.getByRole('main').getByRole('button', { name: 'Create a group' }).last().click()
  await answer(amy, 'Walkers')
  await amy.getByRole('link', { name: 'Walkers' }).click()
  await expect(amy).toHaveTitle(/^Members/)
  await expect(amy.getByText('@amy', { exact: true })).toBeVisible()
  await expect(amy.getByRole('button', { name: /^Remove/ })).toHaveCount(0)

  await press(amy, 'Invite')
  await pick(amy, 'bob')
  // pick() ends with a click, not with the server's answer. Polling makes sure that there is an
  // invitation whose id bob can accept.
  await expect.poll(() => instance.world.db.groupInvitations.size).toBe(1)
  await instance.act('bob', 'users/groups/invitations/accept', { invitationId: [...instance.world.db.groupInvitations][0]!.id })
  await press(amy, 'Transfer')
  await pick(amy, 'bob')
  await expect.poll(() => [...instance.world.db.groups][0]!.ownerId).toBe(bob.id)

  // Amy's page still offers Rename after the handover, and it's the server that refuses. The
  // dialog for the name stays open beneath the message, hence Cancel; goBack() would wait in vain
  // otherwise.
  await press(amy, 'Rename')
  await answer(amy, 'Mine')
  await expect(dialog(amy)).toContainText('You are not allowed to do this.')
  await press(amy, 'Got it!')
  await press(amy, 'Cancel')

  await goBack(amy)
  // Amy is a plain member now: the name stands there without a link, yet the page mustn't call
  // itself empty.
  await expect(amy.getByRole('link', { name: 'Walkers' })).toHaveCount(0)
  await expect(amy.getByText('Walkers')).toBeVisible()
  await expect(amy.getByText(/You have no groups|nothing to see/)).toHaveCount(0)
  await press(amy, 'Leave group')
  await expect(dialog(amy)).toContainText('Are you sure you want to leave "Walkers"?')
  await press(amy, 'OK')
  await expect(amy.getByText('You have no groups')).toBeVisible()
  // The owner isn't among userIds, so the list is empty although the group lives on with bob.
  expect([...instance.world.db.groups]).toMatchObject([{ userIds: [] }])
})

test('follow requests are answered where they are listed', async ({ instance, signIn }) => {
  // A locked account decides on its followers, so following/create leaves a request rather than a
  // follow.
  const amy = await signIn('amy', { profile: { isLocked: true } })
  for (const username of ['bob', 'cleo', 'dan']) {
    instance.addUser({ username, description: `I am **${username}**` })
    await instance.act(username, 'following/create', { userId: instance.signIn('amy')!.user.id })
  }
  await amy.getByRole('link', { name: 'Follow requests' }).click()
  const rows = amy.getByRole('main').getByRole('listitem')
  await expect(rows).toHaveCount(3)
  // Dan withdraws while his row is still on the screen. Accepting him brings a message, and the
  // row goes all the same: three become two. Bob's failed acceptance below keeps its row for
  // another try.
  await instance.act('dan', 'following/requests/cancel', { userId: instance.signIn('amy')!.user.id })
  await rows.filter({ hasText: '@dan' }).getByRole('button', { name: 'Accept' }).click()
  await press(amy, 'Got it!')
  await expect(rows).toHaveCount(2)
  instance.fail('following/requests/accept', { message: 'Not now' })
  await rows.filter({ hasText: '@bob' }).getByRole('button', { name: 'Accept' }).click()
  await expect(dialog(amy)).toContainText('Not now')
  await press(amy, 'Got it!')
  await rows.filter({ hasText: '@bob' }).getByRole('button', { name: 'Accept' }).click()
  await expect(rows).toHaveCount(1)
  await rows.getByRole('button', { name: 'Reject' }).click()
  await expect(amy.getByText('You don\'t have any pending follow requests')).toBeVisible()
  // Bob's is the one follow: dan withdrew and cleo was rejected.
  expect([...instance.world.db.follows]).toHaveLength(1)
})

test('a new follow request stands first, also after Back', async ({ instance, signIn }) => {
  const amy = await signIn('amy', { profile: { isLocked: true }, path: '/my/follow-requests' })
  const ask = (username: string) => instance.addUser({ username }) && instance.act(username, 'following/create', { userId: instance.signIn('amy')!.user.id })
  const rows = amy.getByRole('main').getByRole('listitem')
  await ask('bob')
  await amy.reload()
  await expect(rows).toHaveText([/@bob/])
  await amy.getByRole('navigation').getByRole('link', { name: 'Notifications' }).click()
  // The list has to be left before cleo asks, so that Back meets a request it hasn't shown yet.
  await expect(amy).toHaveTitle(/Notifications/)
  await ask('cleo')
  await amy.goBack()
  // An array of patterns fixes the number of rows as well as their order.
  await expect(rows).toHaveText([/@cleo/, /@bob/])
})

test('another server\'s link leads to following somebody', async ({ instance, signIn }) => {
  // The question has to show the name with its signs, not as formatted text.
  const { user: bob } = instance.addUser({ username: 'bob', name: '$[x2 **Bob**]' })
  const amy = await signIn('amy', { path: '/authorize-follow?acct=%40bob' })
  await expect(dialog(amy)).toContainText('Are you sure that you want to follow $[x2 **Bob**]?')
  await press(amy, 'OK')
  await expect(amy).toHaveURL('/@bob')
  expect([...instance.world.db.follows]).toMatchObject([{ toId: bob.id }])

  // The name may come without the @ that the link above carried as %40. An unknown one leaves a
  // page with Retry, while no name at all leads home.
  await amy.goto('/authorize-follow?acct=nobody')
  await expect(dialog(amy)).toContainText('There is no such user.')
  await press(amy, 'Got it!')
  await expect(amy.getByRole('button', { name: 'Retry' })).toBeVisible()

  await amy.goto('/authorize-follow')
  await press(amy, 'Got it!')
  await expect(amy).toHaveURL('/')
})
