import type { ObjectDirective } from 'vue'

/** The element fades in and grows into place. */
export const vAnim: ObjectDirective<HTMLElement> = {
  beforeMount(element) {
    element.style.opacity = '0'
    element.style.transform = 'scale(0.9)'
    element.classList.add('_zoom')
  },
  mounted(element) {
    // The browser has to see the first state before it can move on from it.
    setTimeout(() => {
      element.style.opacity = '1'
      element.style.transform = 'none'
    }, 1)
  },
}
