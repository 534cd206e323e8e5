import { $i } from '@/core/account/account'
import { openPopup } from '@/core/popups/popupLayer'
import { appStream } from '@/core/stream/appStream'

/** Shows and sounds what arrives while somebody is signed in, for as long as the page lives. */
export function announceNotifications(): void {
  appStream.useChannel('main', undefined, 'UI').on('notification', (notification) => {
    const muted: string[] = $i!.mutingNotificationTypes ?? []
    if (muted.includes(notification.type))
      return
    if (document.visibilityState === 'visible') {
      appStream.send('readNotification', { id: notification.id })
      openPopup(() => import('@/notifications/OvNotificationToast.vue'), { notification }, {}, 'closed')
    }
    import('@/ui/sounds/player').then(({ playSound }) => playSound('notification')).catch(error => console.warn('The sound could not be played:', error))
  })
}
