import type { Ref } from 'vue'
import type { Place } from '@/core/router/place'
import { onMounted, onUnmounted } from 'vue'
import { useResize } from '@/core/input/useResize'
import { currentPlace } from '@/core/router/place'
import { getScrollContainer } from '@/core/router/scroll'
import { useRouter } from '@/core/router/useRouter'

/**
 * Keeps the row that one reads where it is while others above it grow, or are drawn for the first time. Most browsers do
 * so by themselves.
 */
export function useSteadyRows(list: Readonly<Ref<HTMLElement | null>>): void {
  if (CSS.supports('overflow-anchor', 'auto'))
    return
  const router = useRouter()
  let scroller: Element
  let place: Place | undefined

  function remember() {
    place = list.value?.isConnected ? currentPlace(scroller) : undefined
  }
  useResize(list, () => {
    const row = place?.row?.deref()
    if (list.value?.contains(row ?? null))
      scroller.scrollTop += row!.getBoundingClientRect().top - place!.rowTop
    remember()
  })

  /** The same browsers forget the heights of rows that leave the document with their page. */
  function keepHeights() {
    if (!list.value?.isConnected)
      return
    const groups = [...list.value.children] as HTMLElement[]
    const heights = groups.map(({ offsetHeight }) => offsetHeight)
    groups.forEach((group, index) => group.style.containIntrinsicBlockSize = `auto ${heights[index]}px`)
  }

  onMounted(() => {
    scroller = getScrollContainer(list.value) ?? document.scrollingElement!
    window.addEventListener('scroll', remember, { passive: true, capture: true })
    router.on('change', keepHeights)
  })
  onUnmounted(() => {
    window.removeEventListener('scroll', remember, { capture: true })
    router.off('change', keepHeights)
  })
}
