import { updateAccount } from '@/core/account/account'
import { apiRequest } from '@/core/api/request'
import { showError } from '@/core/popups/dialogs'

/** Without the key that it was meant for, nobody should sign in without a password. */
export function endPasswordLess(): void {
  updateAccount({ usePasswordLessLogin: false })
  apiRequest('i/2fa/password-less', { value: false }).catch(showError)
}
