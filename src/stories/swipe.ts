interface Point { x: number, y: number }

/** Which way a finger went over the screen: `previous` to the right, `next` to the left, or nowhere in particular. */
export function swipeOf(from: Point, to: Point): 'previous' | 'next' | undefined {
  const [dx, dy] = [to.x - from.x, to.y - from.y]
  if (Math.abs(dx) <= 50 || Math.abs(dx) <= Math.abs(dy))
    return undefined
  return dx > 0 ? 'previous' : 'next'
}
