/*
 * Shows the number of replies and opens the post form as an answer to the shown note, without
 * animation when the keyboard asked for it. onReplied waits for the form's promise and isn't
 * called if that rejects.
 */
import type { NoteButton } from './noteButton'
import { openPostFormDialog } from '@/compose/openPostFormDialog'
import { whenSignedIn } from '@/core/account/whenSignedIn'
import { lightImpact } from '@/core/platform/haptics'
import { i18n } from '@/locales/i18n'

export const replyButton: NoteButton = {
  look: ({ reply, repliesCount }) => ({
    icon: reply ? 'ph-arrow-bend-double-up-left-bold' : 'ph-arrow-bend-up-left-bold',
    tooltip: i18n.ts.reply,
    count: repliesCount,
  }),
  press: whenSignedIn(async ({ view, viaKeyboard, onReplied }) => {
    lightImpact()
    await openPostFormDialog({ reply: view.shown.value, animation: !viaKeyboard })
    onReplied?.()
  }),
}
