interface Neighbour {
  element: HTMLElement
  box: DOMRect
  top: number
  left: number
}

/** In milliseconds: whoever presses later has looked anew. */
const patience = 5000
/** In milliseconds: what comes later isn't expected any more. */
const answerTime = 1000

/** Of thousands beside each other, people aim at these on either side. */
const reach = 30

let pressed: Element | undefined
/** What lay around the last press, from the inside out. */
let neighbours: Neighbour[] = []
let lastAction = -Infinity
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
  for (let inner = element; inner.parentElement; inner = inner.parentElement) {
    const siblings = [...inner.parentElement.children]
    const place = siblings.indexOf(inner)
    for (const child of siblings.slice(Math.max(0, place - reach), place + reach + 1)) {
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

const arrivals = new WeakMap<Element, number>()

/** What moves by itself, as others write, says so: a finger is nowhere before it comes down. */
export function tellMove(element: Element | null): void {
  if (element)
    arrivals.set(element, performance.now())
}

/** A press or a key may bring a dialog. */
export function noteAction(): void {
  lastAction = performance.now()
}

/** One has come. */
export function tellDialog(element: Element | null): void {
  if (performance.now() - lastAction > answerTime)
    tellMove(element)
}

/** When it has come to where people aim at something else, if it has. */
export function whenMovedThere(found: Element, event: PointerEvent): number {
  let time = isInPlaceOfOther(found, event) ? lastChange : -Infinity
  for (let element: Element | null = found; element; element = element.parentElement)
    time = Math.max(time, arrivals.get(element) ?? time)
  return time
}
