import { ref, shallowRef } from 'vue'

/** The one reaction picker of the app: whoever wants a reaction chosen shows it beside a button. */
export class ReactionPicker {
  readonly src = shallowRef<HTMLElement | null>(null)
  readonly manualShowing = ref(false)

  /** Called once, right after the app is mounted. */
  async init(): Promise<void> {}

  show(src: HTMLElement, _onChosen?: (reaction: string) => void, _onClosed?: () => void): void {
    this.src.value = src
    this.manualShowing.value = true
  }
}

export const reactionPicker = new ReactionPicker()
