import type { ObjectDirective } from 'vue'
import type { Keymap } from '../hotkeys'
import { listenToHotkeys, makeHotkeyHandler } from '../hotkeys'

const removers = new WeakMap<HTMLElement, () => void>()

/** Keyboard shortcuts while the focus is inside the element; with `global`, wherever it is. */
export const vHotkey: ObjectDirective<HTMLElement, Keymap, 'global'> = {
  mounted(element, { value, modifiers }) {
    if (modifiers.global)
      return void removers.set(element, listenToHotkeys(value, element))
    const handler = makeHotkeyHandler(value)
    element.addEventListener('keydown', handler)
    removers.set(element, () => element.removeEventListener('keydown', handler))
  },
  unmounted(element) {
    removers.get(element)?.()
  },
}
