type Side = 'previous' | 'next'

/** The sibling on that side. A group that only serves the layout (`role="presentation"`) is no border. */
export function siblingOf(element: Element, side: Side): Element | null | undefined {
  const sibling = element[`${side}ElementSibling`]
  if (sibling || element.parentElement?.getAttribute('role') !== 'presentation')
    return sibling
  const group = element.parentElement[`${side}ElementSibling`]
  return side === 'next' ? group?.firstElementChild : group?.lastElementChild
}

/** Moves the focus to the nearest earlier sibling that has a tab index. */
export const focusPrev = (element: Element): void => focusSibling(element, 'previous')

/** Moves the focus to the nearest later sibling that has a tab index. */
export const focusNext = (element: Element): void => focusSibling(element, 'next')

function focusSibling(element: Element, side: Side): void {
  let candidate = siblingOf(element, side)
  while (candidate && !candidate.hasAttribute('tabindex'))
    candidate = siblingOf(candidate, side)
  ;(candidate as HTMLElement | null | undefined)?.focus()
}
