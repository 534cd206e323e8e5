import { expect, it } from 'vitest'
import { placed, spread, turned } from './sphere'

it('a cloud keeps its shape while it turns, and stays within its box', () => {
  for (const point of spread(25)) {
    const moved = turned(point, 1.2, -0.7)
    expect(Math.hypot(moved.x, moved.y, moved.z)).toBeCloseTo(1)
    const { x, y } = placed(moved, 300, 200)
    expect(x > 16 && x < 284 && y > 10 && y < 190).toBe(true)
  }
  // A quarter turn brings what was at the right to the front.
  expect(turned({ x: -1, y: 0, z: 0 }, Math.PI / 2, 0).z).toBeCloseTo(1)
})
