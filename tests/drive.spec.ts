/*
 * Works through the drive as people do, with menus, drags and file choosers, and compares what the
 * page shows with what the instance has stored. The helpers at the top open the drive's menu and
 * build uploads and folders on it; uploading returns as soon as the files are chosen, so tests
 * wait for the file's button before they use it. Failures are arranged before the step that meets
 * them, either as an answer of the instance or as a request that gets none. Where order matters, a
 * test holds an answer back and releases it after the competing change.
 */
import type { Page } from '@playwright/test'
import { samplePictures } from '../instance/drive/samplePictures'
import { addPage } from './addPage'
import { drop } from './drop'
import { installFakePhone } from './fakePhone'
import { expect, test } from './fixture'

/**
 * The content is the name, so files with different names also differ in content.
 */
const textFile = (name: string) => ({ name, mimeType: 'text/plain', buffer: Buffer.from(name) })
/**
 * A string matches part of the button's name, so a file or folder is still found when its button
 * says more than its name.
 */
const file = (page: Page, name: string) => page.getByRole('button', { name })

async function driveMenu(page: Page, item: string) {
  // The one before may still be going.
  await expect(page.getByRole('menu')).toHaveCount(0)
  await page.getByRole('button', { name: 'Menu' }).last().click()
  await page.getByRole('menuitem', { name: item }).click()
}

async function uploadFiles(page: Page, ...files: ReturnType<typeof textFile>[]) {
  // Waiting has to begin before the click that opens the chooser, or the event could pass
  // unnoticed. It is awaited after the click, because before it would never end.
  const choosing = page.waitForEvent('filechooser')
  await driveMenu(page, 'Upload')
  await (await choosing).setFiles(files)
}

const upload = (page: Page, ...names: string[]) => uploadFiles(page, ...names.map(textFile))

async function createFolder(page: Page, name: string) {
  await driveMenu(page, 'Create a folder')
  await page.getByRole('dialog').getByRole('textbox').fill(name)
  await page.keyboard.press('Enter')
  // Callers drag onto the folder or open it right away, so it has to be there when this returns.
  await expect(file(page, name)).toBeVisible()
}

test('files are uploaded, sorted into folders and deleted, and another window follows', async ({ signIn }) => {
  const page = await signIn('amy', { path: '/my/drive' })
  // This window is never reloaded and does little itself, so what changes in it has to come from
  // the server.
  const other = await signIn('amy', { path: '/my/drive' })
  await expect(page.getByText('Your Drive is empty')).toBeVisible()

  await upload(page, 'one.txt', 'two.txt')
  await expect(file(other, 'one.txt')).toBeVisible()
  await createFolder(page, 'Texts')
  await expect(file(other, 'Texts')).toBeVisible()

  await file(page, 'one.txt').dragTo(file(page, 'Texts'))
  for (const window of [page, other])
    await expect(file(window, 'one.txt')).toBeHidden()

  await file(page, 'Texts').click()
  await expect(page).toHaveTitle(/Texts/)
  await expect(file(page, 'one.txt')).toBeVisible()
  await expect(file(page, 'two.txt')).toBeHidden()

  await driveMenu(page, 'Delete this folder')
  // The folder still holds one.txt, so it stays. The file is deleted first, and the same menu item
  // works further down.
  await expect(page.getByText('Since this folder is not empty, it can not be deleted.')).toBeVisible()
  await page.getByRole('button', { name: 'Got it!' }).click()

  await file(page, 'one.txt').click()
  await page.getByRole('menuitem', { name: 'Delete', exact: true }).click()
  await page.getByRole('button', { name: 'OK' }).click()
  await expect(page.getByText('This folder is empty')).toBeVisible()

  // The other window stands inside the folder while it is renamed and deleted. Its title has to
  // follow, and then it has to fall back to the top, where two.txt is.
  await file(other, 'Texts').click()
  await driveMenu(page, 'Rename this folder')
  await page.getByRole('dialog').getByRole('textbox').fill('Letters')
  await page.keyboard.press('Enter')
  await expect(other).toHaveTitle(/Letters/)
  await driveMenu(page, 'Delete this folder')
  for (const window of [page, other])
    await expect(file(window, 'two.txt')).toBeVisible()
})

test('what happened while the connection was lost shows when it is back', async ({ instance, signIn }) => {
  const page = await signIn('amy', { path: '/my/drive' })
  await upload(page, 'one.txt', 'two.txt')
  await expect(page.getByText('.txt')).toHaveCount(2)
  await page.context().setOffline(true)
  // Dropping the sockets cuts the connection that is open, and being offline keeps the page from
  // making a new one. The calls below don't go through the browser, so they still reach the
  // instance.
  instance.dropSockets()
  const { id } = (await instance.act('amy', 'drive/files', {}))[0]!
  await instance.act('amy', 'drive/files/delete', { fileId: id })
  await instance.act('amy', 'drive/folders/create', { name: 'Texts' })
  await page.context().setOffline(false)
  await expect(file(page, 'Texts')).toBeVisible()
  await expect(page.getByText('.txt')).toHaveCount(1)

  // An answer that is older than what the stream tells brings nothing back.
  const release = instance.hold('drive/files')
  // Both waits start before the sockets drop, because the page asks again by itself once it has
  // reconnected.
  const asked = page.waitForRequest('**/api/drive/files')
  const answered = page.waitForResponse('**/api/drive/files')
  const isListening = () => instance.frames.some(({ type, body }) => type === 'connect' && body.channel === 'drive')
  // Without emptying the record, the connect frame of the earlier connection would count as the
  // new one.
  instance.frames.splice(0)
  instance.dropSockets()
  await asked
  // The file may go only when the page has asked and listens again: the held request is then the
  // older one, and the stream can tell of the deletion.
  await expect.poll(isListening).toBe(true)
  // This call returns although the page's own request for the files is still held.
  const [left] = await instance.act('amy', 'drive/files', {})
  await instance.act('amy', 'drive/files/delete', { fileId: left!.id })
  await expect(page.getByText('.txt')).toHaveCount(0)
  release()
  await answered
  // A count of 0 is true already, before the late answer has been dealt with. The folder is a
  // later event to wait for, so the last check comes after the page had its chance to bring the
  // file back.
  await instance.act('amy', 'drive/folders/create', { name: 'Pictures' })
  await expect(file(page, 'Pictures')).toBeVisible()
  await expect(page.getByText('.txt')).toHaveCount(0)
})

test('files can be dropped anywhere, also after something was moved', async ({ signIn }) => {
  const page = await signIn('amy', { path: '/my/drive' })
  await upload(page, 'one.txt')
  await createFolder(page, 'Texts')
  // This drag within the page comes first, so that anything it leaves behind would get in the way
  // of the drops from outside.
  await file(page, 'one.txt').dragTo(file(page, 'Texts'))
  await expect(file(page, 'one.txt')).toBeHidden()

  await drop(page.getByRole('main'), { file: 'package.json' })
  await expect(file(page, 'package.json')).toBeVisible()
  // Dropped on a folder the file lands inside it, while the one dropped on the main area went to
  // the folder on show.
  await drop(file(page, 'Texts'), { file: 'index.html' })
  await file(page, 'Texts').click()
  await expect(file(page, 'index.html')).toBeVisible()
})

test('a move that the server refuses puts the file back', async ({ instance, signIn }) => {
  const page = await signIn('amy', { path: '/my/drive' })
  await upload(page, 'one.txt')
  await createFolder(page, 'Texts')
  instance.fail('drive/files/update', { message: 'Not now.' })
  await file(page, 'one.txt').dragTo(file(page, 'Texts'))
  await expect(page.getByText('Not now.')).toBeVisible()
  await page.getByRole('button', { name: 'Got it!' }).click()
  // The refused move must not leave the file hidden: it has to be back beside the folder.
  await expect(file(page, 'one.txt')).toBeVisible()
})

test('every upload ends: with a file, or with a reason', async ({ instance, signIn }) => {
  const page = await signIn('amy', { path: '/my/drive' })
  const uploads = page.getByRole('progressbar')

  // Held uploads can't finish, which keeps both progress bars up long enough to be counted.
  const release = instance.hold('drive/files/create')
  await upload(page, 'slow.txt', 'slower.txt')
  await expect(uploads).toHaveCount(2)
  release()
  await expect(uploads).toHaveCount(0)
  await expect(file(page, 'slower.txt')).toBeVisible()

  // The first failure has no message, so its text has to be found by the id. The second has a
  // message of its own, and that is shown as it is.
  for (const [failure, reason] of [
    [{ id: 'd08dbc37-a6a9-463a-8c47-96c32ab5f064' }, 'Upload failed due to lack of Drive capacity.'],
    [{ message: 'Too large.', code: 'TOO_LARGE', id: 'x1' }, 'Too large.'],
  ] as const) {
    instance.fail('drive/files/create', failure)
    await upload(page, 'refused.txt')
    await expect(page.getByRole('dialog')).toContainText(reason)
    await page.getByRole('button', { name: 'Got it!' }).click()
    // The next round looks for a dialog again and must not find this one.
    await expect(page.getByRole('dialog')).toBeHidden()
    await expect(uploads).toHaveCount(0)
  }

  const dead = 'This server is not responding.'
  // Aborted requests get no answer at all, unlike the refusals above. The route stays for the rest
  // of the test, so the upload from a URL meets it too.
  await page.route('**/drive/files/*', route => route.abort())
  await upload(page, 'lost.txt')
  await expect(page.getByRole('dialog')).toContainText(dead)
  await expect(uploads).toHaveCount(0)
  await page.getByRole('button', { name: 'Got it!' }).click()
  await driveMenu(page, 'From URL')
  await page.getByRole('dialog').getByRole('textbox').fill('https://example.com/lake.jpg')
  await page.keyboard.press('Enter')
  await expect(page.getByRole('dialog').last()).toContainText(dead)
})

test('of several photos those stay that have gone up', async ({ instance, signIn }) => {
  // One picture stands for all three photos, as they are told apart by nothing but the fate of
  // their upload.
  const photo = { webPath: '/static-assets/user-unknown.png', format: 'png' }
  const page = await signIn('amy')
  await page.addInitScript(installFakePhone, { 'Camera.pickImages': { photos: [photo, photo, photo] } })
  // The fake phone is installed when a document loads, so the page that is already open needs a
  // reload.
  await page.reload()
  await page.getByRole('button', { name: 'Pruff' }).first().click()
  await page.getByRole('button', { name: 'Attach' }).click()
  instance.fail('drive/files/create', { message: 'Not now.' })
  await page.getByRole('menuitem', { name: 'Gallery' }).click()
  await expect(page.getByRole('dialog').last()).toContainText('Not now.')
  // One of the three uploads is refused and two files stay, which leaves 16 - 2 = 14.
  await expect(page.getByText('14/16')).toBeVisible()
})

test('photos go up smaller, and as they are when people want it', async ({ instance, signIn }) => {
  const page = await signIn('amy', { path: '/my/drive' })
  const photo = await page.evaluate(async () => {
    const canvas = document.createElement('canvas')
    canvas.width = 4000
    canvas.height = 3000
    canvas.getContext('2d')!.fillRect(0, 0, 10, 10)
    // A data URL has its base64 text after the comma. As a string it can be returned from the
    // browser, and the test turns it into bytes.
    return canvas.toDataURL('image/jpeg').split(',')[1]!
  })
  const photoFile = (name: string) => ({ name, mimeType: 'image/jpeg', buffer: Buffer.from(photo, 'base64') })

  await uploadFiles(page, photoFile('small.jpg'))
  await expect(file(page, 'small.jpg')).toBeVisible()
  await page.getByRole('button', { name: 'Menu' }).last().click()
  await page.getByRole('menuitemcheckbox', { name: 'Keep original image' }).click()
  // Ticking the item leaves the menu open, and the next upload waits until no menu is left.
  await page.keyboard.press('Escape')
  await uploadFiles(page, photoFile('large.jpg'))
  await expect(file(page, 'large.jpg')).toBeVisible()

  const files = await instance.act('amy', 'drive/files', {})
  // The newest file comes first. The small one was scaled by 2048 / 4000 = 0.512, which makes its
  // height 3000 × 0.512 = 1536.
  expect(files.map(({ name, properties: { width, height } }) => [name, width, height])).toEqual([
    ['large.jpg', 4000, 3000],
    ['small.jpg', 2048, 1536],
  ])
})

test('a long folder is listed page by page, and a failed listing can be tried again', async ({ instance, signIn }) => {
  // With infinite scroll off, the next page waits for a click on the button. Starting elsewhere
  // leaves time to create the folders and arrange the failure before the drive asks for its list.
  const page = await signIn('amy', { path: '/', preferences: { enableInfiniteScroll: false } })
  for (let number = 1; number <= 33; number++)
    await instance.act('amy', 'drive/folders/create', { name: `Folder ${number}` })

  instance.fail('drive/folders')
  await page.goto('/my/drive')
  await page.getByRole('button', { name: 'Retry' }).click()
  const folders = page.getByRole('button', { name: /^Folder/ })
  // A page holds 30 folders, so the 33 need a second one with the last 3, after which the button
  // goes.
  await expect(folders).toHaveCount(30)
  await page.getByRole('button', { name: 'Load more' }).click()
  await expect(folders).toHaveCount(33)
  await expect(page.getByRole('button', { name: 'Load more' })).toBeHidden()
})

test('a file can be described, in as many characters as fit', async ({ instance, signIn }) => {
  const page = await signIn('amy', { path: '/my/drive' })
  await upload(page, 'one.txt')
  const comment = async () => (await instance.act('amy', 'drive/files', {}))[0]!.comment
  const field = page.getByRole('textbox', { name: 'Add caption' })
  const openCaption = async () => {
    // The last dialog may still be on its way out.
    await expect(field).toHaveCount(0)
    await file(page, 'one.txt').click()
    await page.getByRole('menuitem', { name: 'Add caption' }).click()
  }

  await openCaption()
  // Each family is three emoji with two joiners, so five code points but one character to a
  // reader. 513 of them are one more than fits, shown as -1; counted by code points they would be
  // far more.
  await field.fill('👨‍👩‍👧'.repeat(513))
  await expect(page.getByText('-1', { exact: true })).toBeVisible()
  await expect(page.getByRole('button', { name: 'OK', exact: true })).toBeDisabled()
  // The shortcut must not get round the disabled button: the field has to be still open for the
  // next line.
  await field.press('Control+Enter')
  await field.fill('A family')
  instance.fail('drive/files/update', { message: 'Not now.' })
  await field.press('Control+Enter')
  // The dialog closes before the answer is known. After the refusal has been read it opens again
  // with the text, so nothing has to be typed twice.
  await expect(field).toHaveCount(0)
  await page.getByRole('button', { name: 'Got it!' }).click()
  await expect(field).toHaveValue('A family')
  await field.press('Control+Enter')
  await expect.poll(comment).toBe('A family')

  await openCaption()
  await expect(field).toHaveValue('A family')
  await field.fill('')
  await page.getByRole('button', { name: 'OK', exact: true }).click()
  // An emptied caption is stored as null, not as an empty string.
  await expect.poll(comment).toBeNull()
})

test('the folder for uploads is chosen, and forgotten when it is deleted', async ({ signIn }) => {
  const page = await signIn('amy', { path: '/my/drive' })
  await createFolder(page, 'Texts')

  await page.goto('/settings/drive')
  // The button is named after the current choice, so the pattern takes both names and is anchored
  // to match nothing longer.
  const uploadFolder = page.getByRole('main').getByRole('button', { name: /^(-|Texts)$/ })
  const check = page.getByRole('checkbox', { name: 'Texts' })
  // The order counts, as each way starts from the choice before it: a tick picks Texts, no tick at
  // the top gives the dash, and going into Texts without a tick picks it again. The middle one
  // just waits for the folders to load before OK.
  const ways: [string, () => Promise<unknown>][] = [
    ['Texts', () => check.click()],
    // Without a mark it's the one that they stand in.
    ['-', () => expect(check).toBeVisible()],
    ['Texts', () => page.getByRole('dialog').getByRole('button', { name: 'Texts' }).click()],
  ]
  for (const [name, choose] of ways) {
    await uploadFolder.click()
    await choose()
    await page.getByRole('button', { name: 'OK' }).click()
    await expect(uploadFolder).toHaveText(name)
    await expect(page.getByRole('dialog')).toHaveCount(0)
  }

  await page.goto('/my/drive')
  await expect(file(page, 'Texts')).toContainText('Default folder for uploads')
  await file(page, 'Texts').click({ button: 'right' })
  await page.getByRole('menuitem', { name: 'Delete' }).click()
  await expect(file(page, 'Texts')).toBeHidden()
  await page.goto('/settings/drive')
  // The choice is gone with its folder, although nobody touched this setting.
  await expect(uploadFolder).toHaveText('-')
})

test('a small picture stays small where a Page is edited, and fills the width as a channel\'s banner', async ({ instance, signIn }) => {
  const { user: { id: userId } } = instance.addUser({ username: 'amy' })
  // The file is put straight into the database, because an upload couldn't give it this fixed id
  // and url. It needs the user's id, so the user is added before signing in.
  instance.world.db.files.add({ ...samplePictures.dawn!.file, id: 'icon', userId, url: '/client-assets/app-icons/app_icon_lime.png', createdAt: new Date().toISOString() })
  const { id: pageId } = await addPage(instance, { eyeCatchingImageId: 'icon' })
  const { id: channelId } = await instance.act('amy', 'channels/create', { name: 'Icons', description: null, bannerId: 'icon' })
  const amy = await signIn('amy', { path: `/pages/edit/${pageId}` })
  // While the picture isn't laid out there is no box and the width is undefined, so polling goes
  // on.
  const width = async () => (await amy.locator('img[src$="icon_lime.png"]').boundingBox())?.width
  await expect.poll(width).toBe(192)
  await amy.goto(`/channels/${channelId}/edit`)
  // The same picture measured 192 in the editor, so anything above 500 means that it has been
  // stretched.
  await expect.poll(width).toBeGreaterThan(500)
})
