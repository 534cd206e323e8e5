import type { Ref } from 'vue'
import { nextTick, onUnmounted } from 'vue'
import { useResize } from '../input/useResize'
import { getScrollContainer } from './scroll'

/**
 * What follows an element stays where it is on the screen while the element grows: browsers don't see to that at the
 * top of a page, and some nowhere. `makeRoom` hears by how much the page is too short for it. The function that it gives
 * is for right before the element grows: something else on the page may have moved it since.
 */
export function useSteadyPlace(above: Readonly<Ref<HTMLElement | null>>, makeRoom: (height: number) => void): () => void {
  let place: number | undefined
  const edge = () => above.value?.isConnected ? above.value.getBoundingClientRect().bottom : undefined
  const remember = () => place = edge()

  useResize(above, () => {
    const before = place
    remember()
    // Who reads what stands above sees it grow downwards.
    if (before === undefined || place === undefined || before > window.innerHeight / 2)
      return
    const scroller = getScrollContainer(above.value) ?? document.scrollingElement!
    const settle = () => {
      scroller.scrollTop += edge()! - before
      return edge()! - before
    }
    const missing = settle()
    if (missing >= 1) {
      makeRoom(missing)
      void nextTick(settle).then(remember)
    }
    remember()
  })

  window.addEventListener('scroll', remember, { passive: true, capture: true })
  onUnmounted(() => window.removeEventListener('scroll', remember, { capture: true }))

  return () => void remember()
}
