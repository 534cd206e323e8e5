/*
 * Runs the push code against a fake phone, a stubbed fetch and a mocked router, and checks what
 * reaches them. The tests share one module instance and depend on their order: the first one
 * registers the listeners that later tests emit pushes and taps to, and the last one withdraws
 * them. Calls to the phone and requests gather in two arrays, which are emptied before each test.
 */
import { set } from 'idb-keyval'
import { beforeEach, expect, it, vi } from 'vitest'
import { installFakePhone } from '../../../tests/fakePhone'

/**
 * The mock factory is hoisted but runs only when the router is first imported, which the dynamic
 * import below does after `push` exists.
 */
const push = vi.fn()
vi.mock('../router/mainRouter', () => ({ mainRouter: { push } }))

const phone = installFakePhone({
  'FirebaseMessaging.checkPermissions': { receive: 'prompt' },
  'FirebaseMessaging.requestPermissions': { receive: 'granted' },
  'FirebaseMessaging.getToken': { token: 'device-token' },
  'Device.getId': { identifier: 'phone-1' },
  'LocalNotifications.checkPermissions': { display: 'granted' },
})
// Stored before the modules load, so that amy is signed in by then. Bob is known only from the
// stored accounts.
localStorage.setItem('account', JSON.stringify({ id: 'amy', token: 'amys', instanceUrl: location.origin }))

const { registerPushNotifications, unregisterServiceWorker } = await import('./pushNotifications')
const { getAccountsWithUnread, updateAccountUnreadCount } = await import('./unreadCounts')

const requests: { url: string, credential: string, body: any }[] = []
const assign = vi.fn()

beforeEach(async () => {
  // Requests to amy's instance lose the origin and show as bare paths; those to bob's instance
  // keep their full address.
  vi.stubGlobal('fetch', async (url: string, { headers, body }: any) => {
    requests.push({ url: url.replace(location.origin, ''), credential: headers.Authorization, body: JSON.parse(body) })
    return new Response('{}')
  })
  vi.spyOn(location, 'assign').mockImplementation(assign)
  vi.spyOn(console, 'warn').mockImplementation(() => {})
  localStorage.removeItem('accountUnreadNotifications')
  await set('accounts', [{ id: 'bob', token: 'bobs', instanceUrl: 'https://other.example' }])
  // Emptied in place, because the fake phone goes on filling this same array.
  phone.calls.length = 0
  requests.length = 0
  push.mockReset()
  assign.mockReset()
})

/**
 * A Badge call that carries no count is taken as 0.
 */
const badges = () => phone.calls.filter(call => call.plugin === 'Badge').map(call => call.options?.count ?? 0)

it('registers the phone and its listeners', async () => {
  await registerPushNotifications()
  expect(requests).toEqual([{
    url: '/api/firebase/register-token',
    credential: 'Bearer amys',
    body: { token: 'device-token', deviceId: 'phone-1', platform: 'android', appVersion: '1.0.0' },
  }])
})

// The first push offers two numbers and the badge's 7 wins over unreadCount 3; the second has
// neither and falls back to 1. Bob's own count ignores both numbers and rises by 1 for each push,
// to 2.
it('shows a push that comes while the app is open, and counts it', async () => {
  phone.emit('FirebaseMessaging.notificationReceived', {
    notification: { title: 'Bob', data: { notifierId: 'bob', unreadCount: '3', aps: { badge: 7 }, notificationId: 'n1' } },
  })
  phone.emit('FirebaseMessaging.notificationReceived', { notification: { data: { notifierId: 'bob' } } })
  // Emitting doesn't wait for the handlers, so the test waits until both notifications are
  // scheduled.
  await vi.waitFor(() => expect(phone.calls.filter(call => call.method === 'schedule')).toHaveLength(2))
  expect(badges()).toEqual([7, 1])
  expect(getAccountsWithUnread()).toEqual({ bob: 2 })
  const [first, second] = phone.calls.filter(call => call.method === 'schedule').map(call => call.options.notifications[0])
  expect(first).toMatchObject({ title: 'Bob', body: '', extra: { clickAction: '/my/notifications', notificationId: 'n1', unreadCount: 3 } })
  expect(second.title).toBe('Pruffo')
  // Ids must differ, or the second notification would replace the first, and Android holds them in
  // a signed 32-bit integer.
  expect(second.id).toBeGreaterThan(first.id)
  expect(second.id).toBeLessThan(2 ** 31)
})

// Routes are resolved against a placeholder origin, and whatever leaves it opens the notifications
// page. A backslash counts as a slash in a URL, so the fifth case names another host. The sixth
// stays on the origin, but its path becomes //evil.example, which would name a host once opened.
it.each([
  ['/notes/1?a=b#c', '/notes/1?a=b#c'],
  [undefined, '/my/notifications'],
  ['https://evil.example/x', '/my/notifications'],
  ['//evil.example/x', '/my/notifications'],
  ['/\\evil.example', '/my/notifications'],
  ['/.//evil.example', '/my/notifications'],
  ['javascript:alert(1)', '/my/notifications'],
])('opens %j as %s', async (route, path) => {
  phone.emit('FirebaseMessaging.notificationActionPerformed', { notification: { data: { route } } })
  await vi.waitFor(() => expect(push).toHaveBeenCalledWith(path))
  expect(badges()).toEqual([0])
})

// The request has to go out with bob's token to bob's instance although amy is signed in. The
// account switch reloads the page, so it comes last, and loginId joins the query that is already
// there.
it('marks a tapped notification read for its own account, then switches to that', async () => {
  updateAccountUnreadCount('bob', 2)
  phone.emit('LocalNotifications.localNotificationActionPerformed', {
    notification: { extra: { clickAction: '/notes/1?x=1', notificationId: 'n1', notifierId: 'bob' } },
  })
  await vi.waitFor(() => expect(assign).toHaveBeenCalledWith('/notes/1?x=1&loginId=bob'))
  expect(requests).toEqual([{
    url: 'https://other.example/api/notifications/read',
    credential: 'Bearer bobs',
    body: { notificationIds: ['n1'] },
  }])
  expect(getAccountsWithUnread()).toEqual({ bob: 1 })
})

// 1 - 2 is held at 0, and an account at 0 loses its entry.
it('never counts below nothing', () => {
  updateAccountUnreadCount('amy', 1)
  updateAccountUnreadCount('amy', -2)
  expect(getAccountsWithUnread()).toEqual({})
})

it('withdraws the phone', async () => {
  await unregisterServiceWorker()
  expect(requests).toEqual([{ url: '/api/firebase/unregister-token', credential: 'Bearer amys', body: { token: 'device-token' } }])

  // One that doesn't listen goes on sending: nobody gets it.
  phone.calls.length = 0
  // A 502 still resolves the fetch, so the error arises from the response's status, after both the
  // request and the deletion of the token have finished.
  vi.stubGlobal('fetch', async () => new Response('', { status: 502 }))
  await expect(unregisterServiceWorker()).rejects.toThrow('Unregistration failed')
  expect(phone.calls.map(({ method }) => method)).toContain('deleteToken')
})
