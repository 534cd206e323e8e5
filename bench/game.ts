/*
 * Starts the game and, inside the page, times key presses against plain filling of the same
 * canvas. Both go through `timeOf`, which reads a pixel back after each act, and they alternate
 * for 15 runs with a frame between them.
 */
import type { Measure } from './bench'

/** From the key to the new picture, against no more than filling the board's squares once. */
export const gameKey: Measure = async (bench) => {
  const opened = await bench.open('/pruffstack')
  const { page } = opened
  await page.getByRole('button', { name: /start|play/i }).first().click()
  const canvas = page.getByRole('img', { name: 'Pruffstack' })
  const times = await canvas.evaluate(async (canvas: HTMLCanvasElement) => {
    // The function given to `evaluate` runs in the page, out of reach of the bench's own `median`,
    // so it brings one along.
    const middle = (values: number[]) => values.sort((a, b) => a - b)[Math.floor(values.length / 2)]!
    const timeOf = (act: () => void) => {
      const start = performance.now()
      // Drawing is recorded first: only reading the picture tells that it's there.
      for (let round = 0; round < 20; round++) {
        act()
        canvas.getContext('2d')!.getImageData(0, 0, 1, 1)
      }
      return (performance.now() - start) / 20
    }
    const colors = ['#00ffff', '#ffff00', '#800080', '#00ff00']
    const fill = () => {
      const context = canvas.getContext('2d')!
      for (let square = 0; square < 200; square++) {
        context.fillStyle = colors[square % 4]!
        // Ten squares make a row: square 57 lies at x = 7 × 30 = 210 and y = 5 × 30 = 150.
        context.fillRect(square % 10 * 30, Math.floor(square / 10) * 30, 30, 30)
      }
    }
    let turn = 0
    // Dispatching runs the listeners before it returns, so their work falls within the timing.
    // Right and left alternate, which keeps the presses from all pushing the same way.
    const press = () => window.dispatchEvent(new KeyboardEvent('keydown', { key: turn++ % 2 ? 'ArrowLeft' : 'ArrowRight' }))
    const client: number[] = []
    const yardstick: number[] = []
    for (let run = 0; run < 15; run++) {
      client.push(timeOf(press))
      yardstick.push(timeOf(fill))
      await new Promise(requestAnimationFrame)
    }
    return { client: middle(client), yardstick: middle(yardstick) }
  })
  await opened.close()
  return [{ what: 'From key to picture in the game ÷ filling the board', ...times, unit: 'ms', most: 3 }]
}
