/*
 * Mounts the drag logic in two bare components, which hear of each other's drags through the
 * shared `deckEvents`.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { createApp } from 'vue'
import { useColumnDrag } from './useColumnDrag'

// Keeps the real profile module, with its store and connection, out of this test.
vi.mock('./profile', () => ({ changeDeck: vi.fn() }))

function dragged(id: string) {
  let drag!: ReturnType<typeof useColumnDrag>
  const app = createApp({
    setup() {
      drag = useColumnDrag(id)
      return () => null
    },
  })
  app.mount(document.createElement('div'))
  return { ...drag, remove: () => app.unmount() }
}

const start = { dataTransfer: { setData: () => {} } } as unknown as DragEvent

beforeEach(() => void vi.useFakeTimers())
afterEach(() => void vi.useRealTimers())

it('lets people use the columns again after a drag, however it ends', () => {
  const [one, other] = [dragged('a'), dragged('b')]
  one.handle.dragstart(start)
  vi.runAllTimers()
  expect([one.isDragged.value, other.isReady.value]).toEqual([true, true])
  one.handle.dragend()
  expect([one.isDragged.value, other.isReady.value]).toEqual([false, false])

  // over before it counted
  one.handle.dragstart(start)
  // Ends within the 10 ms before a drag counts, so the timer must be cleared or `isReady` would
  // stay true.
  one.handle.dragend()
  vi.runAllTimers()
  expect(other.isReady.value).toBe(false)

  // removed on its way
  one.handle.dragstart(start)
  vi.runAllTimers()
  // No `dragend` follows here; unmounting has to announce the end itself.
  one.remove()
  expect(other.isReady.value).toBe(false)
})
