/** The point of the anchor element where a popup attaches. */
export interface Anchor {
  x: 'center' | 'right'
  y: 'center' | 'bottom'
}

export interface PlacementInput {
  /** in px of the window */
  anchorRect: Pick<DOMRect, 'left' | 'top' | 'width' | 'height'>
  content: { width: number, height: number }
  window: { width: number, height: number }
  /** how far the page is scrolled; null for a popup that stays in the window */
  scroll: { x: number, y: number } | null
  anchor: Anchor
  /** the popup may move above the anchor instead of covering it */
  noOverlap: boolean
}

export interface Placement {
  left: number
  top: number
  /** absent: as it was */
  maxHeight?: number
  transformOrigin: string
}

const margin = 16

/** Places a popup beside its anchor so that it stays in the window. */
export function placePopup({ anchorRect: r, content, window, scroll, anchor, noOverlap }: PlacementInput): Placement {
  const { x: sx, y: sy } = scroll ?? { x: 0, y: 0 }
  // On a page the last pixel would make it scroll.
  const spare = scroll ? 1 : 0
  const lowest = window.height - margin + sy

  let left = r.left + sx + (anchor.x === 'center' ? (r.width - content.width) / 2 : r.width)
  let top = r.top + sy + (anchor.y === 'center' ? -content.height / 2 : r.height)
  if (left + content.width - sx > window.width)
    left = window.width - content.width + sx - spare

  const below = lowest - top
  const above = r.top - margin
  let maxHeight: number | undefined = below
  if (top + content.height > lowest) {
    if (!noOverlap || anchor.x !== 'center') {
      maxHeight = undefined
      top = lowest - content.height - spare
    }
    else if (below < above / 3) {
      maxHeight = above
      top = sy + above + margin - content.height
    }
  }
  if (top < 0)
    top = margin
  left = Math.max(left, 0)

  const originX = left >= r.left + r.width + sx ? 'left' : left + content.width <= r.left + sx ? 'right' : 'center'
  const originY = top >= r.top + r.height + sy ? 'top' : top + content.height <= r.top + sy ? 'bottom' : 'center'
  return { left, top, maxHeight, transformOrigin: `${originX} ${originY}` }
}
