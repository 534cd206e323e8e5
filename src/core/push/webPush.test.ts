/*
 * Checks what registering for web push does when the browser turns the subscription down, with the
 * service worker and its push manager faked.
 */
import { expect, it, vi } from 'vitest'

localStorage.setItem('account', JSON.stringify({ id: 'amy', token: 'amys', instanceUrl: location.origin }))
// In URL-safe base64 these characters stand for 62, 63 and 60; the first 16 of their 18 bits are
// the bytes 251 and 255 expected below.
localStorage.setItem('instance', JSON.stringify({ swPublickey: '-_8' }))
vi.stubGlobal('PushManager', class {})
// Where navigator has no userAgentData, registering goes on to subscribe only with permission
// granted.
vi.stubGlobal('Notification', { permission: 'granted' })

const subscribe = vi.fn()
const unsubscribe = vi.fn()
const registration = { pushManager: { subscribe, getSubscription: async () => ({ unsubscribe }) } }
Object.defineProperty(navigator, 'serviceWorker', {
  value: { register: async () => registration, ready: Promise.resolve(registration), getRegistration: async () => registration },
})

const { registerWebPush } = await import('./webPush')

it.each([
  ['leaves everything as it is when somebody refuses notifications', 'NotAllowedError', 0],
  ['drops a subscription that is in the way of a new one', 'InvalidStateError', 1],
])('%s', async (_, name, times) => {
  subscribe.mockRejectedValue(new DOMException('', name))
  unsubscribe.mockClear()
  await registerWebPush()
  expect(subscribe).toHaveBeenCalledWith({ userVisibleOnly: true, applicationServerKey: Uint8Array.of(251, 255) })
  expect(unsubscribe).toHaveBeenCalledTimes(times)
})
