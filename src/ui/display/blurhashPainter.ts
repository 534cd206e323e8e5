import type { VNode } from 'vue'
import { onceNear } from '@/core/input/elementObservers'
import { blurhashPixels } from './blurhashPixels'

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
  const side = Number(size)
  // A malformed hash gives no placeholder; the picture comes all the same.
  const pixels = blurhashPixels(blurhash, side)
  if (!pixels)
    return
  const canvas = document.createElement('canvas')
  canvas.width = canvas.height = side
  canvas.getContext('2d')?.putImageData(new ImageData(pixels, side), 0, 0)
  box.prepend(canvas)
}
