export interface WindowBox {
  left: number
  top: number
  width: number
  height: number
}

export interface Viewport {
  width: number
  height: number
}

export type Edge = 'top' | 'right' | 'bottom' | 'left'

const minWidth = 250
const minHeight = 50

/** The box after its edges have been dragged by some px. */
export function resizeBox(box: WindowBox, edges: readonly Edge[], dx: number, dy: number, viewport: Viewport): WindowBox {
  const resized = { ...box }
  if (edges.includes('top'))
    [resized.top, resized.height] = dragStart(box.top, box.height, dy, minHeight)
  if (edges.includes('left'))
    [resized.left, resized.width] = dragStart(box.left, box.width, dx, minWidth)
  if (edges.includes('bottom'))
    resized.height = dragEnd(box.top, box.height, dy, minHeight, viewport.height)
  if (edges.includes('right'))
    resized.width = dragEnd(box.left, box.width, dx, minWidth, viewport.width)
  return resized
}

/** The far end stays where it is. */
function dragStart(start: number, size: number, distance: number, min: number): [start: number, size: number] {
  const newStart = Math.max(Math.min(start + distance, start + size - min), 0)
  return [newStart, start + size - newStart]
}

function dragEnd(start: number, size: number, distance: number, min: number, limit: number): number {
  return start + size + distance < limit ? Math.max(size + distance, min) : limit - start
}

/** Where a window may stand: its top and right edges stay in view, whatever its size. */
export function keepInside(box: WindowBox, viewport: Viewport): Pick<WindowBox, 'left' | 'top'> {
  return {
    left: Math.min(Math.max(box.left, 0), viewport.width - box.width),
    top: Math.max(Math.min(box.top, viewport.height - box.height), 0),
  }
}
