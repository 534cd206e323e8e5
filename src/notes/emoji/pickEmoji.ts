import { elementOf, openPopup } from '@/core/popups/popupLayer'

/** Gives a Unicode emoji, or a custom emoji's name between colons. */
export function pickEmoji(anchor: EventTarget | null, options: { showPinned?: boolean, asReactionPicker?: boolean } = {}): Promise<string> {
  return new Promise((resolve) => {
    openPopup(() => import('./OvEmojiPickerDialog.vue'), { src: elementOf(anchor), ...options }, { done: resolve }, 'closed')
  })
}
