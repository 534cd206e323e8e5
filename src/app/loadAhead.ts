import { whenIdle } from '@/core/whenIdle'
import { loadFurtherTexts } from '@/locales/i18n'

/** What nearly everybody opens sooner or later: all of it small, and the most wanted first. */
const pieces = [
  loadFurtherTexts,
  () => import('@/ui/menus/OvPopupMenu.vue'),
  () => import('@/dialogs/OvDialog.vue'),
  () => import('@/notifications/OvNotificationToast.vue'),
  () => import('@/ui/sounds/player'),
  () => import('@/compose/OvPostFormDialog.vue'),
  () => import('@/notes/emoji/OvEmojiPickerDialog.vue'),
  () => import('@/notes/card/buttons/noteMenu'),
  () => import('@/ui/overlays/OvRipple.vue'),
  () => import('@/notifications/pages/NotificationsPage.vue'),
  () => import('@/core/account/accountEntries'),
  () => import('@/notes/pages/NotePage.vue'),
  () => import('@/users/pages/UserPage.vue'),
  () => import('@/users/pages/UserHome.vue'),
  () => import('@/shells/common/OvLaunchPad.vue'),
  () => import('@/ui/display/OvToast.vue'),
  () => import('@/compose/OvVisibilityPicker.vue'),
  () => import('@/drive/pickFileFromSources'),
  () => import('@/drive/OvUploads.vue'),
  () => import('@/compose/OvPollEditor.vue'),
  () => import('@/compose/autocomplete/OvAutocomplete.vue'),
]

/** Fetches in quiet moments what is opened next: then nobody waits for it, and it opens in a tunnel, too. */
export async function loadAhead(): Promise<void> {
  const { connection } = navigator as { connection?: { saveData?: boolean } }
  if (connection?.saveData)
    return
  for (const load of pieces) {
    await whenIdle()
    await load().catch(() => {})
  }
}
