import type { NoteButton } from './noteButton'
import { shallowRef } from 'vue'
import { lightImpact } from '@/core/platform/haptics'
import { openPopupMenu } from '@/core/popups/dialogs'
import { i18n } from '@/locales/i18n'
import { focusAgain } from './noteButton'

/** All else that can be done with the note. */
export const menuButton: NoteButton = {
  look: () => ({ icon: 'ph-dots-three-outline-bold', tooltip: i18n.ts.more }),
  press: async (press) => {
    const { view, button, viaKeyboard, currentClipPage } = press
    lightImpact()
    const { getNoteMenu } = await import('./noteMenu')
    const items = getNoteMenu({ ...view, note: view.note.value, menuButton: shallowRef(button), currentClipPage })
    await openPopupMenu(items, button, { viaKeyboard })
    focusAgain(press)
  },
}
