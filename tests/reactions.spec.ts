/*
 * Drives browser pages against a test instance to check how reactions to a note are set, swapped
 * and taken back. What instance.act does for somebody else doesn't enter instance.requests, so
 * that log holds what the pages themselves sent, and the tests compare it with what the pages
 * show. Late, refused and broken off requests are brought about with hold, fail and an aborted
 * route.
 */
import { expect, test } from './fixture'

test('reactions are chosen, replaced and taken back, and others see it at once', async ({ instance, signIn }) => {
  instance.addUser({ username: 'carol' })
  const { id } = instance.addNote({ by: 'carol', text: 'Hello' })
  await instance.act('carol', 'notes/reactions/create', { noteId: id, reaction: '😆' })
  const [amy, bob] = [await signIn('amy', { path: `/notes/${id}` }), await signIn('bob', { path: `/notes/${id}` })]
  const laughs = (page: typeof amy) => page.getByRole('button', { name: '😆', exact: false }).first()
  const sent = () => instance.requests.map(({ endpoint }) => endpoint).filter(endpoint => /reactions\/(?:create|delete)/.test(endpoint))
  // Before its page has subscribed to the note, nobody can tell Bob of a change.
  await expect.poll(() => instance.frames.some(({ type, username }) => /^sr?$/.test(type) && username === 'bob')).toBe(true)

  await amy.getByRole('button', { name: 'Reaction' }).click()
  await amy.getByPlaceholder('Search').fill('party popper')
  await amy.getByPlaceholder('Search').press('Enter')
  const party = bob.getByRole('button', { name: '🎉' })
  await expect(party).toHaveText(/1/)

  await laughs(amy).click()
  await expect(party).toHaveCount(0)
  await expect(laughs(bob)).toHaveText(/2/)
  // A swap costs two requests: 🎉 is created, then deleted, and 😆 is created in its place. Carol's
  // own create went through instance.act and isn't in the list.
  expect(sent()).toEqual(['notes/reactions/create', 'notes/reactions/delete', 'notes/reactions/create'])

  // The refusal leaves Amy's 😆 chosen, so her next click is a second delete and not a create.
  // Bob's count then falls from 2 to 1, which is Carol's.
  instance.fail('notes/reactions/delete')
  await laughs(amy).press('Enter')
  await amy.getByRole('dialog').getByRole('button', { name: 'Got it!' }).click()
  await expect(amy.getByRole('dialog')).toHaveCount(0)
  await laughs(amy).click()
  await expect(laughs(bob)).toHaveText(/1/)
  expect(sent().slice(3)).toEqual(['notes/reactions/delete', 'notes/reactions/delete'])

  await laughs(bob).hover()
  await expect(bob.getByRole('tooltip')).toContainText('carol')
})

test('a right click on a note opens the reactions where people want that, and leaves links their own menu', async ({ instance, signIn }) => {
  instance.addNote({ by: instance.addUser({ username: 'carol' }).user.username, text: 'Hello #world' })
  const page = await signIn('amy', { preferences: { useReactionPickerForContextMenu: true } })
  await page.getByRole('link', { name: '#world' }).click({ button: 'right' })
  // Escape closes the link's menu, so that the next right click lands on the plain text of the
  // note.
  await page.getByRole('menuitem', { name: 'Copy link' }).press('Escape')
  await page.getByText('Hello').click({ button: 'right' })
  await page.getByPlaceholder('Search').press('Escape')
  await expect(page.getByPlaceholder('Search')).toBeHidden()
})

test('a visitor sees who reacted, and changes nothing', async ({ instance, visit }) => {
  instance.addUser({ username: 'carol' })
  const { id } = instance.addNote({ by: 'carol', text: 'Hello' })
  await instance.act('carol', 'notes/reactions/create', { noteId: id, reaction: '😆' })
  const page = await visit({ path: `/notes/${id}` })
  const reaction = page.getByRole('button', { name: '😆' })
  await reaction.click()
  // The click leaves the pointer on the button. Moved to the corner first, it enters the button
  // anew with the hover.
  await page.mouse.move(0, 0)
  await reaction.hover()
  await expect(page.getByRole('tooltip')).toContainText('carol')
  // The slash at the end matters: a request to notes/reactions itself, which changes nothing,
  // wouldn't be counted here.
  expect(instance.requests.filter(({ endpoint }) => endpoint.startsWith('notes/reactions/'))).toEqual([])
})

test('another reaction, pressed while the first is on its way, takes its place', async ({ instance, signIn }) => {
  instance.addUser({ username: 'bob' })
  const { id } = instance.addNote({ by: 'bob', text: 'Hello' })
  await instance.act('bob', 'notes/reactions/create', { noteId: id, reaction: '😆' })
  instance.addUser({ username: 'carol' })
  await instance.act('carol', 'notes/reactions/create', { noteId: id, reaction: '🎉' })
  const amy = await signIn('amy', { path: `/notes/${id}` })
  const release = instance.hold('notes/reactions/create')
  // All three presses come before the first create is answered: 😆 on, 😆 off, 🎉 on. That leaves
  // Bob's 😆 at 1, while Carol's 🎉 and Amy's make 2.
  for (const reaction of ['😆', '😆', '🎉'])
    await amy.getByRole('button', { name: reaction }).click()
  release()
  await expect(amy.getByRole('button', { name: '🎉' })).toHaveText(/2/)
  await expect(amy.getByRole('button', { name: '😆' })).toHaveText(/1/)
})

test('where nobody says whether a reaction got there, its note asks, and no other one', async ({ instance, signIn }) => {
  instance.addUser({ username: 'bob' })
  const notes = Array.from({ length: 6 }, (_, index) => instance.addNote({ by: 'bob', text: `Note ${index}.` }))
  const amy = await signIn('amy')
  const card = amy.locator('article').filter({ hasText: 'Note 4.' })
  // The request is broken off in the browser, so the instance hears nothing of it, and the page
  // can't know whether it got there.
  await amy.route('**/api/notes/reactions/create', route => route.abort())
  await card.getByRole('button', { name: 'Like' }).click()
  const asked = instance.requests.length
  await instance.act('bob', 'notes/reactions/create', { noteId: notes[4]!.id, reaction: '🎉' })
  await amy.getByRole('button', { name: 'Got it!' }).click()
  const shown = () => instance.requests.slice(asked).filter(({ endpoint }) => endpoint === 'notes/show').map(({ body }) => body.noteId)
  await expect.poll(shown).not.toHaveLength(0)
  await amy.unroute('**/api/notes/reactions/create')
  await card.getByRole('button', { name: 'Like' }).click()
  await expect(card.getByRole('button', { name: '⭐' })).toBeVisible()
  // Six notes are on the page, and one question about the fourth index is all that may be sent,
  // even after the second press has succeeded.
  expect(shown()).toEqual([notes[4]!.id])
})
