import { apiRequest } from '@/core/api/request'
import { runWithWaitingDialog, showAlert } from '@/core/popups/dialogs'
import { plain } from '@/core/text/plain'

/** Shows a new invitation code, for an instance that isn't open to everybody. */
export function inviteSomebody(): void {
  runWithWaitingDialog(apiRequest('admin/invite', {}), ({ code }) => void showAlert({ type: 'info', text: plain(code) })).catch(() => {})
}
