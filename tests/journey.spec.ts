/*
 * One long walk through the client with two people at once, from signing in over posting and a
 * reaction to a dropped connection. Ben's page has to receive what Amy posts and Amy's what Ben
 * does, without a reload.
 */
import { expect, test } from './fixture'

// Others go without it. Here whatever slides and fades has to get out of the way by itself.
test.use({ contextOptions: { reducedMotion: 'no-preference' } })

test('from signing in to being notified, with a lost connection on the way', async ({ instance, visit, signIn }) => {
  instance.addUser({ username: 'amy', password: 'a long otter song' })
  const ben = await signIn('ben')
  await expect(ben.getByText('No pruffs')).toBeVisible()

  const amy = await visit()
  await amy.getByRole('button', { name: 'Sign In' }).click()
  await amy.getByLabel('Username').fill('amy')
  await amy.getByLabel('Password', { exact: true }).fill('a long otter song')
  await amy.keyboard.press('Enter')

  await amy.getByRole('button', { name: 'Pruff', exact: true }).click()
  await amy.getByRole('dialog').getByRole('textbox').first().fill('The **river** is calm')
  await amy.keyboard.press('Control+Enter')
  // Looks for cards in the main part, so a toast with the same words doesn't count.
  const card = (page: typeof amy, text: string) => page.getByRole('main').getByRole('article').filter({ hasText: text })
  await expect(card(amy, 'The river is calm')).toBeVisible()

  await card(ben, 'The river is calm').getByRole('button', { name: 'Like' }).click()
  await expect(amy.locator('.toast').filter({ hasText: 'is calm' })).toBeVisible()

  // Counts Amy's subscriptions to the timeline. Ben posts after the count has grown, so his note
  // has to come over the new connection.
  const connections = () => instance.frames.filter(({ type, username, body }) => type === 'connect' && username === 'amy' && body.channel === 'hybridTimeline').length
  const before = connections()
  instance.dropSockets()
  await expect.poll(connections).toBeGreaterThan(before)
  await instance.act('ben', 'notes/create', { text: 'Still here' })
  await expect(card(amy, 'Still here')).toBeVisible()
})
