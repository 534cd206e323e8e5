import type { Ref } from 'vue'
import { showNoteError } from './live/showNoteError'

/** Hides a note while the server still works on it; if that fails, the note comes back and says why. */
export async function hideAtOnce(isDeleted: Ref<boolean>, noteId: string, request: Promise<unknown>): Promise<void> {
  isDeleted.value = true
  try {
    await request
  }
  catch (error) {
    isDeleted.value = false
    showNoteError(noteId, error)
  }
}
