import type { DirectiveBinding, ObjectDirective } from 'vue'

/** In milliseconds: what has come later than that nobody has seen yet. A double click takes less. */
export const glance = 600

/** With the timers of those that people can't have seen yet. */
const elements = new Map<Element, number | undefined>()

/**
 * It takes no press before people can have seen it, or its new value, however they came to it: a question that another
 * website has opened, or words that a stranger's script puts into their mouths. With `false` it's like any other.
 */
export const vSeenFirst: ObjectDirective<Element, unknown> = {
  // A script may press it before anybody is told that it's there.
  beforeMount: begin,
  mounted: begin,
  updated: (element, { value, oldValue }) => void (value !== oldValue && showAnew(element)),
  unmounted(element) {
    clearTimeout(elements.get(element))
    elements.delete(element)
  },
}

function begin(element: Element, { value }: DirectiveBinding): void {
  if (value !== false)
    showAnew(element)
}

function showAnew(element: Element): void {
  clearTimeout(elements.get(element))
  element.setAttribute('aria-disabled', 'true')
  elements.set(element, window.setTimeout(() => {
    element.removeAttribute('aria-disabled')
    elements.set(element, undefined)
  }, glance))
}

export function isUnseen(target: EventTarget | null): boolean {
  return [...elements].some(([element, timer]) => timer && element.contains(target as Node))
}

/** The window has come to the front. */
export const showAllAnew = (): void => elements.forEach((_, element) => showAnew(element))

/** Whoever presses on and on hasn't looked yet. */
export const showUnseenAnew = (): void => elements.forEach((timer, element) => timer && showAnew(element))
