import { ref, shallowRef } from 'vue'
import { openPopup } from '@/core/popups/popupLayer'

/** The one reaction picker of the app. It is made once and then moves to whatever button asks for it. */
export class ReactionPicker {
  readonly src = shallowRef<HTMLElement | null>(null)
  readonly manualShowing = ref(false)

  private onChosen?: (reaction: string) => void
  private isMade = false

  show(src: HTMLElement, onChosen?: (reaction: string) => void): void {
    this.src.value = src
    this.onChosen = onChosen
    this.manualShowing.value = true
    this.init()
  }

  /** The picker brings a large table with it, so it comes when the first reaction is wanted. */
  private init(): void {
    if (this.isMade)
      return
    this.isMade = true
    let isLoaded = false
    openPopup(async () => {
      const dialog = await import('./OvEmojiPickerDialog.vue')
      isLoaded = true
      return dialog
    }, {
      src: this.src,
      manualShowing: this.manualShowing,
      asReactionPicker: true,
    }, {
      done: (reaction: string) => this.onChosen?.(reaction),
      close: () => this.manualShowing.value = false,
      closed: () => {
        // What could not be loaded is tried again at the next reaction.
        if (!isLoaded)
          this.isMade = this.manualShowing.value = false
        // Another button may have asked while the picker was still on its way out.
        if (!this.manualShowing.value)
          this.src.value = null
      },
    })
  }
}

export const reactionPicker = new ReactionPicker()
