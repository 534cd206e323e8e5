/*
 * Turns pointer events into strokes on a canvas, whose pixels are the only record of them. `begin`
 * sets a point, every `draw` joins it to the next one, and `end` drops it, so that a pointer
 * moving without a press leaves no line.
 */
import type { Ref } from 'vue'
import { onMounted, ref } from 'vue'

/** Free-hand drawing on a canvas that may be shown in another size than its own. */
export function useBrush(canvas: Readonly<Ref<HTMLCanvasElement | null>>) {
  const brushSize = ref(5)
  const brushColor = ref('#ffffff')
  const hasDrawn = ref(false)
  let last: [x: number, y: number] | undefined

  const context = () => canvas.value?.getContext('2d') ?? undefined

  function pointOf({ clientX, clientY }: PointerEvent): [number, number] {
    const { left, top, width, height } = canvas.value!.getBoundingClientRect()
    // On a canvas 375 wide, shown 250 wide and 10 from the left, a `clientX` of 110 gives (110 -
    // 10) × 375 / 250 = 150.
    return [(clientX - left) * canvas.value!.width / width, (clientY - top) * canvas.value!.height / height]
  }

  // Each move is a line of its own, and round ends close the gaps where two meet at an angle.
  onMounted(() => Object.assign(context() ?? {}, { lineCap: 'round', lineJoin: 'round' }))

  return {
    brushSize,
    brushColor,
    hasDrawn,
    begin(event: PointerEvent) {
      // The stroke goes on when the finger leaves the canvas and comes back.
      canvas.value!.setPointerCapture(event.pointerId)
      last = pointOf(event)
    },
    draw(event: PointerEvent) {
      const pen = context()
      if (!last || !pen)
        return
      const to = pointOf(event)
      pen.strokeStyle = brushColor.value
      pen.lineWidth = brushSize.value
      pen.beginPath()
      pen.moveTo(...last)
      pen.lineTo(...to)
      pen.stroke()
      last = to
      hasDrawn.value = true
    },
    end: () => last = undefined,
    clear() {
      context()?.clearRect(0, 0, canvas.value!.width, canvas.value!.height)
      hasDrawn.value = false
    },
  }
}
