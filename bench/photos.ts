/*
 * Draws one large JPEG in the page, then by turns drops it on the drive and does the bare picture
 * work by hand. Everything runs in a single evaluate, so both sides use the same file and clock,
 * and making the photo isn't timed.
 */
import type { Measure, Run } from './bench'
import { medianOf } from './bench'

/** From the drop of a photo of 12 megapixels to its upload, against bare decoding, drawing and encoding. */
export const photos: Measure = async (bench) => {
  const { page, close } = await bench.open('/my/drive')
  await page.locator('.drive .contents').waitFor()
  const times = await page.evaluate(async () => {
    const canvas = document.createElement('canvas')
    canvas.width = 4000
    canvas.height = 3000
    const context = canvas.getContext('2d')!
    // Scattered rectangles give the encoder something to do; the remainders keep their corners on
    // the canvas.
    for (let index = 0; index < 3000; index++) {
      context.fillStyle = `hsl(${index * 7}, 70%, ${index % 90}%)`
      context.fillRect((index * 733) % 4000, (index * 397) % 3000, 300, 200)
    }
    const encode = (canvas: HTMLCanvasElement) => new Promise<Blob>(resolve => canvas.toBlob(blob => resolve(blob!), 'image/jpeg', 0.85))
    const photo = new File([await encode(canvas)], 'photo.jpg', { type: 'image/jpeg' })

    async function bare() {
      const begin = performance.now()
      const picture = await createImageBitmap(photo)
      const small = document.createElement('canvas')
      // Keeps the 4:3 of 4000 × 3000.
      small.width = 2048
      small.height = 1536
      small.getContext('2d')!.drawImage(picture, 0, 0, small.width, small.height)
      await encode(small)
      return performance.now() - begin
    }

    async function upload() {
      const dataTransfer = new DataTransfer()
      dataTransfer.items.add(photo)
      const begin = performance.now()
      // Observing starts before the drop and leaves out earlier entries, so an upload from a
      // previous run can't be taken for this one.
      const sent = new Promise<number>(resolve => new PerformanceObserver((list, observer) => {
        const request = list.getEntries().find(({ name }) => name.endsWith('/drive/files/create'))
        if (request) {
          observer.disconnect()
          // The entry is delivered once the request is over, but its start is what counts: sending
          // isn't part of the time.
          resolve(request.startTime)
        }
      }).observe({ type: 'resource' }))
      document.querySelector('.drive .contents')!.dispatchEvent(new DragEvent('drop', { dataTransfer, bubbles: true, cancelable: true }))
      return await sent - begin
    }

    const times: Run[] = []
    for (let run = 0; run < 7; run++)
      times.push({ client: await upload(), yardstick: await bare() })
    return times
  })
  await close()
  return [{ what: 'Preparing a photo for its upload ÷ the bare work', ...medianOf(times), unit: 'ms', most: 1.5 }]
}
