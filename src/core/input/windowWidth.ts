import { readonly, ref } from 'vue'

const width = ref(window.innerWidth)
window.addEventListener('resize', () => width.value = window.innerWidth, { passive: true })

/** One listener for everybody whose form depends on the width of the window. */
export const windowWidth = readonly(width)
