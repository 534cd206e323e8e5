interface Neighbour {
  element: HTMLElement
  box: DOMRect
  top: number
  left: number
}

/** In milliseconds: whoever presses later has looked anew. */
const patience = 5000

let pressed: Element | undefined
/** What lay around the last press, from the inside out. */
let neighbours: Neighbour[] = []
let lastChange = -Infinity
let timer: number | undefined
const changes = new ResizeObserver(() => lastChange = performance.now())

function forget(): void {
  changes.disconnect()
  clearTimeout(timer)
  pressed = undefined
  neighbours = []
}

/** Whoever goes on pressing aims at what they have seen by now. */
export function rememberPress(element: Element): void {
  forget()
  pressed = element
  for (let parent = element.parentElement; parent; parent = parent.parentElement) {
    for (const child of parent.children) {
      if (!(child instanceof HTMLElement))
        continue
      neighbours.push({ element: child, box: child.getBoundingClientRect(), top: child.offsetTop, left: child.offsetLeft })
      changes.observe(child)
    }
  }
  timer = window.setTimeout(forget, patience)
}

const hasMoved = ({ element, top, left }: Neighbour) => element.offsetTop !== top || element.offsetLeft !== left

function isInPlaceOfOther(found: Element, { clientX: x, clientY: y, pointerType }: PointerEvent): boolean {
  const aim = neighbours.find(({ box }) => box.left <= x && x < box.right && box.top <= y && y < box.bottom)
  if (!aim || aim.element.contains(found))
    return false
  // A finger that comes down again is like a mouse that has stayed.
  if (aim.element === pressed)
    return pointerType !== 'mouse' && (!pressed.isConnected || hasMoved(aim))
  const own = neighbours.find(({ element }) => element.contains(found))
  return !!own && hasMoved(own) && aim.element.isConnected && hasMoved(aim)
}

const ownMoves = new WeakMap<Element, number>()

/** What moves by itself, as others write, says so: a finger is nowhere before it comes down. */
export function tellMove(element: Element | null): void {
  if (element)
    ownMoves.set(element, performance.now())
}

export function lastOwnMove(found: Element | null): number {
  let time = -Infinity
  for (let element = found; element; element = element.parentElement)
    time = Math.max(time, ownMoves.get(element) ?? time)
  return time
}

/** When it has moved to where people aim at something else, if it has. */
export function whenMovedThere(found: Element, event: PointerEvent): number {
  return isInPlaceOfOther(found, event) ? lastChange : -Infinity
}
