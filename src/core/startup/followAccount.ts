/*
 * Runs through once at the start and ends at once for visitors. For an account it shows the
 * notices that are due and asks for leave to notify, then listens to the `main` channel, whose
 * events become small patches handed to `updateAccount`. Native platforms also register for push
 * notifications.
 */
import type { UnreadFlags } from '../api/records/account'
import { i18n } from '@/locales/i18n'
import { $i, updateAccount } from '../account/account'
import { signout } from '../account/signIn'
import { isNativePlatform } from '../platform/platform'
import { showAlert, showToast } from '../popups/dialogs'
import { appLocalStorage } from '../storage'
import { appStream } from '../stream/appStream'

const absence = 2 * 60 * 60 * 1000

/** For somebody signed in: greetings, and the account's record kept in step with the server. */
export function followAccount(): void {
  if (!$i)
    return
  if ($i.isDeleted)
    showAlert({ type: 'warning', text: i18n.ts.accountDeletionInProgress })

  // A missing entry gives `Number(null)`, which is 0, so a first start brings no greeting; text
  // that isn't a number gives NaN, which is falsy too.
  const lastUsed = Number(appLocalStorage.getItem('lastUsed'))
  if (lastUsed && Date.now() - lastUsed > absence)
    showToast(i18n.t('welcomeBackWithName', { name: $i.name || $i.username }))
  // Only after the comparison: written earlier, it would make every absence about zero.
  appLocalStorage.setItem('lastUsed', Date.now().toString())

  // Only who hasn't decided yet is asked; a refusal or a failure changes nothing here.
  if ('Notification' in window && Notification.permission === 'default')
    Notification.requestPermission().catch(() => {})

  const main = appStream.useChannel('main', undefined, 'System')
  // Makes a listener that ignores what the event carries: `mark('hasUnreadMentions', true)` gives
  // one that calls `updateAccount({ hasUnreadMentions: true })`.
  const mark = (flag: keyof UnreadFlags, value: boolean) => () => updateAccount({ [flag]: value })
  main.on('meUpdated', updateAccount)
  main.on('unreadNotification', mark('hasUnreadNotification', true))
  main.on('readAllNotifications', mark('hasUnreadNotification', false))
  main.on('unreadMention', mark('hasUnreadMentions', true))
  main.on('readAllUnreadMentions', mark('hasUnreadMentions', false))
  main.on('unreadSpecifiedNote', mark('hasUnreadSpecifiedNotes', true))
  main.on('readAllUnreadSpecifiedNotes', mark('hasUnreadSpecifiedNotes', false))
  main.on('unreadMessagingMessage', mark('hasUnreadMessagingMessage', true))
  main.on('readAllMessagingMessages', mark('hasUnreadMessagingMessage', false))
  main.on('unreadAntenna', mark('hasUnreadAntenna', true))
  main.on('readAllAntennas', mark('hasUnreadAntenna', false))
  main.on('unreadChannel', mark('hasUnreadChannel', true))
  main.on('readAllChannels', mark('hasUnreadChannel', false))
  main.on('readAllAnnouncements', mark('hasUnreadAnnouncement', false))
  main.on('myTokenRegenerated', () => signout())

  if (isNativePlatform) {
    import('../push/pushNotifications')
      .then(push => push.registerPushNotifications())
      .catch(error => console.error('Error registering push notifications:', error))
  }
}
