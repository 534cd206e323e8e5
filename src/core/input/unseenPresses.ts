import { glance, isUnseen, showAllAnew, showUnseenAnew } from './directives/seenFirst'

interface Press {
  thing: Element
  words: string | false
  place: MouseEvent
}

/** In pixels: so far a resting hand moves the mouse, and a finger misses where it was before. */
const tremor = { mouse: 4, finger: 24 }

const pressable = 'a, button, label, summary'

function thingAt(target: Element | null): Element | null {
  return target?.closest(pressable) ?? target
}

/** What it says that a press does. A counter stays what it is. */
function wordsOf(thing: Element): string | false {
  return thing.matches(pressable)
    && `${[thing.ariaLabel, thing.ariaPressed, thing.ariaExpanded, thing.textContent]}`.replace(/\d/g, '')
}

/** The last press that did something; none where that was in a window that lay before this one. */
let first: Press | undefined
/** when the last press was, unless people have done something else since */
let lastTime = -Infinity
/** where the mouse has come into the window */
let entry: MouseEvent | undefined

/** Whoever goes elsewhere means what lies there. */
function follow(event: PointerEvent): void {
  const isMouse = event.pointerType === 'mouse'
  const present = isMouse ? entry ??= event : event
  const from = first?.place ?? present
  if (Math.hypot(event.clientX - from.clientX, event.clientY - from.clientY) > tremor[isMouse ? 'mouse' : 'finger'])
    lastTime = -Infinity
}

/** Whether something else lies there than what the first half of a double click was meant for. */
function isAstray(thing: Element): boolean {
  if (thing === first?.thing)
    return wordsOf(thing) !== first.words
  // Beside a thing that has stayed lies its neighbour.
  return !first || thingAt(document.elementFromPoint(first.place.clientX, first.place.clientY)) !== first.thing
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
  const options = { capture: true, passive: true }
  let press: Press | undefined
  let isRefusing = false
  window.addEventListener('pointermove', follow, options)
  window.addEventListener('pointerdown', (event) => {
    follow(event)
    const thing = thingAt(event.target as Element)!
    isRefusing = event.timeStamp - lastTime < glance && isAstray(thing)
    if (isRefusing)
      stop(event)
    else
      press = { thing, words: wordsOf(thing), place: event }
    // Whoever presses on and on hasn't looked yet.
    showUnseenAnew()
  }, true)
  // Of a finger that scrolls there's none. One that no pointer makes has no detail: an aid's, or the client's own.
  window.addEventListener('click', ({ detail, timeStamp }) => {
    if (!detail || !press)
      return
    lastTime = timeStamp
    if (!isRefusing)
      first = press
  }, options)
  // Whoever listens to `dblclick` means both halves.
  for (const type of ['mousedown', 'click', 'auxclick'] as const)
    window.addEventListener(type, event => isRefusing && event.detail && stop(event), true)
  // Whoever scrolls meanwhile brings things there themselves.
  for (const type of ['wheel', 'keydown', 'pointercancel'])
    window.addEventListener(type, () => first && (lastTime = -Infinity), options)

  window.addEventListener('click', event => isUnseen(event.target) && stop(event), true)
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

  // The first half may have closed a window from elsewhere that lay before this one.
  window.addEventListener('pointerout', ({ relatedTarget }) => relatedTarget || (entry = undefined), options)
  let isInFrame = false
  const comeToFront = () => {
    // A player's frame gives the focus back to the page, and the window stays where it is.
    if (!isInFrame) {
      first = undefined
      lastTime = performance.now()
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
