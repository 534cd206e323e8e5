interface Place {
  element: Element
  parent: Element
  /** among the children of its parent */
  index: number
}

const focusable = 'a[href], button:enabled, input:enabled, select:enabled, textarea:enabled, [tabindex]'

// Whoever uses a pointer doesn't need it, and on a phone a field would open the keyboard.
let usesKeys = true

/**
 * Keeps the keyboard's place when what has the focus is taken away or can't be pressed for a while:
 * a deleted file, a button that became another one, a form on its way to the server.
 */
export function keepFocus(): void {
  document.addEventListener('keydown', () => usesKeys = true, true)
  document.addEventListener('pointerdown', () => usesKeys = false, true)
  document.addEventListener('focusout', ({ target, relatedTarget }) => {
    if (!usesKeys || relatedTarget || !(target instanceof HTMLElement))
      return
    const places = placesAround(target)
    // Later, as others may know better where it belongs.
    setTimeout(() => bringBack(target, places))
  })
  followRemovals()
}

/** Not all browsers say that the focus is lost when its element is taken out of the page. */
function followRemovals(): void {
  let target: HTMLElement
  let places: Place[]
  const observer = new MutationObserver(() => {
    if (target.isConnected)
      return follow()
    observer.disconnect()
    if (usesKeys)
      setTimeout(bringBack, 0, target, places)
  })
  function follow() {
    places = placesAround(target)
    observer.disconnect()
    for (const { parent } of places)
      observer.observe(parent, { childList: true })
  }
  document.addEventListener('focusin', (event) => {
    target = event.target as HTMLElement
    follow()
  })
}

/** Where it and all that is around it stand, from the inside out. */
function placesAround(target: Element): Place[] {
  const places: Place[] = []
  for (let element = target; element.parentElement; element = element.parentElement)
    places.push({ element, parent: element.parentElement, index: [...element.parentElement.children].indexOf(element) })
  return places
}

const isFocusLost = () => document.activeElement === document.body
const isDrawn = (element: Element) => element.getClientRects().length > 0

function bringBack(target: HTMLElement, places: Place[]): void {
  if (!isFocusLost())
    return
  if (target.matches(':disabled'))
    return bringBackWhenEnabled(target)
  const gone = places.findLast(({ element }) => !isDrawn(element))
  // Else it was given up on purpose.
  if (gone)
    nearest(gone)?.focus({ preventScroll: true })
}

function bringBackWhenEnabled(target: HTMLElement): void {
  const observer = new MutationObserver(() => {
    observer.disconnect()
    if (isFocusLost())
      target.focus({ preventScroll: true })
  })
  observer.observe(target, { attributeFilter: ['disabled'] })
}

/** What came in its place or followed it, else what was before it. */
function nearest({ parent, index }: Place): HTMLElement | undefined {
  const siblings = [...parent.children]
  return siblings.slice(index).flatMap(stopsIn)[0] ?? siblings.slice(0, index).flatMap(stopsIn).at(-1)
}

function stopsIn(element: Element): HTMLElement[] {
  return [element, ...element.querySelectorAll(focusable)].filter(stop => stop.matches(focusable) && isDrawn(stop)) as HTMLElement[]
}
