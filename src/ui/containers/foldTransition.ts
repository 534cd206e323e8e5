/** Hooks of a `<Transition>` whose element opens from no height to its own, and folds back. */
export const foldTransition = {
  onEnter: (element: Element) => animate(element, 0, (element as HTMLElement).offsetHeight),
  onAfterEnter: release,
  onLeave: (element: Element) => animate(element, (element as HTMLElement).offsetHeight, 0),
  onAfterLeave: release,
  onEnterCancelled: release,
  onLeaveCancelled: release,
}

function animate(element: Element, from: number, to: number) {
  const { style } = element as HTMLElement
  style.overflow = 'hidden'
  style.height = `${from}px`
  void (element as HTMLElement).offsetHeight // the browser must have seen the first height
  style.height = `${to}px`
}

function release(element: Element) {
  const { style } = element as HTMLElement
  style.height = ''
  style.overflow = ''
}
