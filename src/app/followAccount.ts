/*
 * Greets whoever is signed in, then listens to the main channel for the rest of the page's life.
 * Most events there only flip one unread flag in the account's record, some with a sound. Events
 * missed during a lost connection are made up for by fetching after the reconnection. Without an
 * account nothing here is set up.
 */
import type { UnreadFlags } from '@/core/api/records/account'
import { $i, updateAccount } from '@/core/account/account'
import { catchUpWithAccount } from '@/core/account/catchUp'
import { signout } from '@/core/account/signIn'
import { firstContent } from '@/core/firstScreen/firstContent'
import { isNativePlatform } from '@/core/platform/platform'
import { showAlert, showToast } from '@/core/popups/dialogs'
import { readStored, writeStored } from '@/core/storage'
import { appStream } from '@/core/stream/appStream'
import { i18n } from '@/locales/i18n'
import { userDisplayName } from '@/ui/display/userPaths'

type UnreadSound = 'chatBg' | 'antenna' | 'channel'

const absence = 2 * 60 * 60 * 1000

/** For somebody signed in: greetings, and the account's record kept in step with the server. */
export function followAccount(): void {
  if (!$i)
    return
  if ($i.isDeleted)
    showAlert({ type: 'warning', text: i18n.ts.accountDeletionInProgress })

  // On a first start nothing is stored, Number gives NaN, and the check below fails without a
  // greeting. With a stored time of 9:00, a start at 11:30 greets, as two and a half hours exceed
  // the two of the absence; one at 10:30 doesn't.
  const lastUsed = Number(readStored('lastUsed'))
  if (lastUsed && Date.now() - lastUsed > absence)
    showToast(i18n.t('welcomeBackWithName', { name: userDisplayName($i) }))
  // Must come after the reading above, or the absence would always be about zero.
  writeStored('lastUsed', Date.now().toString())

  firstContent.then(() => import('@/core/push/webPush')).then(push => push.askForNotifications()).catch(() => {})

  const main = appStream.useChannel('main', undefined, 'System')
  // Returns the listener instead of acting at once, so each line below can register its own flag
  // and value. The listener ignores what the event carries.
  const mark = (flag: keyof UnreadFlags, value: boolean, sound?: UnreadSound) => () => {
    updateAccount({ [flag]: value })
    if (sound)
      play(sound)
  }
  // Here the event's own content is passed on as the change to the record, unlike with the flags
  // below.
  main.on('meUpdated', updateAccount)
  main.on('unreadNotification', mark('hasUnreadNotification', true))
  main.on('readAllNotifications', mark('hasUnreadNotification', false))
  main.on('unreadMention', mark('hasUnreadMentions', true))
  main.on('readAllUnreadMentions', mark('hasUnreadMentions', false))
  main.on('unreadSpecifiedNote', mark('hasUnreadSpecifiedNotes', true))
  main.on('readAllUnreadSpecifiedNotes', mark('hasUnreadSpecifiedNotes', false))
  main.on('unreadMessagingMessage', mark('hasUnreadMessagingMessage', true, 'chatBg'))
  main.on('readAllMessagingMessages', mark('hasUnreadMessagingMessage', false))
  main.on('unreadAntenna', mark('hasUnreadAntenna', true, 'antenna'))
  main.on('readAllAntennas', mark('hasUnreadAntenna', false))
  main.on('unreadChannel', mark('hasUnreadChannel', true, 'channel'))
  main.on('readAllChannels', mark('hasUnreadChannel', false))
  // Only the clearing is heard here; no listener in this function sets this flag.
  main.on('readAllAnnouncements', mark('hasUnreadAnnouncement', false))
  main.on('myTokenRegenerated', () => signout())
  // What happened while the connection was lost isn't told again.
  appStream.on('_reconnected_', () => catchUpWithAccount())

  if (isNativePlatform) {
    import('@/core/push/pushNotifications')
      .then(push => push.registerPushNotifications())
      .catch(error => console.error('Error registering push notifications:', error))
  }
}

function play(sound: UnreadSound): void {
  import('@/ui/sounds/player').then(player => player.playSound(sound)).catch(error => console.warn('A sound could not be played:', error))
}
