import { isUnderModal, openModals } from './openModals'

interface TreePlace {
  element: HTMLElement
  parent: HTMLElement
  /** among the children of its parent */
  index: number
}

const focusable = 'a[href], button:enabled, input:enabled, select:enabled, textarea:enabled, [tabindex]'

/** What people have used last: the keys, or a kind of pointer. */
let tool = 'keys'

/** Where the last thing that people did was writing. */
let writtenIn: EventTarget | null = null

/**
 * Keeps the keyboard's place when what has the focus is taken away or can't be pressed for a while:
 * a deleted file, a button that became another one, a form on its way to the server.
 */
export function keepFocus(): void {
  document.addEventListener('keydown', ({ key }) => {
    tool = 'keys'
    if (key === 'Enter' || key === 'Tab')
      writtenIn = null
  }, true)
  document.addEventListener('pointerdown', ({ pointerType }) => tool = pointerType, true)
  for (const press of ['pointerdown', 'paste', 'drop'])
    document.addEventListener(press, () => writtenIn = null, true)
  document.addEventListener('input', event => writtenIn = event instanceof InputEvent ? event.target : null, true)

  let target = document.activeElement as HTMLElement
  let places: TreePlace[]
  // Not all browsers say that the focus is lost when its element is taken out of the page.
  const observer = new MutationObserver(() => target.isConnected ? follow() : lose())
  function follow() {
    places = placesAround(target)
    observer.disconnect()
    for (const { parent } of places)
      observer.observe(parent, { childList: true })
  }
  function lose() {
    observer.disconnect()
    // Later, as others may know better where it belongs.
    setTimeout(bringBack, 0, target, places, tool)
  }
  document.addEventListener('focusin', (event) => {
    target = event.target as HTMLElement
    follow()
  })
  document.addEventListener('focusout', ({ relatedTarget }) => {
    // Not when it only goes with the window.
    if (relatedTarget || !document.hasFocus())
      return
    follow()
    lose()
  })
}

/** Where it and all that is around it stand, from the inside out. */
function placesAround(target: HTMLElement): TreePlace[] {
  const places: TreePlace[] = []
  for (let element = target; element.parentElement; element = element.parentElement)
    places.push({ element, parent: element.parentElement, index: [...element.parentElement.children].indexOf(element) })
  return places
}

const isDrawn = (element: Element) => element.getClientRects().length > 0

function bringBack(target: HTMLElement, places: TreePlace[], lostBy: string): void {
  const isDisabled = target.matches(':disabled')
  // Else it was given up on purpose.
  if (document.activeElement !== document.body || (isDrawn(target) && !isDisabled))
    return
  if (isDisabled && lostBy === 'keys')
    bringBackWhenEnabled(target)
  else
    heirOf(places, lostBy)?.focus({ preventScroll: true })
}

function bringBackWhenEnabled(target: HTMLElement): void {
  const observer = new MutationObserver(() => {
    observer.disconnect()
    takeFreeFocus(target)
  })
  observer.observe(target, { attributeFilter: ['disabled'] })
}

/**
 * What came in the place of something that has gone, or followed it, else what was before it, else the same around that.
 * Whoever uses a mouse goes on as if they had pressed beside it, and a finger with nothing: a field would open the keyboard.
 */
function heirOf(places: TreePlace[], lostBy = tool): HTMLElement | undefined {
  if (lostBy === 'mouse')
    return places.find(({ element }) => element.matches('[tabindex]') && isDrawn(element))?.element
  if (lostBy !== 'keys')
    return
  for (const { parent, index } of places.slice(places.findLastIndex(({ element }) => !isDrawn(element)))) {
    const siblings = [...parent.children]
    const heir = siblings.slice(index).flatMap(stopsIn)[0] ?? siblings.slice(0, index).flatMap(stopsIn).at(-1)
    if (heir)
      return heir
  }
}

/** All that can have the focus, the element among it. */
export function stopsIn(element: Element): HTMLElement[] {
  return [element, ...element.querySelectorAll(focusable)].filter(stop => stop.matches(focusable) && isDrawn(stop)) as HTMLElement[]
}

/** For what lies over the page for a while. The function that it gives leads back to what has the focus now, or to its heir. */
export function rememberFocus(): () => void {
  const target = document.activeElement as HTMLElement
  const places = placesAround(target)
  return () => {
    const next = isDrawn(target) ? target : heirOf(places)
    // Nothing had it on purpose, too. Later the body would take each press, and with that the keys that scroll.
    document.body.tabIndex = -1
    ;(next || document.body).focus({ preventScroll: true })
    document.body.removeAttribute('tabindex')
  }
}

// ---- What takes the focus by itself

/** Whether writing there was the last thing that people did. */
export const isWritingIn = (element: Element | null): boolean => writtenIn === element

/** For what people have opened: it gets the focus at once, or what asks for it there: a page, which the keys scroll, or `autofocus`. Unless they are writing elsewhere by now. */
export function takeFocus(element: HTMLElement | null | undefined, options?: FocusOptions): void {
  const target = element?.querySelector<HTMLElement>('[role="document"], [autofocus]') ?? element
  if (!target)
    return
  const modal = openModals.findLast(({ content }) => content.value?.contains(target))
  if (modal && !target.contains(modal.start ?? null))
    modal.start = target
  if (!isWritingIn(document.activeElement))
    target.focus(options)
}

/** For what people have waited for: it gets the focus only if nobody has it by now, and scrolls nothing. */
export function takeFreeFocus(element: HTMLElement | null | undefined): void {
  const holder = document.activeElement
  if (element && holder?.contains(element) && !isUnderModal(element))
    element.focus({ preventScroll: true })
}
