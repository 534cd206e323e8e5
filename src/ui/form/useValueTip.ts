import type { Ref } from 'vue'
import { onBeforeUnmount, ref } from 'vue'
import { openPopup } from '@/core/popups/popupLayer'

/** Tells a value beside an element and follows it, while the pointer rests on the element or drags it. */
export function useValueTip(element: Readonly<Ref<HTMLElement | null>>, text: Readonly<Ref<string>>) {
  let showing: Ref<boolean> | undefined
  let timer: ReturnType<typeof setTimeout> | undefined

  function show() {
    clearTimeout(timer)
    if (showing)
      return
    showing = ref(true)
    openPopup(() => import('../overlays/OvTooltip.vue'), { showing, text, targetElement: element.value }, {}, 'closed')
  }

  function showSoon() {
    timer = setTimeout(show, 100)
  }

  function hide() {
    clearTimeout(timer)
    if (showing)
      showing.value = false
    showing = undefined
  }

  onBeforeUnmount(hide)

  return { show, showSoon, hide }
}
