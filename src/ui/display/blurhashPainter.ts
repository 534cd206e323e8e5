import { decode } from 'blurhash'
import { whenNear } from '@/core/input/elementObservers'

const waiting = new Map<HTMLCanvasElement, () => void>()
const longestTurn = 4

/**
 * Paints a blurhash once its canvas comes near the view: a long list of pictures would otherwise
 * spend its first moments on colours that nobody sees. Returns what calls it off.
 */
export function paintWhenNear(canvas: HTMLCanvasElement, hash: string, size: number): () => void {
  const stop = whenNear(canvas, () => {
    if (!waiting.size)
      setTimeout(paintSome)
    waiting.set(canvas, () => paint(canvas, hash, size))
  })
  return () => {
    stop()
    waiting.delete(canvas)
  }
}

/** A wall of pictures comes near all at once: between a few of them, the page answers to whoever uses it. */
function paintSome() {
  const end = performance.now() + longestTurn
  for (const [canvas, paint] of waiting) {
    if (performance.now() > end)
      return void setTimeout(paintSome)
    waiting.delete(canvas)
    paint()
  }
}

function paint(canvas: HTMLCanvasElement, hash: string, size: number) {
  const context = canvas.getContext('2d')
  if (!context)
    return
  context.clearRect(0, 0, size, size)
  try {
    const image = context.createImageData(size, size)
    image.data.set(decode(hash, size, size))
    context.putImageData(image, 0, 0)
  }
  catch {
    // A malformed hash leaves the placeholder empty; the picture comes all the same.
  }
}
