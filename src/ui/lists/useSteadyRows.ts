import type { Ref } from 'vue'
import type { Place } from '@/core/router/place'
import { onMounted, onUnmounted } from 'vue'
import { useResize } from '@/core/input/useResize'
import { currentPlace } from '@/core/router/place'
import { getScrollContainer } from '@/core/router/scroll'

/**
 * Keeps the row that one reads where it is while others above it grow. Most browsers do so by themselves. In the others
 * no group of rows is left out before its height is known.
 */
export function useSteadyRows(list: Readonly<Ref<HTMLElement | null>>): void {
  if (CSS.supports('overflow-anchor', 'auto'))
    return
  let scroller: HTMLElement
  let place: Place | undefined
  let lastWidth = 0

  function remember() {
    place = list.value?.isConnected ? currentPlace(scroller) : undefined
  }

  useResize(list, (width) => {
    // In the page cache nothing can be measured.
    if (!width)
      return void (place = undefined)
    const groups = [...list.value!.children] as HTMLElement[]
    if (width !== lastWidth)
      groups.forEach(({ classList }) => classList.remove('measured'))
    lastWidth = width

    const read = place?.rows[0]
    const row = read?.element.deref()
    if (list.value!.contains(row ?? null))
      scroller.scrollTop += row!.getBoundingClientRect().top - read!.top
    remember()
    keepHeights(groups)
  })

  /** What the browser has measured itself it forgets as soon as the page goes into the cache. */
  function keepHeights(groups: readonly HTMLElement[]) {
    const heights = groups.map(group => group.getBoundingClientRect().height)
    groups.forEach((group, index) => {
      group.style.containIntrinsicBlockSize = `${heights[index]}px`
      group.classList.add('measured')
    })
  }

  onMounted(() => {
    scroller = getScrollContainer(list.value) ?? document.documentElement
    window.addEventListener('scroll', remember, { passive: true, capture: true })
  })
  onUnmounted(() => window.removeEventListener('scroll', remember, { capture: true }))
}
