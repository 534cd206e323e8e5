/*
 * Opens the user dialog and turns its `ok` event into a promise, which nothing else settles.
 */
import type { UserLite } from '@/core/api/records/user'
import { openPopup } from '@/core/popups/popupLayer'

export function pickUser(): Promise<UserLite> {
  return new Promise((resolve) => {
    openPopup(() => import('./OvUserSelectDialog.vue'), {}, { ok: resolve }, 'closed')
  })
}
