/** Whether `node` lies inside `parent`; the parent itself counts unless told otherwise. */
export function containsNode(parent: Node | null | undefined, node: Node | null | undefined, orIsParent = true): boolean {
  if (!parent || !node)
    return false
  return parent === node ? orIsParent : parent.contains(node)
}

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
export function focusPrev(element: Element | null | undefined, startHere = false, scroll = true): void {
  focusSibling(element, 'previous', startHere, scroll)
}

/** Moves the focus to the nearest later sibling that has a tab index. */
export function focusNext(element: Element | null | undefined, startHere = false, scroll = true): void {
  focusSibling(element, 'next', startHere, scroll)
}

function focusSibling(element: Element | null | undefined, side: Side, startHere: boolean, scroll: boolean): void {
  let candidate = startHere ? element : element && siblingOf(element, side)
  while (candidate && !candidate.hasAttribute('tabindex'))
    candidate = siblingOf(candidate, side)
  ;(candidate as HTMLElement | null | undefined)?.focus({ preventScroll: !scroll })
}
