/*
 * Offers the reaction picker for a note without the reader's reaction, and takes back the one that
 * is there. A choice from the picker goes to the server first, and only then is onReacted told; a
 * failure is shown at the note instead.
 */
import type { ButtonPress, NoteButton } from './noteButton'
import { whenSignedIn } from '@/core/account/whenSignedIn'
import { apiRequest } from '@/core/api/request'
import { lightImpact } from '@/core/platform/haptics'
import { i18n } from '@/locales/i18n'
import { reactionPicker } from '@/notes/emoji/reactionPicker'
import { toggleReaction } from '@/notes/emoji/toggleReaction'
import { showNoteError } from '../live/showNoteError'

/** Lets people choose a reaction, and take it back. */
export const reactButton: NoteButton = {
  look: ({ myReaction }) => myReaction == null
    ? { icon: 'ph-smiley-bold', tooltip: i18n.ts.reaction }
    : { icon: 'ph-minus-bold reacted', label: i18n.ts.cancelReaction },

  press: whenSignedIn((press) => {
    const note = press.view.shown.value
    // The key always offers another one.
    if (note.myReaction == null || press.viaKeyboard)
      choose(press)
    else
      toggleReaction(note, note.myReaction)
    lightImpact()
  }),
}

/**
 * Returns once the picker is shown; the rest runs with each choice. The note is read from the view
 * again then, as the card may have changed meanwhile.
 */
function choose({ view, button, viaKeyboard, onReacted }: ButtonPress): void {
  reactionPicker.show(button, async (reaction) => {
    const { id: noteId } = view.shown.value
    try {
      await apiRequest('notes/reactions/create', { noteId, reaction })
      onReacted?.(view.shown.value, reaction, viaKeyboard)
    }
    catch (error) {
      showNoteError(noteId, error)
    }
  })
}
