import { showError } from '@/core/popups/dialogs'
import { bringUpToDate } from './useNoteCapture'

/** Says why something couldn't be done with a note. Where nobody tells whether it was, the note itself is asked for. */
export function showNoteError(noteId: string, error: unknown): void {
  void showError(error, {}, () => bringUpToDate(noteId))
}
