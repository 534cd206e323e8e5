/*
 * Passes the deletion flag and the running request to hideAtOnce, with a callback that reports
 * failure under the note's id.
 */
import type { Ref } from 'vue'
import { hideAtOnce } from '@/core/popups/hideAtOnce'
import { showNoteError } from './live/showNoteError'

export function hideNote(isDeleted: Ref<boolean>, noteId: string, request: Promise<unknown>): void {
  void hideAtOnce(isDeleted, request, error => showNoteError(noteId, error))
}
