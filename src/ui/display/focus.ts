/** Whether `node` lies inside `parent`; the parent itself counts unless told otherwise. */
export function containsNode(parent: Node | null | undefined, node: Node | null | undefined, orIsParent = true): boolean {
  if (!parent || !node)
    return false
  return parent === node ? orIsParent : parent.contains(node)
}

/** Moves the focus to the nearest earlier sibling that has a tab index. */
export function focusPrev(element: Element | null | undefined, startHere = false, scroll = true): void {
  focusSibling(element, 'previousElementSibling', startHere, scroll)
}

/** Moves the focus to the nearest later sibling that has a tab index. */
export function focusNext(element: Element | null | undefined, startHere = false, scroll = true): void {
  focusSibling(element, 'nextElementSibling', startHere, scroll)
}

function focusSibling(
  element: Element | null | undefined,
  direction: 'previousElementSibling' | 'nextElementSibling',
  startHere: boolean,
  scroll: boolean,
): void {
  let candidate = startHere ? element : element?.[direction]
  while (candidate && !candidate.hasAttribute('tabindex'))
    candidate = candidate[direction]
  ;(candidate as HTMLElement | null | undefined)?.focus({ preventScroll: !scroll })
}
