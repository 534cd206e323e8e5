import { currentLanguage } from '@/locales/i18n'
import { $i } from '../account/account'
import { belongsHere, getAccounts } from '../account/storedAccounts'
import { apiRequest } from '../api/request'
import { bytesToString, decodeToBytes } from '../bytes'
import { $instance } from '../instance/instanceMeta'
import { isNativePlatform } from '../platform/platform'

/** Other browsers than those of Chromium's kind take the question only from somebody who has just pressed something. */
const mayAskAtOnce = 'userAgentData' in navigator

/** Asks whoever hasn't been asked yet whether notifications may show. */
export function askForNotifications(): void {
  if (!('Notification' in window) || Notification.permission !== 'default')
    return
  if (mayAskAtOnce)
    Notification.requestPermission().catch(() => {})
  else
    window.addEventListener('click', () => Notification.requestPermission().then(registerWebPush).catch(() => {}), { once: true, capture: true })
}

/** Starts the service worker, and has the instance push this account's notifications to it. */
export async function registerWebPush(): Promise<void> {
  if (isNativePlatform || !('serviceWorker' in navigator))
    return
  navigator.serviceWorker.register('/sw.js', { scope: '/', type: 'classic' })
    .catch(error => console.warn('The service worker could not be registered:', error))
  const registration = await navigator.serviceWorker.ready
  registration.active?.postMessage({ msg: 'initialize', lang: currentLanguage })

  if (!$instance.swPublickey || !$i || !('PushManager' in window) || (!mayAskAtOnce && Notification.permission !== 'granted'))
    return
  try {
    const isNew = !await registration.pushManager.getSubscription()
    const subscription = await registration.pushManager.subscribe({
      userVisibleOnly: true,
      applicationServerKey: decodeToBytes($instance.swPublickey, 'base64'),
    })
    // Whoever signs out ends the subscription, which had served the other accounts of this device, too.
    const others = isNew ? (await getAccounts()).filter(account => belongsHere(account) && account.id !== $i!.id) : []
    await Promise.all([$i, ...others].map(({ token }) => apiRequest('sw/register', {
      endpoint: subscription.endpoint,
      auth: keyOf(subscription, 'auth'),
      publickey: keyOf(subscription, 'p256dh'),
    }, token).catch(error => console.warn('The instance did not take the push subscription:', error))))
  }
  catch (error) {
    // Somebody who refuses notifications has nothing to clear up. Otherwise a stale subscription is in the way of a new one.
    if ((error as Error).name !== 'NotAllowedError')
      await unregisterWebPush()
  }
}

/** Ends the browser's subscription, which serves all accounts of the instance. */
export async function unregisterWebPush(): Promise<void> {
  const registration = await navigator.serviceWorker?.getRegistration()
  const subscription = await registration?.pushManager?.getSubscription()
  await subscription?.unsubscribe()
}

function keyOf(subscription: PushSubscription, name: PushEncryptionKeyName): string {
  return btoa(bytesToString(subscription.getKey(name)!))
}
