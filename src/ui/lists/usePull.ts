import type { Ref } from 'vue'
import { onBeforeUnmount, onMounted, ref } from 'vue'
import { getScrollContainer } from '@/core/router/scroll'

const releaseTime = 120
/** With a mouse, so little isn't a pull yet: people click, and mark text. */
const mouseSlack = 10

interface Point {
  clientX: number
  clientY: number
}

const startEvent = 'ontouchstart' in window ? 'touchstart' : 'mousedown'

const pointOf = (event: MouseEvent | TouchEvent): Point => 'touches' in event ? event.touches[0]! : event

/** The nearest element around the list that has something to scroll. */
function findScroller(element: HTMLElement | null): Element | null {
  let container = getScrollContainer(element)
  while (container && container.scrollHeight <= container.clientHeight)
    container = getScrollContainer(container.parentElement)
  return container ?? document.scrollingElement
}

/** Follows a finger or a mouse that pulls an element down at its top, and refreshes once it is let go far enough. */
export function usePull(root: Readonly<Ref<HTMLElement | null>>, { threshold, isDisabled, refresh }: {
  threshold: number
  isDisabled: () => boolean
  refresh: () => Promise<unknown>
}) {
  const distance = ref(0)
  const pulling = ref(false)
  const refreshing = ref(false)
  const pastThreshold = ref(false)

  let start: Point | null = null
  let currentY = 0
  let scroller: Element | null = null
  let frame = 0
  let stopFollowing: (() => void) | undefined

  function begin(event: MouseEvent | TouchEvent) {
    if (refreshing.value || isDisabled() || start || ('button' in event && event.button))
      return
    cancelAnimationFrame(frame)
    scroller = findScroller(root.value)
    start = { clientX: pointOf(event).clientX, clientY: pointOf(event).clientY }
    currentY = start.clientY

    // Only a listener that may cancel the scrolling can hold it up: it is there only where a pull can begin.
    const passive = !!scroller?.scrollTop
    const events = 'touches' in event
      ? { move: 'touchmove', end: 'touchend', cancel: 'touchcancel' } as const
      : { move: 'mousemove', end: 'mouseup', cancel: 'blur' } as const
    const target = 'touches' in event ? event.target! : window
    const onEnd = () => void end(true)
    const onCancel = () => void end(false)
    target.addEventListener(events.move, move as EventListener, { passive })
    target.addEventListener(events.end, onEnd)
    target.addEventListener(events.cancel, onCancel)
    stopFollowing = () => {
      target.removeEventListener(events.move, move as EventListener)
      target.removeEventListener(events.end, onEnd)
      target.removeEventListener(events.cancel, onCancel)
    }
  }

  function move(event: MouseEvent | TouchEvent) {
    if (refreshing.value || isDisabled() || !start)
      return
    // Of a mouse that is released over a menu or a dragged link nobody tells.
    if ('buttons' in event && !event.buttons)
      return void end(false)
    const { clientX: x, clientY: y } = pointOf(event)
    const step = y - currentY
    if (!pulling.value) {
      const isMouse = !('touches' in event)
      const isSideways = Math.abs(x - start.clientX) > Math.abs(y - start.clientY)
      if (isSideways || (isMouse && !document.getSelection()?.isCollapsed))
        return void end(false)
      if (isMouse && y - start.clientY < mouseSlack)
        return
    }
    currentY = y
    if (step <= 0 || scroller?.scrollTop)
      return
    if (event.cancelable)
      event.preventDefault()
    pulling.value = true
    distance.value += step
    pastThreshold.value = distance.value >= threshold
  }

  async function end(released: boolean) {
    stopFollowing?.()
    stopFollowing = undefined
    start = null
    if (!pulling.value || refreshing.value)
      return
    if (released && pastThreshold.value) {
      pastThreshold.value = false
      refreshing.value = true
      await shrinkTo(threshold)
      await refresh()
    }
    pastThreshold.value = false
    await shrinkTo(0)
    pulling.value = false
    refreshing.value = false
  }

  function shrinkTo(target: number): Promise<void> {
    const from = distance.value
    const began = performance.now()
    return new Promise((resolve) => {
      function step() {
        const done = Math.min((performance.now() - began) / releaseTime, 1)
        distance.value = Math.min(distance.value, from - (from - target) * done)
        if (done < 1 && distance.value > target)
          frame = requestAnimationFrame(step)
        else
          resolve()
      }
      step()
    })
  }

  onMounted(() => root.value!.addEventListener(startEvent, begin, { passive: true }))
  onBeforeUnmount(() => {
    cancelAnimationFrame(frame)
    stopFollowing?.()
  })

  return { distance, pulling, refreshing, pastThreshold }
}
