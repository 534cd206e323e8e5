/*
 * Checks what becomes of people's input when saving doesn't go smoothly: the answer is late,
 * refused or lost, the page is left or loaded again, or somebody else saves meanwhile. On the
 * instance, hold keeps an answer back until the function it returns is called, fail refuses a
 * request, and lose carries it out without telling the page. They have to be set before the press
 * they are meant for. The tests then compare what the page shows with what the instance has
 * stored.
 */
import type { Page } from '@playwright/test'
import type { Instance } from '../instance'
import { samplePictures } from '../instance/drive/samplePictures'
import { addPage } from './addPage'
import { expect, test } from './fixture'

/**
 * Asks the instance past the browser, so this is what is stored and not what Amy's page believes.
 * It also works while her page is offline.
 */
const account = (instance: Instance) => instance.act('amy', 'i', {})
const gotIt = (page: Page) => page.getByRole('dialog').getByRole('button', { name: 'Got it!' }).click()
const ok = (page: Page) => page.getByRole('dialog').getByRole('button', { name: 'OK' }).click()
const save = (page: Page) => page.getByRole('main').getByRole('button', { name: 'Save', exact: true }).click()
/**
 * The question put to somebody whose save would overwrite a value that has changed since the page
 * read it. Some tests wait for it, others check that it stays away.
 */
const asked = (page: Page) => page.getByText('saved elsewhere')

test.describe('what people change back while it\'s being saved is changed back', () => {
  test('for a switch', async ({ instance, signIn }) => {
    const amy = await signIn('amy', { path: '/settings/privacy', profile: { isLocked: true } })
    const approves = amy.getByRole('switch', { name: 'Approve followers' })
    // The instance carries out the change at once and holds only the answer, which is why isLocked
    // can be seen as false before the second press. When the late answer to the first press
    // arrives, it must not undo the second: both the account and the switch have to end at true.
    const release = instance.hold('i/update')
    await approves.press('Space')
    await expect.poll(async () => (await account(instance)).isLocked).toBe(false)
    await approves.press('Space')
    release()
    await expect.poll(async () => (await account(instance)).isLocked).toBe(true)
    await expect(approves).toBeChecked()
  })

  test('for a setting with a button', async ({ instance, signIn }) => {
    // The switch shows the opposite of the stored flag. False means that it's on, so the first
    // press and save store true, and the second ones store false again.
    instance.world.meta.disableRegistration = false
    const amy = await signIn('amy', { path: '/admin/settings', profile: { isAdmin: true } })
    const isOpen = amy.getByRole('switch', { name: 'Let anybody sign up' })
    await isOpen.press('Space')
    const release = instance.hold('admin/update-meta')
    await save(amy)
    await expect.poll(() => instance.world.meta.disableRegistration).toBe(true)
    // The switch is now back where it stood when the page was loaded. Measured against that first
    // value there would be nothing to save, so the next save works only if the page compares with
    // what it has sent since.
    await isOpen.press('Space')
    release()
    // The second save waits until no dialog is open any more, as one could cover the button.
    await amy.getByRole('dialog').waitFor({ state: 'hidden' })
    await save(amy)
    await expect.poll(() => instance.world.meta.disableRegistration).toBe(false)
  })

  test('for a letter too much', async ({ instance, signIn }) => {
    const amy = await signIn('amy', { path: '/settings/css-editor' })
    await amy.getByRole('tab', { name: 'Custom' }).click()
    const border = amy.getByLabel('Avatar border')
    await border.fill('2px solid')
    // The first value has to be stored before the hold is set, or the held request could be this
    // one and not the one with the extra letter.
    await expect.poll(async () => (await account(instance)).profileCss).toContain('2px solid;')
    const release = instance.hold('i/update')
    await border.press('x')
    await expect.poll(async () => (await account(instance)).profileCss).toContain('solidx')
    // The field is back at a value that was saved before, while the instance already has "solidx".
    // The page has to send "2px solid" once more and can't skip it as known.
    await border.press('Backspace')
    release()
    await expect.poll(async () => (await account(instance)).profileCss).toContain('2px solid;')
  })
})

test.describe('what is taken out is out, though the answer to a save was lost', () => {
  test('among muted instances', async ({ instance, signIn }) => {
    const amy = await signIn('amy', { path: '/settings/instance-mute' })
    const hosts = amy.getByRole('textbox')
    await hosts.fill('loud.example\nfriends.example')
    instance.lose('i/update')
    await save(amy)
    await gotIt(amy)
    // Two hosts are stored although the page was told of a failure, so the page and the instance
    // now disagree about what was saved last.
    expect((await account(instance)).mutedInstances).toHaveLength(2)
    // To the page, friends.example was never confirmed. If it took the stored list for somebody
    // else's addition and merged it, the host would come back; the result has to be loud.example
    // alone.
    await hosts.fill('loud.example')
    await save(amy)
    await expect.poll(async () => (await account(instance)).mutedInstances).toEqual(['loud.example'])
  })

  test('among muted words, of which one list was refused', async ({ instance, signIn }) => {
    const amy = await signIn('amy', { path: '/settings/word-mute' })
    // The same locator serves both lists, as the textbox on show is that of the open tab.
    const words = () => amy.getByRole('textbox')
    await words().fill('soup')
    await amy.getByRole('tab', { name: 'Hide' }).click()
    await words().fill('tea')
    // One press saves two lists in two places: the words to hide go to the account and those to
    // collapse to the registry. Only the account's request is refused, so "soup" may be stored
    // while "tea" isn't.
    instance.fail('i/update', { message: 'Not now' })
    await save(amy)
    await gotIt(amy)
    await amy.getByRole('tab', { name: 'Collapse' }).click()
    await words().fill('')
    await save(amy)
    // The second save has to do two different things: send "tea" again, which was refused, and
    // take out "soup", which had got through.
    await expect.poll(async () => (await account(instance)).mutedWords).toEqual([['tea']])
    await expect.poll(() => instance.act('amy', 'i/registry/get-all', { scope: ['client', 'base'] })).toMatchObject({ mutedWords: [] })
  })

  test('on the public profile, with half a line beside it', async ({ instance, signIn }) => {
    const amy = await signIn('amy', { path: '/settings/profile' })
    await amy.getByRole('button', { name: 'Edit profile fields' }).click()
    const label = (number: number) => amy.getByLabel(`Label #${number}`)
    const content = (number: number) => amy.getByLabel(`Content #${number}`)
    // The page has other Save buttons too; the last one is that of the profile fields.
    const saveFields = () => amy.getByRole('button', { name: 'Save', exact: true }).last().click()
    const fields = async () => (await account(instance)).fields
    await label(1).fill('Phone')
    await content(1).fill('0123 456')
    await label(2).fill('Pronouns')
    await saveFields()
    // A row with a label but no content isn't stored, yet it stays in the form. Replacing the
    // form's rows with the two values that came back would lose "Pronouns".
    await expect.poll(fields).toEqual([{ name: 'Phone', value: '0123 456' }])
    await expect(label(2)).toHaveValue('Pronouns')
    // Emptying both halves of the first row removes it from the profile. The second row keeps its
    // number, so label and content #2 still find it afterwards.
    await label(1).fill('')
    await content(1).fill('')
    await content(2).fill('she')
    // The dialog of the save before has to be gone first, or it could get in the way of the next
    // press.
    await amy.getByRole('dialog').waitFor({ state: 'hidden' })
    await saveFields()
    await expect.poll(fields).toEqual([{ name: 'Pronouns', value: 'she' }])
    await amy.getByRole('dialog').waitFor({ state: 'hidden' })
    await content(2).fill('she/her')
    await saveFields()
    await expect.poll(fields).toEqual([{ name: 'Pronouns', value: 'she/her' }])
  })
})

test('what goes out is what stood there at the press, and nobody is asked about their own words', async ({ instance, signIn }) => {
  const amy = await signIn('amy', { profile: { isAdmin: true } })
  const { id } = (await instance.act('amy', 'admin/announcements/create', { title: 'Tea', text: 'Soon', imageUrl: null }))!
  await amy.goto('/admin/announcements')
  const text = amy.getByLabel('Text')
  await text.fill('We meet at five')
  // It's the list that is held here and not the update. Whatever reads the announcements after the
  // press gets its answer only when " at t" has been typed, and that answer must not overwrite the
  // new letters.
  const release = instance.hold('admin/announcements/list')
  await save(amy)
  // The caret goes to the end, because pressSequentially types where it stands, while fill would
  // replace the whole text.
  await text.press('End')
  await text.pressSequentially(' at t')
  release()
  const saved = async () => (await instance.act('amy', 'admin/announcements/list', {})).find(record => record.id === id)!.text
  await expect.poll(saved).toBe('We meet at five')
  // The dialog may have closed by itself before the click, so a click that finds nothing isn't a
  // failure.
  await gotIt(amy).catch(() => {})
  await text.pressSequentially('he river')
  await save(amy)
  // The parts add up: "We meet at five", then " at t" during the save and "he river" after it. A
  // letter lost at any of these moments would show here.
  await expect.poll(saved).toBe('We meet at five at the river')
  await expect(asked(amy)).toBeHidden()
})

test('a text whose answer was lost is typed on without a question', async ({ instance, signIn }) => {
  // Amy has to exist before the page is opened, since she makes the channel that its address
  // names.
  instance.addUser({ username: 'amy' })
  const { id } = await instance.act('amy', 'channels/create', { name: 'Knots', description: 'All', bannerId: null })
  const amy = await signIn('amy', { path: `/channels/${id}/edit` })
  const description = amy.getByLabel('Description')
  await description.fill('All knots')
  instance.lose('channels/update')
  await save(amy)
  await gotIt(amy)
  // The instance has "All knots" and the page last read "All". The difference is Amy's own doing,
  // so the page has to recognise the text it sent and save the longer one without asking.
  await description.fill('All knots, and splices')
  await save(amy)
  await expect.poll(async () => (await instance.act('amy', 'channels/show', { channelId: id })).description).toBe('All knots, and splices')
  await expect(asked(amy)).toBeHidden()
})

test('of two moderators who write about the same person, the second is asked', async ({ instance, signIn }) => {
  const { user } = instance.addUser({ username: 'eve' })
  instance.addUser({ username: 'bob', isModerator: true })
  const amy = await signIn('amy', { path: `/user-info/${user.id}`, profile: { isModerator: true } })
  await amy.getByRole('tab', { name: 'Moderation' }).click()
  const note = amy.getByLabel('Moderation note')
  await note.fill('Sells coins')
  // Bob writes after Amy's page has read the note and before she saves. Written any earlier, his
  // text would be what her page started from, and there would be no conflict.
  await instance.act('bob', 'admin/update-user-note', { userId: user.id, text: 'Was warned' })
  await save(amy)
  await asked(amy).waitFor()
  // No gives up Amy's text and puts the stored one into the field.
  await amy.getByRole('button', { name: 'No', exact: true }).click()
  await expect(note).toHaveValue('Was warned')
})

test('a switch goes back without a connection, and later takes nothing along that another device has changed', async ({ instance, signIn }) => {
  const amy = await signIn('amy', { path: '/settings/profile' })
  const isCat = amy.getByRole('switch', { name: 'cat' })
  // The page has to be complete before the connection goes, as nothing more can be loaded after
  // that.
  await isCat.waitFor()
  await amy.context().setOffline(true)
  // Going offline concerns new requests; the sockets that are already open are dropped separately,
  // so that no news gets through either.
  instance.dropSockets()
  await isCat.press('Space')
  await expect(isCat).not.toBeChecked()
  // This stands for the other device. The page can't hear of it, so its own copy of the
  // description and of isLocked is out of date from here on.
  await instance.act('amy', 'i/update', { description: 'From the phone', isLocked: true })
  await amy.context().setOffline(false)
  // Which of the two buttons there is depends on the kind of message that the lost connection has
  // left.
  await amy.getByRole('button', { name: /^(?:Got it!|Close)$/ }).click()
  await isCat.press('Space')
  // Only isCat may be sent. A save of the whole profile as the page knows it would put back the
  // old description and unlock the account.
  await expect.poll(() => account(instance)).toMatchObject({ isCat: true, description: 'From the phone', isLocked: true })
})

test('a switch shows what the server has when its answer was lost', async ({ instance, signIn }) => {
  const amy = await signIn('amy', { path: '/settings/privacy' })
  const approves = amy.getByRole('switch', { name: 'Approve followers' })
  // A failure is used up by one request. The page has to have asked for the account already, or
  // its first load would take the one meant for the question after the failed save.
  await expect.poll(() => instance.requests.some(({ endpoint }) => endpoint === 'i')).toBe(true)
  instance.fail('i', { status: 502 })
  // The save is refused and the question about the account fails too, so the page can't find out
  // anything and goes back to what it knew: off.
  instance.fail('i/update', { status: 502 })
  await approves.press('Space')
  await gotIt(amy)
  await expect(approves).not.toBeChecked()
  // This time the change does get through and the page can ask, so the switch has to end up on
  // although the save was reported as failed.
  instance.lose('i/update')
  await approves.press('Space')
  await gotIt(amy)
  await expect(approves).toBeChecked()
  expect((await account(instance)).isLocked).toBe(true)
})

test('a value of the registry is one text, also where it\'s a list', async ({ instance, signIn }) => {
  const place = { scope: ['client', 'base'], key: 'tags' }
  instance.addUser({ username: 'amy' })
  await instance.act('amy', 'i/registry/set', { ...place, value: ['a', 'b'] })
  const amy = await signIn('amy', { path: '/registry/value/system/client/base/tags' })
  await amy.getByRole('textbox').fill('["a", "b", "mine"]')
  // Both sides began with a and b. Merged entry by entry, the result would be a, mine and theirs;
  // as one text, the value is either kept or replaced, and Yes stores a, b and mine.
  await instance.act('amy', 'i/registry/set', { ...place, value: ['a', 'theirs'] })
  await save(amy)
  await amy.getByRole('dialog').getByRole('button', { name: 'OK' }).click()
  await asked(amy).waitFor()
  await amy.getByRole('button', { name: 'Yes', exact: true }).click()
  await expect.poll(() => instance.act('amy', 'i/registry/get', place)).toEqual(['a', 'b', 'mine'])
})

test('a post waits for the picture that is on its way, unless that isn\'t wanted any more', async ({ instance, signIn }) => {
  const amy = await signIn('amy', { path: '/gallery/new' })
  await amy.getByRole('textbox', { name: 'Title' }).fill('Two')
  const attach = async (name: string) => {
    // The wait for the file chooser begins before the clicks that open it, because an event that
    // has already passed can't be waited for.
    const choosing = amy.waitForEvent('filechooser')
    await amy.getByRole('button', { name: 'Attach files' }).click()
    await amy.getByRole('menuitem', { name: 'Upload', exact: true }).click()
    await (await choosing).setFiles([{ name, mimeType: 'text/plain', buffer: Buffer.from(name) }])
  }
  await attach('one.txt')
  await expect(amy.getByRole('button', { name: 'Delete: one.txt' })).toBeVisible()
  const busy = amy.getByRole('main').locator('button[aria-busy="true"]')
  const release = instance.hold('drive/files/create')
  await attach('two.txt')
  await attach('three.txt')
  await expect(busy).toBeVisible()
  // With two uploads under way, cancelling one mustn't end the waiting: the button stays busy for
  // two.txt.
  await amy.getByRole('button', { name: 'Cancel: three.txt' }).click()
  await expect(busy).toBeVisible()
  release()
  await expect(amy.getByRole('button', { name: 'Delete: two.txt' })).toBeVisible()
  await amy.getByRole('button', { name: 'Publish' }).click()
  // Published are one.txt and two.txt. A count of 1 would mean that the post hadn't waited, and 3
  // that the cancelled file had come along.
  await expect.poll(() => [...instance.world.db.galleryPosts].map(({ fileIds }) => fileIds.length)).toEqual([2])
})

test('a picture on its way holds nobody up who has thrown away what it was for', async ({ instance, signIn }) => {
  const amy = await signIn('amy', { path: '/pages/new' })
  const title = amy.getByRole('textbox', { name: 'Title' })
  await title.fill('Knots')
  // The title outlives the reload, so there is a kept draft for Begin anew to throw away.
  await amy.reload()
  await expect(title).toHaveValue('Knots')
  const release = instance.hold('drive/files/create')
  const choosing = amy.waitForEvent('filechooser')
  await amy.getByRole('button', { name: 'Set thumbnail' }).click()
  await amy.getByRole('menuitem', { name: 'Upload', exact: true }).click()
  await (await choosing).setFiles([{ name: 'one.txt', mimeType: 'text/plain', buffer: Buffer.from('one') }])
  // The upload still has no answer when its page is discarded. Whether that answer comes or not,
  // the new, empty page has to be ready to save.
  await amy.getByRole('button', { name: 'Begin anew' }).click()
  await amy.getByRole('dialog').getByRole('button', { name: 'OK' }).click()
  await expect(title).toHaveValue('')
  release()
  await expect(amy.getByRole('button', { name: 'Save' })).toBeEnabled()
})

test('a channel on its way takes nobody along who reads something else by then, and the next one begins empty', async ({ instance, signIn }) => {
  const amy = await signIn('amy', { path: '/channels/new' })
  await amy.getByLabel('Name').fill('Knots')
  const release = instance.hold('channels/create')
  await amy.getByRole('button', { name: 'Create channel' }).click()
  await amy.getByRole('navigation').getByRole('link', { name: 'Notifications' }).click()
  await expect(amy).toHaveURL(/notifications/)
  release()
  // The dialog shows that the answer has arrived and been dealt with. Only after that does the
  // address prove anything, as a jump to the new channel would have happened by then.
  await amy.getByRole('dialog').waitFor()
  await amy.getByRole('dialog').waitFor({ state: 'hidden' })
  await expect(amy).toHaveURL(/notifications/)
  await amy.goBack()
  // The text has done its duty once the channel exists. Were it still there on the way back,
  // another press could create a second Knots.
  await expect(amy.getByLabel('Name')).toHaveValue('')
  expect([...instance.world.db.channels].map(({ name }) => name)).toEqual(['Knots'])
})

test('a channel whose answer was lost is there once, also when the page was loaded again before the next press', async ({ instance, signIn }) => {
  const amy = await signIn('amy', { path: '/channels/new' })
  await amy.getByLabel('Name').fill('Knots')
  const create = () => amy.getByRole('button', { name: 'Create channel' }).click()
  instance.lose('channels/create')
  await create()
  await gotIt(amy)
  // The reload clears everything the page held in memory, so what it needs to recognise the
  // channel at the next press must have been kept elsewhere, along with the name.
  await amy.reload()
  await expect(amy.getByLabel('Name')).toHaveValue('Knots')
  await create()
  // The form's own address ends in channels/new and is ruled out by the lookahead, so this waits
  // until the browser stands on the channel itself.
  await expect(amy).toHaveURL(/channels\/(?!new)/)
  expect([...instance.world.db.channels].map(({ name }) => name)).toEqual(['Knots'])
})

// Each row names the thing, its page, the endpoint whose answer gets lost and the steps that open
// the dialog for its name. As const keeps the endpoints as exact strings and the rows as tuples.
for (const [what, path, endpoint, open] of [
  ['list', '/my/lists', 'users/lists/create', (page: Page) => page.getByRole('button', { name: 'Create list' }).click()],
  ['folder', '/my/drive', 'drive/folders/create', async (page: Page) => {
    await page.getByRole('button', { name: 'Menu' }).last().click()
    await page.getByRole('menuitem', { name: 'Create a folder' }).click()
  }],
] as const) {
  test(`a ${what} whose answer was lost is there once when its name is sent again`, async ({ instance, signIn }) => {
    const amy = await signIn('amy', { path })
    await open(amy)
    // The name has a blank at the end, so a search for what has already got there has to find it
    // in spite of that.
    await amy.getByRole('dialog').getByRole('textbox').fill('Friends ')
    instance.lose(endpoint)
    await ok(amy)
    await gotIt(amy)
    // The dialog is still open with its text, and the same name goes out a second time. The match
    // by text also finds part of a name, so a double with or without the blank would make the
    // count 2.
    await ok(amy)
    await expect(amy.getByRole('dialog')).toHaveCount(0)
    await expect(amy.getByRole('main').getByText('Friends')).toHaveCount(1)
  })
}

test('what was deleted is gone at the next press, though nobody has heard of it', async ({ instance, signIn }) => {
  const { user: { id: userId } } = instance.addUser({ username: 'amy' })
  const { id: pageId } = await addPage(instance)
  // A gallery post needs a file of its owner, and putting one straight into the store saves an
  // upload.
  instance.world.db.files.add({ ...samplePictures.dawn!.file, id: 'file', userId, createdAt: new Date().toISOString() })
  const { id: postId } = await instance.act('amy', 'gallery/posts/create', { title: 'Dawn', description: null, fileIds: ['file'], isSensitive: false })
  const amy = await signIn('amy')
  for (const [editor, endpoint, list] of [
    [`/pages/edit/${pageId}`, 'pages/delete', /\/pages$/],
    [`/gallery/${postId}/edit`, 'gallery/posts/delete', /\/gallery$/],
  ] as const) {
    await amy.goto(editor)
    const remove = async () => {
      await amy.getByRole('button', { name: 'Delete', exact: true }).last().click()
      await ok(amy)
    }
    instance.lose(endpoint)
    await remove()
    await gotIt(amy)
    // At this press the record is already gone. The page has to take that as done and go on to the
    // list, since another error would leave people in an editor for something that doesn't exist.
    await remove()
    await expect(amy).toHaveURL(list)
  }
})

test('whoever hears nothing of a new announcement sees that it has got there', async ({ instance, signIn }) => {
  const amy = await signIn('amy', { path: '/admin/announcements', profile: { isAdmin: true } })
  await amy.getByRole('button', { name: 'Add' }).click()
  await amy.getByLabel('Title').fill('Tea')
  instance.lose('admin/announcements/create')
  await save(amy)
  await gotIt(amy)
  // Two titles are on the page: the unsaved form, which was told of a failure, and the
  // announcement that has arrived after all.
  await expect(amy.getByLabel('Title')).toHaveCount(2)
  await amy.getByRole('main').getByRole('button', { name: 'Delete' }).first().click()
  await amy.getByRole('dialog').getByRole('button', { name: 'OK' }).click()
  // The first one is deleted without touching the instance, which still has its one announcement.
  // The check needs exactly one matching field, so it also waits until the other has gone.
  await expect(amy.getByLabel('Title')).toHaveValue('Tea')
  expect(await instance.act('amy', 'admin/announcements/list', {})).toHaveLength(1)
})

test('what people do shows where it has got there, though its answer was lost', async ({ instance, signIn }) => {
  instance.addUser({ username: 'ben' })
  const { id: channelId } = await instance.act('ben', 'channels/create', { name: 'Knots', description: null, bannerId: null })
  const amy = await signIn('amy')
  // Exact is needed here, because a looser match for "Follow" would find "Unfollow" as well.
  const button = (name: string) => amy.getByRole('main').getByRole('button', { name, exact: true })

  const { id: listId } = await instance.act('amy', 'users/lists/create', { name: 'Friends' })
  await instance.act('amy', 'users/lists/push', { listId, userId: instance.signIn('ben')!.user.id })
  await amy.goto(`/my/lists/${listId}`)
  instance.lose('users/lists/pull')
  await button('Delete: ben').click()
  await gotIt(amy)
  await expect(amy.getByText('There are no users')).toBeVisible()

  await amy.goto(`/channels/${channelId}`)
  instance.lose('channels/follow')
  await button('Follow').click()
  await gotIt(amy)
  await expect(button('Unfollow')).toBeVisible()

  // The connection is away for longer than people read of it.
  await amy.route('**/api/channels/unfollow', async (route) => {
    // The request is passed on and its effect takes place, then the connection goes before the
    // page gets the answer. Other than with lose, the page can't ask afterwards either.
    await route.fetch()
    await amy.context().setOffline(true)
    instance.dropSockets()
    await route.abort()
  })
  await button('Unfollow').click()
  await gotIt(amy)
  await expect(amy.getByRole('dialog')).toHaveCount(0)
  await amy.context().setOffline(false)
  // The button still has to be put right once the connection is back, though the message about it
  // was closed long ago.
  await expect(button('Follow')).toBeVisible()

  // Nobody needs to hear of an answer that others have given meanwhile.
  await amy.goto('/@ben')
  instance.lose('following/create')
  await button('Follow').click()
  await expect(button('Unfollow')).toBeEnabled()
  await expect(amy.getByRole('dialog')).toHaveCount(0)
})

test('a press counts once, though the page was looked at again before its answer', async ({ instance, signIn }) => {
  const { user: { id: userId } } = instance.addUser({ username: 'ben' })
  instance.world.db.files.add({ ...samplePictures.dawn!.file, id: 'dawn', userId, createdAt: new Date().toISOString() })
  const channel = await instance.act('ben', 'channels/create', { name: 'Knots', description: null, bannerId: null })
  const post = await instance.act('ben', 'gallery/posts/create', { title: 'Dawn', description: null, fileIds: ['dawn'], isSensitive: false })
  const amy = await signIn('amy')
  const button = (name: string) => amy.getByRole('main').getByRole('button', { name, exact: true })
  const cases = [
    { path: `/channels/${channel.id}`, press: 'Follow', endpoint: 'channels/follow', look: 'channels/show', after: 'Unfollow' },
    { path: `/gallery/${post.id}`, press: 'Like', endpoint: 'gallery/posts/like', look: 'gallery/posts/show', after: 'Remove like 1' },
  ]
  for (const { path, press, endpoint, look, after } of cases) {
    await amy.goto(path)
    const release = instance.hold(endpoint)
    const pressed = amy.waitForRequest(`**/api/${endpoint}`)
    await button(press).click()
    // The drop may only come after the request has left the page, or the press would meet a broken
    // connection rather than a late answer.
    await pressed
    const looked = amy.waitForResponse(`**/api/${look}`)
    // Without its sockets the page connects again and looks the thing up once more. That look
    // already contains the press, whose own answer is still held.
    instance.dropSockets()
    await looked
    release()
    // The like has to end at 1. Counted from the fresh look and then again from the late answer,
    // it would be 2.
    await expect(button(after)).toBeEnabled()
  }
})
