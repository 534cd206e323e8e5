/*
 * Listens on the `main` channel, drops notifications of a muted type, sounds the others, and shows
 * them as toasts while the page is visible. `countShown` and `countMore` are shared by the calls
 * of `show`, each of which waits for its own popup to close before it gives the place back.
 */
import type { Notification } from '@/core/api/records/notification'
import { ref } from 'vue'
import { $i } from '@/core/account/account'
import { isAttended } from '@/core/input/attendance'
import { openPopup, untilClosed } from '@/core/popups/popupLayer'
import { appStream } from '@/core/stream/appStream'

/** Shows and sounds what arrives while somebody is signed in, for as long as the page lives. */
export function announceNotifications(): void {
  appStream.useChannel('main', undefined, 'UI').on('notification', (notification) => {
    const muted: string[] = $i!.mutingNotificationTypes ?? []
    if (muted.includes(notification.type))
      return
    if (document.visibilityState === 'visible')
      show(notification)
    import('@/ui/sounds/player').then(({ playSound }) => playSound('notification')).catch(error => console.warn('The sound could not be played:', error))
  })
}

const toast = () => import('@/notifications/OvNotificationToast.vue')

const mostAtOnce = 3
let countShown = 0
/** Those that there is no room for are only counted. */
const countMore = ref(0)

async function show(notification: Notification): Promise<void> {
  if (countShown < mostAtOnce) {
    countShown++
    if (isAttended())
      appStream.send('readNotification', { id: notification.id })
    await untilClosed(closed => openPopup(toast, { notification }, { closed }))
    countShown--
  }
  else if (!countMore.value++) {
    // The toast gets the ref itself, so one popup serves a whole burst: with three toasts open,
    // the fourth notification opens it at 1, and the fifth only raises it to 2.
    await untilClosed(closed => openPopup(toast, { countMore }, { closed }))
    countMore.value = 0
  }
}
