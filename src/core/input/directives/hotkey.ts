import type { ObjectDirective } from 'vue'
import type { Keymap } from '../hotkeys'
import { makeHotkeyHandler } from '../hotkeys'

const removers = new WeakMap<HTMLElement, () => void>()

/** Keyboard shortcuts while the focus is inside the element; with `global`, wherever it is. */
export const vHotkey: ObjectDirective<HTMLElement, Keymap, 'global'> = {
  mounted(element, { value, modifiers }) {
    const handler = makeHotkeyHandler(value)
    const target: HTMLElement | Document = modifiers.global ? document : element
    target.addEventListener('keydown', handler as EventListener)
    removers.set(element, () => target.removeEventListener('keydown', handler as EventListener))
  },
  unmounted(element) {
    removers.get(element)?.()
  },
}
