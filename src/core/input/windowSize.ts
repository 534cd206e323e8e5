import { readonly, ref } from 'vue'

const width = ref(window.innerWidth)
const height = ref(window.innerHeight)

window.addEventListener('resize', () => {
  width.value = window.innerWidth
  height.value = window.innerHeight
}, { passive: true })

// One listener for everybody whose form depends on them.
export const windowWidth = readonly(width)
/** A phone's keyboard takes some of it. */
export const windowHeight = readonly(height)
