import type { ObjectDirective } from 'vue'
import { openPopup } from '@/core/popups/popupLayer'

/** Opens a ripple at the element's centre. */
export function showRipple(element: Element, { particle = true } = {}): void {
  const { left, top, width, height } = element.getBoundingClientRect()
  openPopup('OvRipple', { x: left + width / 2, y: top + height / 2, particle }, {}, 'end')
}

/** A click on the element makes a ripple, unless the value is false. @public */
export const vRipple: ObjectDirective<HTMLElement, unknown> = {
  mounted(element, { value }) {
    if (value !== false)
      element.addEventListener('click', () => showRipple(element))
  },
}
