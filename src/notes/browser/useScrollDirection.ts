import type { Ref } from 'vue'
import { onBeforeUnmount, onMounted } from 'vue'

export type ScrollDirection = 'down' | 'up'

/**
 * Tells whether a framed page is read downwards or upwards. Pages of other origins tell nothing by themselves:
 * from them come only gestures beside the frame, and messages if they choose to send any.
 */
export function useScrollDirection(
  content: Readonly<Ref<HTMLElement | null>>,
  frame: Readonly<Ref<HTMLIFrameElement | null>>,
  onDirection: (direction: ScrollDirection) => void,
): void {
  const listening = new AbortController()
  const options = { capture: true, passive: true, signal: listening.signal }
  let touchY = 0

  const report = (distance: number, least: number) => {
    if (Math.abs(distance) > least)
      onDirection(distance > 0 ? 'down' : 'up')
    return Math.abs(distance) > least
  }
  const isInside = ({ target }: Event) => target instanceof Node && content.value?.contains(target)

  onMounted(() => {
    window.addEventListener('wheel', event => isInside(event) && report(event.deltaY, 0), options)
    window.addEventListener('touchstart', event => touchY = event.touches[0]!.clientY, options)
    window.addEventListener('touchmove', (event) => {
      const { clientY } = event.touches[0]!
      if (isInside(event) && report(touchY - clientY, 15))
        touchY = clientY
    }, options)
    window.addEventListener('message', ({ source, data }) => {
      if (source && source === frame.value?.contentWindow && data?.type === 'iframe-scroll')
        onDirection(data.direction === 'down' ? 'down' : 'up')
    }, options)
  })
  onBeforeUnmount(() => listening.abort())
}
