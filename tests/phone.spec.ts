import type { Page } from '@playwright/test'
import type { installFakePhone as install } from './fakePhone'
import { installFakePhone } from './fakePhone'
import { expect, test } from './fixture'

type FakePhone = ReturnType<typeof install>

const answers = {
  'Device.getLanguageTag': { value: 'en-US' },
  'Device.getId': { identifier: 'phone-1' },
  'FirebaseMessaging.checkPermissions': { receive: 'granted' },
  'FirebaseMessaging.getToken': { token: 'device-token' },
}

/** Opens the page anew, as the phone app would. */
async function onPhone(page: Page): Promise<void> {
  await page.addInitScript(installFakePhone, answers)
  await page.reload()
}

function emit(page: Page, event: string, body?: unknown) {
  return page.evaluate(([event, body]) => (globalThis as unknown as { fakePhone: FakePhone }).fakePhone.emit(event as string, body), [event, body])
}

function calls(page: Page) {
  return page.evaluate(() => (globalThis as unknown as { fakePhone: FakePhone }).fakePhone.calls.map(({ plugin, method }) => `${plugin}.${method}`))
}

test('the phone\'s links, pushes, keyboard and back button reach the client', async ({ instance, signIn }) => {
  const amy = await signIn('amy')
  await onPhone(amy)
  await expect(amy.getByRole('heading', { name: 'Timeline' })).toBeVisible()
  await expect.poll(() => instance.requests.some(({ endpoint, body }) => endpoint === 'firebase/register-token' && body.token === 'device-token')).toBe(true)

  await emit(amy, 'App.appUrlOpen', { url: 'https://example.com/my/notifications?x=1' })
  await expect(amy).toHaveURL('/my/notifications?x=1')
  await emit(amy, 'FirebaseMessaging.notificationActionPerformed', { notification: { data: { route: '/my/favorites' } } })
  await expect(amy).toHaveURL('/my/favorites')

  const body = amy.locator('body')
  await emit(amy, 'Keyboard.keyboardWillShow', { keyboardHeight: 300 })
  await expect(body).toHaveClass(/keyboard-open/)
  await emit(amy, 'Keyboard.keyboardWillHide')
  await expect(body).not.toHaveClass(/keyboard-open/)

  await emit(amy, 'App.backButton', { canGoBack: true })
  await expect(amy).toHaveURL('/my/notifications?x=1')
  await emit(amy, 'App.backButton', { canGoBack: false })
  await expect.poll(() => calls(amy)).toContain('App.exitApp')
})

test('signing out on a phone withdraws it, and goes on when that fails', async ({ instance, signIn }) => {
  const amy = await signIn('amy')
  await onPhone(amy)
  instance.fail('firebase/unregister-token')
  await amy.getByRole('button', { name: 'Account' }).click()
  await amy.getByRole('menuitem', { name: 'Sign Out' }).click()
  await expect(amy.getByRole('button', { name: 'Sign Up' })).toBeVisible()
  expect(instance.requests.some(({ endpoint }) => endpoint === 'firebase/unregister-token')).toBe(true)
})

test('the keyboard covers neither the composer of a chat nor its newest message', async ({ instance, signIn }) => {
  instance.addUser({ username: 'ben' })
  const { user } = instance.addUser({ username: 'amy' })
  for (const text of ['first\n'.repeat(30), 'newest'])
    await instance.act('ben', 'messaging/messages/create', { userId: user.id, text })
  const amy = await signIn('amy', { path: '/my/messaging/ben', viewport: { width: 390, height: 800 } })
  await onPhone(amy)
  await expect(amy.getByText('newest')).toBeInViewport()
  await emit(amy, 'Keyboard.keyboardWillShow', { keyboardHeight: 300 })
  const bottomOf = async (part: string) => {
    const { y, height } = (await amy.locator(part).last().boundingBox())!
    return y + height
  }
  await expect.poll(() => bottomOf('.chat-input-container')).toBeLessThanOrEqual(500)
  expect(await bottomOf('[data-message-id]')).toBeLessThanOrEqual(500)
})
