import config from '../playwright.config'
import { expect, test } from './fixture'

const { launchOptions } = config.use!
test.use({ launchOptions: { ...launchOptions, args: [...launchOptions!.args!, '--use-fake-device-for-media-stream', '--use-fake-ui-for-media-stream'] } })

test('somebody goes live from the camera while others watch, talk and moderate', async ({ instance, signIn }) => {
  // Two browsers, a camera and a player take their time.
  test.slow()
  const amy = await signIn('amy', { path: '/golive', permissions: ['camera', 'microphone'] })
  instance.fail('rtmp')
  await amy.getByRole('button', { name: 'Go Live' }).click()
  await expect(amy.getByRole('dialog')).toContainText('Failed to start streaming.')
  await amy.getByRole('button', { name: 'Got it!' }).click()
  await amy.getByRole('button', { name: 'Go Live' }).click()
  await expect(amy.getByRole('main').getByRole('status')).toContainText('LIVE')
  await expect.poll(() => instance.recordings.at(-1)?.bytes ?? 0).toBeGreaterThan(1000)

  const bob = await signIn('bob', { path: '/@amy' })
  await bob.getByRole('link', { name: 'Live' }).click()
  // It's the camera's picture that plays, and by itself.
  await expect.poll(() => bob.locator('video').evaluate((video: HTMLVideoElement) => video.paused ? 0 : video.videoWidth), { timeout: 30_000 }).toBe(1280)
  await bob.getByRole('textbox', { name: 'Write a message' }).fill('<b>Hello</b>')
  await bob.keyboard.press('Enter')
  for (const page of [amy, bob])
    await expect(page.getByText('<b>Hello</b>')).toHaveCount(1)

  // Whoever is impatient says it once all the same.
  const release = instance.hold('live-chat/create')
  await amy.getByPlaceholder('Type a message...').fill('Come in')
  await amy.keyboard.press('Enter')
  await amy.keyboard.press('Enter')
  release()
  const message = bob.getByText('Come in')
  await expect(message).toHaveCount(1)
  await expect(bob.getByRole('button', { name: 'Delete' })).toBeHidden()
  const streamId = instance.recordings.at(-1)!.streamId
  await instance.act('amy', 'live/moderators/add', { streamId, username: 'bob' })
  await bob.reload()
  await bob.getByText('Come in').hover()
  await bob.getByRole('button', { name: 'Delete' }).click()
  await expect(bob.getByText('Come in')).toBeHidden()

  await amy.getByRole('button', { name: 'Stop Stream' }).click()
  await expect(amy.getByRole('main').getByRole('status')).toBeHidden()
  expect(instance.world.db.people.find(({ username }) => username === 'amy')!.isLive).toBe(false)

  // The camera that went out is lit again.
  await amy.getByRole('button', { name: 'Go Live' }).click()
  await expect(amy.getByRole('main').getByRole('status')).toContainText('LIVE')
  await expect.poll(() => instance.recordings.at(-1)!.bytes).toBeGreaterThan(1000)
  instance.dropSockets()
  await expect(amy.getByRole('main').getByRole('status')).toContainText('Connection closed unexpectedly')
  await amy.getByRole('button', { name: 'Stop Stream' }).click()
  await expect.poll(() => amy.locator('video').evaluate((video: HTMLVideoElement) => (video.srcObject as MediaStream).getTracks().every(({ readyState }) => readyState === 'ended'))).toBe(true)
})
