import type { Ref } from 'vue'
import { showError } from '@/core/popups/dialogs'

/** Hides a note while the server still works on it; if that fails, the note comes back and says why. */
export async function hideAtOnce(isDeleted: Ref<boolean>, request: Promise<unknown>): Promise<void> {
  isDeleted.value = true
  try {
    await request
  }
  catch (error) {
    isDeleted.value = false
    showError(error)
  }
}
