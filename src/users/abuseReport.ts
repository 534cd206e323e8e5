/*
 * Opens the window for reporting a user, loading its code only when asked to.
 */
import type { UserLite } from '@/core/api/records/user'
import { openPopup } from '@/core/popups/popupLayer'

export function openAbuseReport(user: UserLite, initialComment?: string): void {
  openPopup(() => import('./OvAbuseReportWindow.vue'), { user, initialComment }, {}, 'closed')
}
