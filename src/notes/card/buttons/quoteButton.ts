/*
 * Opens the post form with the shown note as the quoted one. It has a place only while the
 * preference keeps the two apart; otherwise the renote button's menu offers quoting.
 */
import type { NoteButton } from './noteButton'
import { openPostFormDialog } from '@/compose/openPostFormDialog'
import { whenSignedIn } from '@/core/account/whenSignedIn'
import { $store } from '@/core/stores/preferences'
import { i18n } from '@/locales/i18n'
import { canRenote } from './renoting'

/** For those who keep echoing and quoting apart. */
export const quoteButton: NoteButton = {
  look: note => $store.state.seperateRenoteQuote && canRenote(note)
    ? { icon: 'ph-quotes-bold', tooltip: i18n.ts.quote }
    : undefined,
  press: whenSignedIn(({ view }) => openPostFormDialog({ renote: view.shown.value })),
}
