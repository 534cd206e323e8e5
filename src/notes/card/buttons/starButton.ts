/*
 * Gives a fixed reaction without the picker. Once the reader has reacted the button disappears,
 * and reactButton takes the reaction back.
 */
import type { NoteButton } from './noteButton'
import { whenSignedIn } from '@/core/account/whenSignedIn'
import { showRipple } from '@/core/input/directives/ripple'
import { lightImpact } from '@/core/platform/haptics'
import { $store } from '@/core/stores/preferences'
import { i18n } from '@/locales/i18n'
import { toggleReaction } from '@/notes/emoji/toggleReaction'

/** Reacts with one tap. */
export const starButton: NoteButton = {
  look: ({ myReaction }) => myReaction == null
    ? { icon: $store.state.woozyMode ? 'woozy' : 'ph-star-bold', tooltip: i18n.ts._gallery.like }
    : undefined,
  press: whenSignedIn(({ view, button }) => {
    // The same preference picks the icon in look, so both must change together for the button to
    // give what it shows.
    toggleReaction(view.shown.value, $store.state.woozyMode ? '🥴' : '⭐')
    showRipple(button)
    lightImpact()
  }),
}
