import type { StoredAccount } from '../account/storedAccounts'
import type { NotificationAction, PushPayload } from '../platform/push'
import { i18n } from '@/locales/i18n'
import { $i } from '../account/account'
import { findStoredAccount } from '../account/storedAccounts'
import { instanceUrl } from '../instance/address'
import { isNativePlatform, platformName } from '../platform/platform'
import { askForPushPermission, dropPushToken, getDeviceId, getPushToken, listenToPushes, setBadge, showLocalNotification, stopListeningToPushes } from '../platform/push'
import { mainRouter } from '../router/mainRouter'
import { parseUrl } from '../text/links'
import { updateAccountUnreadCount } from './unreadCounts'

const notificationsPage = '/my/notifications'

/** Has the instance push the signed-in account's notifications to this phone. In a browser nothing happens. */
export async function registerPushNotifications(): Promise<void> {
  if (!$i || !isNativePlatform)
    return
  try {
    if (await askForPushPermission() === 'granted')
      await registerServiceWorker()
    else
      console.warn('User denied notification permissions')
  }
  catch (error) {
    console.error('Error registering push notifications:', error)
  }
}

export async function registerServiceWorker(): Promise<string> {
  if (!$i)
    throw new Error('Not signed in')
  const response = await post('firebase/register-token', {
    token: await getPushToken(),
    deviceId: await getDeviceId(),
    platform: platformName,
    appVersion: '1.0.0',
  })
  if (!response.ok) {
    console.error('Firebase token registration failed:', await response.text())
    throw new Error(i18n.ts.registrationFailed)
  }
  await listenToPushes({ received: messageHandler, tapped: handleNotificationAction })
  return 'Registration successful'
}

/** Ends the pushes to this phone. A browser has none to end. */
export async function unregisterServiceWorker(): Promise<string> {
  if (!$i)
    throw new Error('Not signed in')
  if (isNativePlatform) {
    const token = await getPushToken()
    // A server that doesn't listen would go on sending to whoever has the phone next.
    const [response] = await Promise.all([post('firebase/unregister-token', { token }), dropPushToken()])
    if (!response.ok)
      throw new Error('Unregistration failed')
    await stopListeningToPushes()
  }
  return 'Unregistration successful'
}

/** A push that arrives while the app is open: the system leaves it to the app to show it. */
export async function messageHandler({ notification = {}, data = {}, aps = {} }: PushPayload): Promise<void> {
  try {
    const unreadCount = data.unreadCount ? Number.parseInt(data.unreadCount, 10) : undefined
    await updateAppBadge(aps.badge ?? unreadCount ?? 1)
    if (data.notifierId)
      updateAccountUnreadCount(data.notifierId, 1)
    const { type, notificationId, notifierId, notifierUsername, notifierName, noteId, timestamp } = data
    await showLocalNotification({
      title: notification.title ?? data.title ?? 'Pruffo',
      body: notification.body ?? data.body ?? '',
      extra: {
        clickAction: data.route ?? data.clickAction ?? notificationsPage,
        type,
        notificationId,
        unreadCount,
        notifierId,
        notifierUsername,
        notifierName,
        notifierAvatar: notification.imageUrl ?? data.notifierAvatar,
        noteId,
        timestamp,
      },
    })
  }
  catch (error) {
    console.error('Error handling notification:', error)
  }
}

/** A tap on a notification: marks it read for its account, and opens what it's about as that account. */
export async function handleNotificationAction({ notification: { extra, data } }: NotificationAction): Promise<void> {
  try {
    const { notificationId, notifierId } = extra ?? data ?? {}
    const path = ownPathOf(extra?.clickAction ?? data?.route ?? data?.clickAction)
    const other = notifierId && notifierId !== $i?.id ? await findStoredAccount(notifierId) : undefined
    if (notifierId && notifierId !== $i?.id && !other)
      console.warn('Could not find account for user ID:', notifierId)

    const account = other ?? $i
    if (notificationId && account) {
      await markPushNotificationRead(notificationId, account)
      updateAccountUnreadCount(account.id, -1)
    }
    await clearAppBadge()
    if (other)
      location.assign(withLoginId(path, other.id))
    else
      await navigateToDeepLink(path)
  }
  catch (error) {
    console.error('Error handling notification action:', error)
  }
}

/** Opens a path of the client without reloading the page, where that's possible. */
export async function navigateToDeepLink(path: string): Promise<void> {
  try {
    await mainRouter.push(path)
  }
  catch (error) {
    console.error('Error navigating to deep link:', error)
    location.assign(path)
  }
}

/** Never fails: a notification that stays unread is no reason to stop what somebody is doing. */
export async function markPushNotificationRead(id: string, account: StoredAccount | null = $i): Promise<void> {
  if (!account)
    return
  try {
    const response = await post('notifications/read', { notificationIds: [id] }, account)
    if (!response.ok)
      console.warn('The notification could not be marked as read:', response.status)
  }
  catch (error) {
    console.warn('The notification could not be marked as read:', error)
  }
}

/** The number on the app's icon. */
export async function updateAppBadge(count: number): Promise<void> {
  await setBadge(count).catch(error => console.warn(`The badge can't show ${count}:`, error))
}

export function clearAppBadge(): Promise<void> {
  return updateAppBadge(0)
}

// The push service's endpoints take the credential in the header, unlike the rest of the API.
function post(path: string, body: object, account: StoredAccount = $i!): Promise<Response> {
  return fetch(`${account.instanceUrl ?? instanceUrl}/api/${path}`, {
    method: 'POST',
    headers: { 'Content-Type': 'application/json', 'Authorization': `Bearer ${account.token}` },
    body: JSON.stringify(body),
  })
}

const anyOrigin = 'https://pruffo.invalid'

/** Pushes come from outside: only what is a path of this client is opened. */
function ownPathOf(address = notificationsPage): string {
  const url = parseUrl(address, anyOrigin)
  return url?.origin === anyOrigin && !url.pathname.startsWith('//') ? url.pathname + url.search + url.hash : notificationsPage
}

/** The start-up switches to the account that the address names, and keeps the rest of the path. */
function withLoginId(path: string, id: string): string {
  const url = new URL(path, anyOrigin)
  url.searchParams.set('loginId', id)
  return url.pathname + url.search + url.hash
}
