import type { PermissionState } from '@capacitor/core'
import { isNativePlatform } from './platform'

// The phone's push messages, its own notifications and the badge on the app's icon.

/** A push as it reaches the open app. Every part and field may be missing. */
export interface PushPayload {
  notification?: { title?: string, body?: string, imageUrl?: string }
  data?: Record<string, string | undefined>
  /** only on iOS */
  aps?: { badge?: number }
}

/** What a tap delivers: `extra` when the open app showed the notification, `data` when the system did. */
export interface NotificationAction {
  notification: { extra?: Record<string, string | undefined>, data?: Record<string, string | undefined> }
}

export interface LocalNotification {
  title: string
  body: string
  extra: object
}

export async function askForPushPermission(): Promise<PermissionState> {
  const { FirebaseMessaging } = await import('./firebaseMessaging')
  const { receive } = await FirebaseMessaging.checkPermissions()
  return receive === 'prompt' ? (await FirebaseMessaging.requestPermissions()).receive : receive
}

/** Names this app on this phone to the push service. */
export async function getPushToken(): Promise<string> {
  const { FirebaseMessaging } = await import('./firebaseMessaging')
  return (await FirebaseMessaging.getToken()).token
}

/** What is still sent to the present name reaches nobody. */
export async function dropPushToken(): Promise<void> {
  const { FirebaseMessaging } = await import('./firebaseMessaging')
  await FirebaseMessaging.deleteToken()
}

export async function getDeviceId(): Promise<string> {
  const { Device } = await import('@capacitor/device')
  return (await Device.getId()).identifier
}

export async function listenToPushes(handlers: {
  received: (push: PushPayload) => void
  tapped: (action: NotificationAction) => void
}): Promise<void> {
  const { FirebaseMessaging } = await import('./firebaseMessaging')
  await FirebaseMessaging.addListener('notificationReceived', ({ notification: { title, body, image, data } }) => {
    const { aps, ...fields } = (data ?? {}) as { aps?: PushPayload['aps'] }
    handlers.received({ notification: { title, body, imageUrl: image }, data: fields, aps })
  })
  await FirebaseMessaging.addListener('notificationActionPerformed', action => handlers.tapped(action as NotificationAction))
  const { LocalNotifications } = await import('@capacitor/local-notifications')
  await LocalNotifications.addListener('localNotificationActionPerformed', handlers.tapped)
}

export async function stopListeningToPushes(): Promise<void> {
  const { FirebaseMessaging } = await import('./firebaseMessaging')
  await FirebaseMessaging.removeAllListeners()
}

// Android takes 32-bit numbers. Beginning at the present second, no start takes the numbers of an earlier one.
let lastNotificationId = Math.floor(Date.now() / 1000)

/** Shows a notification of the app's own, if the person allows any. In a browser nothing happens. */
export async function showLocalNotification(notification: LocalNotification): Promise<void> {
  if (!isNativePlatform)
    return
  const { LocalNotifications } = await import('@capacitor/local-notifications')
  if ((await LocalNotifications.checkPermissions()).display === 'granted')
    await LocalNotifications.schedule({ notifications: [{ ...notification, id: ++lastNotificationId }] })
}

/** Takes away what the phone still shows of the app's notifications. In a browser nothing happens. */
export async function clearShownNotifications(): Promise<void> {
  if (!isNativePlatform)
    return
  const { LocalNotifications } = await import('@capacitor/local-notifications')
  await LocalNotifications.removeAllDeliveredNotifications()
}

/** Sets the number on the app's icon; 0 clears it. In a browser nothing happens. */
export async function setBadge(count: number): Promise<void> {
  if (!isNativePlatform)
    return
  const { Badge } = await import('@capawesome/capacitor-badge')
  await (count ? Badge.set({ count }) : Badge.clear())
}
