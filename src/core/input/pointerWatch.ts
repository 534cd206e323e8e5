interface PointerHandlers {
  enter: (event: PointerEvent) => void
  leave: () => void
  click: () => void
}

// A long timeline has thousands of elements with something to tell: four listeners serve them all.
const watched = new WeakMap<Element, Set<PointerHandlers>>()
const entered = new Set<PointerHandlers>()

/**
 * Tells when the pointer comes to an element or into it, goes, and clicks; a finger goes as soon as it lifts or scrolls.
 * Gives the function that stops it.
 */
export function watchPointer(element: Element, handlers: PointerHandlers): () => void {
  const forElement = watched.get(element) ?? new Set()
  watched.set(element, forElement.add(handlers))
  return () => {
    forElement.delete(handlers)
    entered.delete(handlers)
  }
}

const preparations: ((element: HTMLElement) => void)[] = []

/**
 * Prepares each element that bears the attribute as the pointer first comes to it: most of the hundreds on a page
 * never see the pointer, and so cost nothing but their attribute.
 */
export function atFirstTouch(attribute: string, prepare: (element: HTMLElement) => void): void {
  const prepared = new WeakSet<Element>()
  preparations.push((element) => {
    if (element.hasAttribute(attribute) && !prepared.has(element)) {
      prepared.add(element)
      prepare(element)
    }
  })
}

function handlersAround(target: EventTarget | null): Set<PointerHandlers> {
  const found = new Set<PointerHandlers>()
  for (let element = target as HTMLElement | null; element; element = element.parentElement) {
    for (const prepare of preparations)
      prepare(element)
    watched.get(element)?.forEach(handlers => found.add(handlers))
  }
  return found
}

function leaveExcept(present: Set<PointerHandlers>): void {
  for (const handlers of entered) {
    if (!present.has(handlers)) {
      entered.delete(handlers)
      handlers.leave()
    }
  }
}

const options = { capture: true, passive: true }

document.addEventListener('pointerover', (event) => {
  const present = handlersAround(event.target)
  leaveExcept(present)
  for (const handlers of present) {
    if (!entered.has(handlers)) {
      entered.add(handlers)
      handlers.enter(event)
    }
  }
}, options)

document.addEventListener('pointerout', ({ relatedTarget }) => {
  if (!relatedTarget)
    leaveExcept(new Set())
}, options)

document.addEventListener('click', ({ target }) => handlersAround(target).forEach(handlers => handlers.click()), options)
