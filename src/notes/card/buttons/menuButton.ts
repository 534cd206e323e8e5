/*
 * Draws the three-dot button of a card; a press loads the menu module on demand, builds the
 * entries and opens them at the button.
 */
import type { NoteButton } from './noteButton'
import { shallowRef } from 'vue'
import { lightImpact } from '@/core/platform/haptics'
import { openFetchedMenu } from '@/core/popups/dialogs'
import { i18n } from '@/locales/i18n'

/** All else that can be done with the note. */
export const menuButton: NoteButton = {
  look: () => ({ icon: 'ph-dots-three-outline-bold', tooltip: i18n.ts.more }),
  press: async ({ view, button, viaKeyboard, currentClipPage }) => {
    lightImpact()
    await openFetchedMenu(async () => {
      const { getNoteMenu } = await import('./noteMenu')
      // The view's refs go along, while note is replaced by its present value.
      return getNoteMenu({ ...view, note: view.note.value, menuButton: shallowRef(button), currentClipPage })
    }, button, { viaKeyboard })
  },
}
