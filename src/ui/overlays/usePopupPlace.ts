import type { Ref } from 'vue'
import type { Anchor, Placement } from './modalPlacement'
import { nextTick, shallowRef, watch } from 'vue'
import { useResize } from '@/core/input/useResize'
import { windowHeight, windowWidth } from '@/core/input/windowSize'
import { placePopup } from './modalPlacement'

/** Keeps a popup beside the element that it was opened from, while it is shown. */
export function usePopupPlace(
  content: Readonly<Ref<HTMLElement | null>>,
  source: () => HTMLElement | null,
  options: () => { anchor: Anchor, noOverlap: boolean },
) {
  const place = shallowRef<Placement>()
  const isFixed = shallowRef(false)

  watch(source, (element) => {
    if (!element)
      return
    isFixed.value = hasFixedAncestor(element)
    nextTick(placeContent)
  }, { immediate: true })

  useResize(content, placeContent)
  watch([windowWidth, windowHeight], placeContent, { flush: 'post' })

  function placeContent() {
    const element = source()
    // What it was opened from may be gone by now: then it stays where it is.
    if (!element || !content.value || (place.value && !element.isConnected))
      return
    const { maxHeight = place.value?.maxHeight, ...placement } = placePopup({
      anchorRect: element.getBoundingClientRect(),
      content: { width: content.value.offsetWidth, height: content.value.offsetHeight },
      window: { width: windowWidth.value, height: windowHeight.value },
      scroll: isFixed.value ? null : { x: window.scrollX, y: window.scrollY },
      ...options(),
    })
    place.value = { ...placement, maxHeight }
  }

  return { place, isFixed }
}

function hasFixedAncestor(element: Element | null): boolean {
  return !!element && element !== document.body && (isFixedNow(element) || hasFixedAncestor(element.parentElement))
}

/** A header that sticks to its place doesn't scroll either. */
function isFixedNow(element: Element): boolean {
  const { position, top } = getComputedStyle(element)
  return position === 'fixed' || (position === 'sticky' && Math.abs(element.getBoundingClientRect().top - Number.parseFloat(top)) < 1)
}
