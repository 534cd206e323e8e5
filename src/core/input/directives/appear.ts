import type { ObjectDirective } from 'vue'
import { onSeen } from '../elementObservers'

const stops = new WeakMap<HTMLElement, () => void>()

/** Calls a function each time the element comes into view. */
export const vAppear: ObjectDirective<HTMLElement, (() => void) | null | undefined> = {
  mounted(element, { value }) {
    if (value)
      stops.set(element, onSeen(element, value))
  },
  unmounted(element) {
    stops.get(element)?.()
  },
}
