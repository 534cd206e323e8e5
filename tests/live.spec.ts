/*
 * Plays live broadcasts from both sides: amy streams, while bob and a visitor watch, write and
 * moderate. Browser flags stand in for camera and microphone, and instance.recordings tells what
 * arrived at the server. To reach awkward moments, instance.hold() keeps requests waiting until
 * the function it returned is called, instance.fail() lets one fail, and instance.dropSockets()
 * cuts the connections. Tests that are only about watching do without a camera and mark the stream
 * active in the server's state.
 */
import config from '../playwright.config'
import { expect, test } from './fixture'

const { launchOptions } = config.use!
// An option given here replaces the configured one as a whole, so the shared launch options and
// their args are copied in before the two flags are added.
test.use({ launchOptions: { ...launchOptions, args: [...launchOptions!.args!, '--use-fake-device-for-media-stream', '--use-fake-ui-for-media-stream'] } })

test('somebody goes live from the camera while others watch, talk and moderate', async ({ instance, signIn }) => {
  // Two browsers, a camera and a player take their time.
  test.slow()
  const amy = await signIn('amy', { path: '/golive', permissions: ['camera', 'microphone'] })
  // One start fails, and the next press has to work on the same page without a reload.
  instance.fail('rtmp')
  await amy.getByRole('button', { name: 'Go Live' }).click()
  await expect(amy.getByRole('dialog')).toContainText('Failed to start streaming.')
  await amy.getByRole('button', { name: 'Got it!' }).click()
  await amy.getByRole('button', { name: 'Go Live' }).click()
  await expect(amy.getByRole('main').getByRole('status')).toContainText('LIVE')
  // The status only tells what the page believes; bytes at the server prove that a picture goes
  // out. There may be no recording yet at the first look, which counts as 0.
  await expect.poll(() => instance.recordings.at(-1)?.bytes ?? 0).toBeGreaterThan(1000)

  const bob = await signIn('bob', { path: '/@amy' })
  await bob.getByRole('link', { name: 'Live' }).click()
  // It's the camera's picture that plays, and by itself.
  await expect.poll(() => bob.locator('video').evaluate((video: HTMLVideoElement) => video.paused ? 0 : video.videoWidth), { timeout: 30_000 }).toBe(1280)
  // Read as HTML, the tags would vanish and the text wouldn't be found. A count of 1 also rules
  // out that the writer sees a message twice, once as sent and once as received.
  await bob.getByRole('textbox', { name: 'Write a message' }).fill('<b>Hello</b>')
  await bob.keyboard.press('Enter')
  for (const page of [amy, bob])
    await expect(page.getByText('<b>Hello</b>')).toHaveCount(1)

  // Whoever is impatient says it once all the same.
  const release = instance.hold('live-chat/create')
  // Both presses of Enter fall into the time in which the request is held, so the second finds the
  // first still unanswered.
  await amy.getByPlaceholder('Type a message...').fill('Come in')
  await amy.keyboard.press('Enter')
  await amy.keyboard.press('Enter')
  release()
  const message = bob.getByText('Come in')
  await expect(message).toHaveCount(1)
  await expect(bob.getByRole('button', { name: 'Delete' })).toBeHidden()
  const streamId = instance.recordings.at(-1)!.streamId
  await instance.act('amy', 'live/moderators/add', { streamId, username: 'bob' })
  // Bob's page learns of his new role by being loaded again.
  await bob.reload()
  await bob.getByText('Come in').hover()
  await bob.getByRole('button', { name: 'Delete' }).click()
  await expect(bob.getByText('Come in')).toBeHidden()

  await amy.getByRole('button', { name: 'Stop Stream' }).click()
  await expect(amy.getByRole('main').getByRole('status')).toBeHidden()
  expect(instance.world.db.people.find(({ username }) => username === 'amy')!.isLive).toBe(false)

  // The camera that went out is lit again.
  await amy.getByRole('button', { name: 'Go Live' }).press('Enter')
  await expect(amy.getByRole('main').getByRole('status')).toContainText('LIVE')
  await expect.poll(() => instance.recordings.at(-1)!.bytes).toBeGreaterThan(1000)
  // Even after the connection broke, Stop Stream has to let go of the camera. Hiding the picture
  // wouldn't be enough: the tracks themselves must have ended.
  instance.dropSockets()
  await expect(amy.getByRole('main').getByRole('status')).toContainText('Connection closed unexpectedly')
  await amy.getByRole('button', { name: 'Stop Stream' }).click()
  await expect.poll(() => amy.locator('video').evaluate((video: HTMLVideoElement) => (video.srcObject as MediaStream).getTracks().every(({ readyState }) => readyState === 'ended'))).toBe(true)
})

test('a broadcast goes on while the streamer looks at other pages, and none begins for whoever has left', async ({ instance, signIn }) => {
  // With a page cache of one, the three pages visited below are more than it holds, so the
  // broadcast can't rely on being among the last pages seen.
  const amy = await signIn('amy', { path: '/golive', permissions: ['camera', 'microphone'], preferences: { numberOfPageCache: 1 } })
  // Amy leaves while her first start is unanswered. When the answer is let through, it mustn't
  // begin a broadcast: the single recording further down belongs to her second press.
  const release = instance.hold('live/create')
  await amy.getByRole('button', { name: 'Go Live' }).click()
  await expect(amy.getByRole('button', { name: 'Connecting' })).toBeVisible()
  await amy.getByRole('link', { name: 'Notifications' }).click()
  release()
  await amy.goBack()
  await amy.getByRole('button', { name: 'Go Live' }).click()
  await expect(amy.getByRole('main').getByRole('status')).toContainText('LIVE')
  expect(instance.recordings).toHaveLength(1)

  const pages = ['Notifications', 'Chat', 'Explore']
  for (const name of pages)
    await amy.getByRole('link', { name, exact: true }).first().click()
  // Read with another page in front, so that any growth after it proves that sending goes on
  // there.
  const { bytes } = instance.recordings[0]!
  await expect.poll(() => instance.recordings[0]!.bytes).toBeGreaterThan(bytes)
  // One step back for each page visited ends at the broadcast's own page, which has to know that
  // it's still running.
  for (const _ of pages)
    await amy.goBack()
  await expect(amy.getByRole('button', { name: 'Stop Stream' })).toBeVisible()
})

test('whoever watches may read back, follows the streamer, and is asked to sign in before writing', async ({ instance, signIn, visit }) => {
  instance.addUser({ username: 'amy' })
  const { id: streamId } = await instance.act('amy', 'live/create', { title: 'Sea', autoPost: false })
  // Nothing is sent to this stream, so the test sets its state by hand.
  instance.world.db.liveStreams.get(streamId)!.isActive = true
  const write = (text: string) => instance.act('amy', 'live-chat/create', { streamId, text })
  // Each message waits for the one before, which makes message 40 the newest for certain.
  for (let count = 1; count <= 40; count++)
    await write(`message ${count}`)

  const bob = await signIn('bob', { path: '/@amy/live', viewport: { width: 1400, height: 900 } })
  await expect(bob.getByText('message 40')).toBeInViewport()
  // Such as above a phone's keyboard.
  await bob.setViewportSize({ width: 1400, height: 500 })
  await expect(bob.getByText('message 40')).toBeInViewport()
  const read = bob.getByText('message 15', { exact: true })
  await read.scrollIntoViewIfNeeded()
  // The place of message 15 is kept for comparison. Two new messages and a lost connection may
  // move it by less than two pixels, or whoever reads back would lose the line.
  const { y } = (await read.boundingBox())!
  await write('message 41')
  // Bob has scrolled up, so it's enough that the message exists further down, out of his view.
  await expect(bob.getByText('message 41')).toBeAttached()
  // What was said is asked for again.
  instance.dropSockets()
  await write('message 42')
  await expect(bob.getByText('message 42')).toBeAttached()
  expect(Math.abs((await read.boundingBox())!.y - y)).toBeLessThan(2)
  await bob.getByRole('button', { name: 'Follow', exact: true }).click()
  await expect(bob.getByRole('button', { name: 'Unfollow' })).toBeVisible()

  const visitor = await visit({ path: '/@amy/live' })
  const field = visitor.getByRole('textbox', { name: 'Write a message' })
  await field.fill('Hello')
  await visitor.keyboard.press('Enter')
  const dialog = visitor.getByRole('dialog')
  await expect(dialog).toContainText('Please register or sign in')
  // The account is made while the dialog is already open. Signing in closes the dialog and keeps
  // the text, but doesn't send it: that takes another Enter.
  instance.addUser({ username: 'cleo', password: 'a long otter song' })
  await dialog.getByLabel('Username').fill('cleo')
  await dialog.getByLabel('Password', { exact: true }).fill('a long otter song')
  await visitor.keyboard.press('Enter')
  await expect(dialog).toHaveCount(0)
  await expect(field).toHaveValue('Hello')
  await field.press('Enter')
  await expect(bob.getByText('Hello', { exact: true })).toBeAttached()
  // A text that was sent mustn't return as a draft.
  await visitor.reload()
  await expect(field).toHaveValue('')
})

test('what is written beside a live picture goes out line by line, and is back if it can\'t', async ({ instance, signIn }) => {
  instance.addUser({ username: 'amy' })
  const { id: streamId } = await instance.act('amy', 'live/create', { title: 'Sea', autoPost: false })
  instance.world.db.liveStreams.get(streamId)!.isActive = true
  const bob = await signIn('bob', { path: '/@amy/live' })
  const field = bob.getByRole('textbox', { name: 'Write a message' })
  await expect(field).toBeEnabled()
  // While the first message is held, the field is already free for the next, and the waiting one
  // stands on the page as a line of its own.
  const release = instance.hold('live-chat/create')
  await field.fill('Hello!')
  await field.press('Enter')
  await field.pressSequentially('How are you?')
  await expect(field).toHaveValue('How are you?')
  await expect(bob.locator('.line', { hasText: 'Hello!' })).toBeVisible()
  await field.press('Enter')
  release()
  const sent = () => instance.requests.filter(({ endpoint }) => endpoint === 'live-chat/create').map(({ body }) => body.text)
  // The whole list is compared, so neither a changed order nor a message sent twice would pass.
  await expect.poll(sent).toEqual(['Hello!', 'How are you?'])
  await expect(bob.locator('.line')).toHaveCount(0)
  const releaseAgain = instance.hold('live-chat/create')
  // One failure for each of the two lines below. Both come back into the field in their order,
  // joined by a space: 'Well,' and 'bye' become 'Well, bye'.
  instance.fail('live-chat/create')
  instance.fail('live-chat/create')
  for (const text of ['Well,', 'bye']) {
    await field.fill(text)
    await field.press('Enter')
  }
  releaseAgain()
  await expect(bob.getByRole('dialog')).toBeVisible()
  await expect(field).toHaveValue('Well, bye')
})

test('a new stream key stays until its window is closed by its button', async ({ signIn }) => {
  const amy = await signIn('amy', { path: '/settings/live' })
  await amy.getByRole('button', { name: 'Create a stream' }).click()
  await amy.getByRole('dialog').getByRole('textbox').fill('Sea')
  await amy.keyboard.press('Enter')
  const keys = amy.getByRole('dialog', { name: 'Stream keys' })
  await expect(keys).toContainText('cannot be recovered')
  // Escape, a click beside the window and Back are tried in turn. The key can't be shown again, so
  // none of them may take it away.
  await amy.keyboard.press('Escape')
  await amy.mouse.click(5, 5)
  await amy.goBack()
  await expect(keys).toBeVisible()
  await keys.getByRole('button', { name: 'Close' }).click()
  await expect(keys).toBeHidden()
})
