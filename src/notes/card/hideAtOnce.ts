import type { Ref } from 'vue'
import type { Endpoint, Params } from '@/core/api/endpoints'
import { apiRequest } from '@/core/api/request'
import { showError } from '@/core/popups/dialogs'

/** Hides a note while the server still works on it; if that fails, the note comes back and says why. */
export async function hideAtOnce<E extends Endpoint>(isDeleted: Ref<boolean>, endpoint: E, params: Params<E>): Promise<void> {
  isDeleted.value = true
  try {
    await apiRequest(endpoint, params)
  }
  catch (error) {
    isDeleted.value = false
    showError(error)
  }
}
