import { apiRequest } from '@/core/api/request'
import { showAlert, showError } from '@/core/popups/dialogs'
import { plain } from '@/core/text/plain'

/** Shows a new invitation code, for an instance that isn't open to everybody. */
export async function inviteSomebody(): Promise<void> {
  try {
    const { code } = await apiRequest('admin/invite', {})
    showAlert({ type: 'info', text: plain(code) })
  }
  catch (error) {
    showError(error)
  }
}
