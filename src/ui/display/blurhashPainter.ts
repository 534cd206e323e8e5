import type { VNode } from 'vue'
import { decode } from 'blurhash'
import { onceNear } from '@/core/input/elementObservers'

const waiting = new Set<HTMLElement>()
const longestTurn = 4

const waitUntilNear = onceNear((box) => {
  if (!waiting.size)
    setTimeout(paintSome)
  waiting.add(box)
})

/**
 * Paints the colours of a box's `data-blurhash` into it once it comes near the view: a long list of pictures would
 * otherwise spend its first moments on colours that nobody sees.
 */
export function paintWhenNear({ el }: VNode): void {
  waitUntilNear(el as HTMLElement)
}

/** A wall of pictures comes near all at once: between a few of them, the page answers to whoever uses it. */
function paintSome() {
  const end = performance.now() + longestTurn
  for (const box of waiting) {
    if (performance.now() > end)
      return void setTimeout(paintSome)
    waiting.delete(box)
    paint(box)
  }
}

function paint(box: HTMLElement) {
  const { blurhash, size = '64', loaded } = box.dataset
  if (!blurhash || (loaded != null && !box.classList.contains('framed')))
    return
  const canvas = document.createElement('canvas')
  canvas.width = canvas.height = Number(size)
  const context = canvas.getContext('2d')
  if (!context)
    return
  try {
    const image = context.createImageData(canvas.width, canvas.height)
    image.data.set(decode(blurhash, canvas.width, canvas.height))
    context.putImageData(image, 0, 0)
    box.prepend(canvas)
  }
  catch {
    // A malformed hash gives no placeholder; the picture comes all the same.
  }
}
