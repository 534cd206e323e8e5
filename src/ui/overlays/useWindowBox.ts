import type { Ref } from 'vue'
import type { Edge, WindowBox } from './windowGeometry'
import { computed, nextTick, onBeforeUnmount, onMounted, shallowRef } from 'vue'
import { followPointer } from '@/core/input/followPointer'
import { keepInside, resizeBox } from './windowGeometry'

const doubleClick = 300

const viewport = () => ({ width: window.innerWidth, height: window.innerHeight })

/** Where a floating window stands and how large it is, while people drag its title and its edges. */
export function useWindowBox(root: Readonly<Ref<HTMLElement | null>>, initial: { width: number, height: number | null }) {
  const isMaximized = shallowRef(false)
  const place = shallowRef({ left: 0, top: 0 })
  const size = shallowRef<{ width: number, height: number | null }>({
    width: Math.min(initial.width, window.innerWidth),
    height: initial.height && Math.min(initial.height, window.innerHeight),
  })

  const style = computed(() => isMaximized.value
    ? undefined
    : {
        left: `${place.value.left}px`,
        top: `${place.value.top}px`,
        width: `${size.value.width}px`,
        height: size.value.height ? `${size.value.height}px` : undefined,
      })

  function measure(): WindowBox {
    return { ...place.value, width: root.value!.offsetWidth, height: root.value!.offsetHeight }
  }

  function stayInside() {
    // While it fades away it has no element any more.
    if (root.value)
      place.value = keepInside(measure(), viewport())
  }

  onMounted(() => {
    const { width, height } = measure()
    place.value = { left: (window.innerWidth - width) / 2, top: (window.innerHeight - height) / 2 }
    window.addEventListener('resize', stayInside)
  })
  onBeforeUnmount(() => window.removeEventListener('resize', stayInside))

  let lastPress = -Infinity

  /** Moves the window with the pointer; a double click maximizes it. */
  function grabTitle(event: PointerEvent) {
    if (event.button !== 0)
      return
    const wasMaximized = isMaximized.value
    const sincePress = event.timeStamp - lastPress
    isMaximized.value = sincePress < doubleClick
    // The press after a double click is a new one.
    lastPress = isMaximized.value ? -Infinity : event.timeStamp
    if (isMaximized.value)
      return

    // A maximized window comes under the pointer in its former size.
    const grab = wasMaximized
      ? { x: size.value.width / 2, y: 20 }
      : { x: event.clientX - place.value.left, y: event.clientY - place.value.top }
    let box: WindowBox | undefined
    const move = (x: number, y: number) => {
      box ??= measure()
      place.value = keepInside({ ...box, left: x - grab.x, top: y - grab.y }, viewport())
    }
    followPointer(event, (x, y) => {
      // Dragging is no half of a double click; a hand that isn't quite still is.
      if (Math.hypot(x - event.clientX, y - event.clientY) > 4)
        lastPress = -Infinity
      move(x, y)
    })
    if (wasMaximized)
      nextTick(() => move(event.clientX, event.clientY))
  }

  function grabEdges(event: PointerEvent, edges: Edge[]) {
    const start = measure()
    followPointer(event, (x, y) => {
      const { left, top, width, height } = resizeBox(start, edges, x - event.clientX, y - event.clientY, viewport())
      place.value = { left, top }
      size.value = { width, height }
    })
  }

  return { isMaximized, style, grabTitle, grabEdges }
}
