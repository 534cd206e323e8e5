import { decode } from 'blurhash'

const jobs = new Map<Element, () => void>()
let observer: IntersectionObserver | undefined

/**
 * Paints a blurhash once its canvas comes near the view: a long list of pictures would otherwise
 * spend its first moments on colours that nobody sees. Returns what calls it off.
 */
export function paintWhenNear(canvas: HTMLCanvasElement, hash: string, size: number): () => void {
  observer ??= new IntersectionObserver((entries) => {
    for (const { isIntersecting, target } of entries) {
      if (isIntersecting) {
        jobs.get(target)?.()
        forget(target)
      }
    }
  }, { rootMargin: '50%' })

  jobs.set(canvas, () => paint(canvas, hash, size))
  observer.observe(canvas)
  return () => forget(canvas)
}

function forget(canvas: Element) {
  jobs.delete(canvas)
  observer?.unobserve(canvas)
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
