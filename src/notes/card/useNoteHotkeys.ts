import type { Ref } from 'vue'
import type { NoteView } from './useNoteView'
import type { Keymap } from '@/core/input/hotkeys'
import { makeHotkeyHandler } from '@/core/input/hotkeys'

interface NoteActions {
  reply: (viaKeyboard: boolean) => void
  react: (viaKeyboard: boolean) => void
  renote: (viaKeyboard: boolean) => void
  openMenu: (viaKeyboard: boolean) => void
}

/** The keys of a note, as a listener that costs nothing until the first one is pressed. */
export function useNoteHotkeys(
  { isContentShown }: NoteView,
  actions: Readonly<Ref<NoteActions | null>>,
  moreKeys: Keymap = {},
): (event: KeyboardEvent) => void {
  let handle: ((event: KeyboardEvent) => void) | undefined
  return (event) => {
    // In a window or a drawer Escape closes that.
    if (event.key === 'Escape' && (event.target as Element).closest('[role="dialog"]'))
      return
    handle ??= makeHotkeyHandler({
      'r': () => actions.value?.reply(true),
      'e|a|plus': () => actions.value?.react(true),
      'q': () => actions.value?.renote(true),
      'esc': () => (document.activeElement as HTMLElement | null)?.blur(),
      'm|o': () => actions.value?.openMenu(true),
      's': () => isContentShown.value = !isContentShown.value,
      ...moreKeys,
    })
    handle(event)
  }
}
