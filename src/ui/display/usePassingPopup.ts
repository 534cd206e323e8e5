import type { Ref } from 'vue'
import { onBeforeUnmount, ref } from 'vue'
import { claimZIndex } from '@/core/popups/popupLayer'

/** For a popup that lies over all others and goes away by itself. */
export function usePassingPopup(milliseconds: number): { zIndex: number, showing: Ref<boolean> } {
  const showing = ref(true)
  const timer = setTimeout(() => showing.value = false, milliseconds)
  onBeforeUnmount(() => clearTimeout(timer))
  return { zIndex: claimZIndex('high'), showing }
}
