/*
 * Builds the menu for a user and carries out what is chosen in it. The entries depend on who
 * looks: oneself, another signed-in person, a moderator or a guest. Actions that need more input
 * ask for it first, then send their request behind a dialog. Those that alter a relation or a
 * moderation state end by announcing a change of 'people', which is what makes a page from
 * `useShownUser` load its user again.
 */
import type { Endpoint } from '@/core/api/endpoints'
import type { UserDetailed } from '@/core/api/records/user'
import type { MenuItem } from '@/core/popups/menuItem'
import type { Router } from '@/core/router/Router'
import { $i, iAmModerator } from '@/core/account/account'
import { whenSignedIn } from '@/core/account/whenSignedIn'
import { apiRequest } from '@/core/api/request'
import { serverNow } from '@/core/api/serverTime'
import { globalEvents } from '@/core/events'
import { isShareAvailable, shareContent } from '@/core/platform/share'
import { apiRequestWithDialog, askConfirm, askSelect, showAlert, showError, showSuccess } from '@/core/popups/dialogs'
import { mainRouter } from '@/core/router/mainRouter'
import { formatAcct } from '@/core/text/acct'
import { copyTextToClipboard } from '@/core/text/clipboard'
import { i18n } from '@/locales/i18n'
import { userActions } from '@/plugins/pluginHooks'
import { userDisplayName, userPagePath } from '@/ui/display/userPaths'
import { tellChange } from '@/ui/lists/changes'
import { openAbuseReport } from './abuseReport'

/** What can be done with a person. */
export function getUserMenu(user: UserDetailed, router: Router = mainRouter): MenuItem[] {
  // For a guest `$i?.id` is undefined, so this is false and the entries for other people stay in,
  // where `whenSignedIn` or the check on `$i` below takes over.
  const isMe = user.id === $i?.id
  const info = `/user-info/${user.id}`
  const chat = `/my/messaging/${formatAcct(user)}`
  const items: MenuItem[] = [
    { icon: 'ph-at-bold', text: i18n.ts.copyUsername, action: () => copyTextToClipboard(`@${user.username}`) },
    iAmModerator
      ? { icon: 'ph-info-bold', text: i18n.ts.info, action: () => router.push(info) }
      : undefined,
    isMe ? undefined : { type: 'link', icon: 'ph-chats-teardrop-bold', text: i18n.ts.startMessaging, to: chat },
    { icon: 'ph-share-network-bold', text: i18n.ts.share, action: () => share(user) },
    null,
    { icon: 'ph-list-bullets-bold', text: i18n.ts.addToList, action: whenSignedIn(() => addToList(user)) },
    isMe ? undefined : { icon: 'ph-users-three-bold', text: i18n.ts.inviteToGroup, action: whenSignedIn(() => inviteToGroup(user)) },
  ]
  // Muting, blocking and reporting need an account and make no sense on oneself.
  if ($i && !isMe)
    items.push(...itemsForOthers(user))
  if (isMe)
    items.push(null, { icon: 'ph-pencil-bold', text: i18n.ts.editProfile, action: () => router.push('/settings/profile') })
  // Without this check an empty list of plugin actions would still add the leading null.
  if (userActions.length) {
    items.push(null, ...userActions.map(({ title, handler }) => ({
      icon: 'ph-plug-bold',
      text: title,
      action: () => handler(user),
    })))
  }
  return items
}

/**
 * Expects a signed-in viewer who isn't the user, which `getUserMenu` has checked. The texts are
 * settled when the menu is built, while the toggles read the same flags of `user` again when
 * pressed.
 */
function itemsForOthers(user: UserDetailed): MenuItem[] {
  return [
    null,
    user.isMuted
      ? { icon: 'ph-eye-bold', text: i18n.ts.unmute, action: () => unmute(user) }
      : { icon: 'ph-eye-slash-bold', text: i18n.ts.mute, action: () => mute(user) },
    { icon: 'ph-prohibit-bold', text: user.isBlocking ? i18n.ts.unblock : i18n.ts.block, action: () => toggleBlock(user) },
    user.isFollowed ? { icon: 'ph-link-break-bold', text: i18n.ts.breakFollow, action: () => removeFollower(user) } : undefined,
    null,
    { icon: 'ph-warning-circle-bold', text: i18n.ts.reportAbuse, action: () => openAbuseReport(user) },
    ...iAmModerator
      ? [
          null,
          { icon: 'ph-microphone-slash-bold', text: user.isSilenced ? i18n.ts.unsilence : i18n.ts.silence, action: () => toggleSilence(user) },
          { icon: 'ph-snowflake-bold', text: user.isSuspended ? i18n.ts.unsuspend : i18n.ts.suspend, action: () => toggleSuspend(user) },
        ]
      : [],
  ]
}

async function share(user: UserDetailed): Promise<void> {
  const url = userPagePath(user, undefined, true)
  const name = userDisplayName(user)
  // The device's own share sheet comes first. Otherwise the address is copied, and success is
  // shown only if the copying reports that it worked.
  if (isShareAvailable())
    await shareContent({ title: name, text: name, url })
  else if (copyTextToClipboard(url))
    showSuccess()
}

async function addToList({ id: userId }: UserDetailed): Promise<void> {
  const listId = await choose(apiRequest('users/lists/list'), i18n.ts.selectList, i18n.ts.youHaveNoLists)
  if (listId)
    await apiRequestWithDialog('users/lists/push', { listId, userId })
}

async function inviteToGroup({ id: userId }: UserDetailed): Promise<void> {
  const groupId = await choose(apiRequest('users/groups/owned'), i18n.ts.group, i18n.ts.youHaveNoGroups)
  if (groupId)
    await apiRequestWithDialog('users/groups/invite', { groupId, userId })
}

/**
 * Shared by lists and groups: waits for the request, then lets the person pick one entry and gives
 * its id. A failed request and an empty list each show their own message and give undefined, so
 * callers must check the result before they send anything.
 */
async function choose(asked: Promise<{ id: string, name: string }[]>, title: string, emptyText: string): Promise<string | undefined> {
  // The handler returns undefined after showing the error, which tells a failure apart from an
  // empty list below.
  const choices = await asked.catch(error => void showError(error))
  if (!choices)
    return
  if (!choices.length) {
    showAlert({ type: 'error', text: emptyText })
    return
  }
  const items = choices.map(({ id, name }) => ({ value: id, text: name }))
  // The first entry is preselected, which is why the empty list has to be dealt with before this.
  const { result } = await askSelect({ title, items, default: choices[0]!.id })
  return result
}

/**
 * In milliseconds, like the time that a mute's period is added to.
 */
const minute = 60_000

async function mute(user: UserDetailed): Promise<void> {
  const { canceled, result: period } = await askSelect({
    title: i18n.ts.mutePeriod,
    items: [
      { value: null, text: i18n.ts.indefinitely },
      { value: 10 * minute, text: i18n.ts.tenMinutes },
      { value: 60 * minute, text: i18n.ts.oneHour },
      { value: 24 * 60 * minute, text: i18n.ts.oneDay },
      { value: 7 * 24 * 60 * minute, text: i18n.ts.oneWeek },
    ],
    default: null,
  })
  // The result alone can't tell: null is also the valid choice of an indefinite mute.
  if (canceled)
    return
  // A null period is passed on as null and means no end. Ten minutes become `serverNow()` plus
  // 600,000. The end is counted from the server's time, so a wrong clock on the device doesn't
  // shift it.
  await apiRequestWithDialog('mute/create', { userId: user.id, expiresAt: period && serverNow() + period })
  tellChange('people')
  // Sent only for a new mute, with the id, for listeners that need to know who it was; `unmute`
  // announces just the general change.
  globalEvents.emit('personMuted', user.id)
}

async function unmute(user: UserDetailed): Promise<void> {
  await apiRequestWithDialog('mute/delete', { userId: user.id })
  tellChange('people')
}

async function removeFollower(user: UserDetailed): Promise<void> {
  await apiRequestWithDialog('following/invalidate', { userId: user.id })
  tellChange('people')
}

/**
 * The flag picks endpoint and question together, so the question asked always fits the request
 * that follows. Silencing and suspending work the same way.
 */
function toggleBlock(user: UserDetailed): Promise<void> {
  return user.isBlocking
    ? changeIfSure(user, 'blocking/delete', i18n.ts.unblockConfirm)
    : changeIfSure(user, 'blocking/create', i18n.ts.blockConfirm)
}

function toggleSilence(user: UserDetailed): Promise<void> {
  return user.isSilenced
    ? changeIfSure(user, 'admin/unsilence-user', i18n.ts.unsilenceConfirm)
    : changeIfSure(user, 'admin/silence-user', i18n.ts.silenceConfirm)
}

function toggleSuspend(user: UserDetailed): Promise<void> {
  return user.isSuspended
    ? changeIfSure(user, 'admin/unsuspend-user', i18n.ts.unsuspendConfirm)
    : changeIfSure(user, 'admin/suspend-user', i18n.ts.suspendConfirm)
}

/**
 * Asks first, then sends and announces the change. The type admits only blocking endpoints and the
 * admin ones ending in `-user`, since the request carries nothing but a `userId`.
 */
async function changeIfSure({ id: userId }: UserDetailed, endpoint: Extract<Endpoint, `blocking/${string}` | `admin/${string}-user`>, text: string): Promise<void> {
  const { canceled } = await askConfirm({ type: 'warning', title: 'confirm', text })
  // Leaves before the request, so neither the server nor the open lists hear of a cancelled
  // change.
  if (canceled)
    return
  await apiRequestWithDialog(endpoint, { userId })
  tellChange('people')
}
