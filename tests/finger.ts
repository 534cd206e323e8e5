import type { Page } from '@playwright/test'

interface Point { x: number, y: number }

/** Drags a finger over the glass, past all the points, as slowly as people do. */
export async function drag(page: Page, ...[start, ...points]: [Point, ...Point[]]): Promise<void> {
  const devtools = await page.context().newCDPSession(page)
  const touch = (type: 'touchStart' | 'touchMove' | 'touchEnd', ...touchPoints: Point[]) =>
    devtools.send('Input.dispatchTouchEvent', { type, touchPoints })
  await touch('touchStart', start)
  let from = start
  for (const to of points) {
    for (let step = 1; step <= 10; step++)
      await touch('touchMove', { x: from.x + (to.x - from.x) * step / 10, y: from.y + (to.y - from.y) * step / 10 })
    from = to
  }
  await touch('touchEnd')
  await devtools.detach()
}
