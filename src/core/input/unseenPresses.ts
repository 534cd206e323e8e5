import { glance, isUnseen, showAllAnew, showUnseenAnew } from './directives/seenFirst'

/** In milliseconds: whoever takes longer to press again doesn't double-click. */
const longestPause = 550
/** In pixels: so far a resting hand moves the mouse, and a finger misses where it was before. */
const tremor = { mouse: 4, finger: 16 }

function isNear(place: MouseEvent, { clientX, clientY, pointerType }: PointerEvent): boolean {
  return Math.hypot(clientX - place.clientX, clientY - place.clientY) <= tremor[pointerType === 'mouse' ? 'mouse' : 'finger']
}

/** What lies there, and what it says that a press does. A counter stays what it is. */
function lookAt({ clientX, clientY }: MouseEvent) {
  const target = document.elementFromPoint(clientX, clientY)
  const button = target?.closest('a, button, label, summary')
  const words = button && `${[button.ariaLabel, button.ariaPressed, button.textContent!.replace(/\d/g, '')]}`
  return { thing: button ?? target, words }
}

/** the last press that did something, unless people have done something else since */
let first: { place: MouseEvent, seen: ReturnType<typeof lookAt> } | undefined

/** Whether something else lies there than what the first half of a double click was meant for. */
function isAstray(event: PointerEvent): boolean {
  if (!first || event.timeStamp - first.place.timeStamp > longestPause || !isNear(first.place, event))
    return false
  const { thing, words } = lookAt(first.place)
  return thing !== first.seen.thing || words !== first.seen.words
}

function stop(event: Event): void {
  event.preventDefault()
  event.stopImmediatePropagation()
}

/**
 * A double click is one press: its second half does nothing to what has come there since the first, or has become
 * something else, such as "Follow" that asks by then whether to unfollow. Every other press counts.
 */
export function refuseUnseenPresses(): void {
  /** when the window has come to the front: another may have covered it until then */
  let front = -Infinity
  /** where the mouse has come into it */
  let entry: PointerEvent | undefined
  /** the last press since then that may have been meant for that other one */
  let covered: PointerEvent | undefined
  let isRefusing = false
  window.addEventListener('pointerover', (event) => {
    if (!entry || !event.relatedTarget)
      entry = event
  }, true)
  window.addEventListener('pointerdown', (event) => {
    const isCovered = event.timeStamp - (covered?.timeStamp ?? front) < glance && isNear(covered ?? entry ?? event, event)
    // Whoever presses on and on there hasn't looked yet.
    if (isCovered)
      covered = event
    showUnseenAnew()
    isRefusing = isCovered || isAstray(event)
    if (isRefusing)
      stop(event)
  }, true)
  // One that no pointer makes has no detail: an aid's, or the client's own. Whoever listens to `dblclick` means both halves.
  for (const type of ['click', 'auxclick'] as const)
    window.addEventListener(type, event => isRefusing && event.detail && stop(event), true)
  window.addEventListener('click', (event) => {
    if (isUnseen(event.target))
      stop(event)
    else if (event.detail)
      first = { place: event, seen: lookAt(event) }
  }, true)
  // Whoever scrolls meanwhile brings things there themselves.
  for (const type of ['wheel', 'keydown', 'pointercancel'])
    window.addEventListener(type, () => first = undefined, { capture: true, passive: true })

  /** where the key went down that is held */
  let keyTarget: EventTarget | null
  window.addEventListener('keydown', (event) => {
    if (event.key !== 'Enter')
      return
    if (!event.repeat)
      keyTarget = event.target
    if (event.target !== keyTarget || isUnseen(event.target))
      stop(event)
  }, true)

  let isInFrame = false
  const comeToFront = () => {
    // A player's frame gives the focus back to the page, and the window stays where it is.
    if (!isInFrame) {
      front = performance.now()
      covered = undefined
      showAllAnew()
    }
    isInFrame = false
  }
  window.addEventListener('blur', () => isInFrame = document.hasFocus())
  window.addEventListener('focus', comeToFront)
  document.addEventListener('visibilitychange', () => {
    isInFrame = false
    entry = undefined
    comeToFront()
  })
}
