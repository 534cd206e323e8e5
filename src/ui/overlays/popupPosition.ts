export type Direction = 'top' | 'bottom' | 'left' | 'right'

export interface PositionOptions {
  anchorElement?: Element | null
  /** px of the page, used without an anchor element */
  x?: number
  y?: number
  direction: Direction
  align?: 'center' | 'top'
  /** px added to the top of a popup that is aligned to the top */
  alignOffset?: number
  /** px between anchor and popup */
  innerMargin?: number
}

export interface PopupPosition {
  /** px of the page */
  left: number
  top: number
  transformOrigin: string
}

/** Finds the place of a floating element beside an element or a point, on the other side where the first one leaves the window. */
export function computePopupPosition(element: HTMLElement, options: PositionOptions): PopupPosition {
  const { direction, align = 'center', alignOffset = 0, innerMargin = 0 } = options
  const width = element.offsetWidth
  const height = element.offsetHeight
  const anchor = anchorBox(options)
  const centreX = (anchor.left + anchor.right) / 2
  const centreY = (anchor.top + anchor.bottom) / 2

  const acrossLeft = () => {
    const left = centreX - width / 2
    return left + width - window.scrollX > window.innerWidth ? window.innerWidth - width + window.scrollX - 1 : left
  }
  const acrossTop = (top = centreY - height / 2) =>
    top + height - window.scrollY > window.innerHeight ? window.innerHeight - height + window.scrollY - 1 : top

  const places: Record<Direction, () => PopupPosition> = {
    top: () => ({ left: acrossLeft(), top: anchor.top - height - innerMargin, transformOrigin: 'center bottom' }),
    bottom: () => ({ left: acrossLeft(), top: anchor.bottom + innerMargin, transformOrigin: 'center top' }),
    left: () => ({ left: anchor.left - width - innerMargin, top: acrossTop(), transformOrigin: 'right center' }),
    right: () => ({
      left: anchor.right + innerMargin,
      top: acrossTop(align === 'top' ? anchor.top + alignOffset : undefined),
      transformOrigin: 'left center',
    }),
  }

  const place = places[direction]()
  if (direction === 'top' && place.top < window.scrollY)
    return places.bottom()
  if (direction === 'left' && place.left < window.scrollX)
    return places.right()
  return place
}

function anchorBox({ anchorElement, x = 0, y = 0 }: PositionOptions) {
  if (!anchorElement)
    return { left: x, right: x, top: y, bottom: y }
  const { left, right, top, bottom } = anchorElement.getBoundingClientRect()
  return {
    left: left + window.scrollX,
    right: right + window.scrollX,
    top: top + window.scrollY,
    bottom: bottom + window.scrollY,
  }
}
