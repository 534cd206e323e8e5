import { glance, isUnseen, showAllAnew, showUnseenAnew } from './directives/seenFirst'
import { noteAction, rememberPress, whenMovedThere } from './lastPress'

/** In milliseconds: a hand that stops so long may have a new aim. */
const pause = 100
/** In milliseconds: whoever sees something move on their way to it can stop by then. */
const reaction = 300
/** In pixels: so far a resting hand moves the mouse, and a finger misses where it was before. */
const tremor = { mouse: 4, finger: 24 }

/** A field for text isn't among them: pressing it does nothing. */
const pressable = 'a, button, label, select, summary, input:is([type="checkbox"], [type="radio"], [type="file"], [type="submit"]), [role="option"], [tabindex="0"]'

const thingOf = (target: EventTarget | null) => target instanceof Element ? target.closest(pressable) : null

/** when the window has come to the front */
let front = -Infinity
/** when the mouse was last heard of, and when before that */
let [now, before] = [performance.now(), performance.now()]

/** what can be pressed under the pointer */
let thing: Element | null | undefined
/** since when it lies there */
let since = -Infinity
/** when it has come there by itself */
let arrival = -Infinity
/** where people have brought the pointer: a finger when it came down, a mouse since it's in the window */
let last: [x: number, y: number] | undefined

/** Whether people have gone there themselves: what has come by itself lies at their last place, too. */
const isGoneTo = (found: Element | null) => !!last && thingOf(document.elementFromPoint(...last)) !== found

const distance = (from: readonly number[], { clientX, clientY }: PointerEvent) => Math.hypot(clientX - from[0]!, clientY - from[1]!)

function hear(time: number): void {
  if (time > now)
    [now, before] = [time, now]
}

// ---- A mouse

/** what people have brought it to: others may cover that for a while, such as a menu */
let aim: Element | null | undefined
/** when the hand set out for where it is */
let departure = -Infinity
let lastWheel = -Infinity
let lastPress = -Infinity

function point(event: PointerEvent): void {
  const { target, timeStamp, clientX, clientY } = event
  hear(timeStamp)
  const found = thingOf(target)
  if (found !== thing) {
    const isAimedAt = found === aim
      || isGoneTo(found)
      // Those who scroll bring things under the mouse.
      || timeStamp - lastWheel < glance
    arrival = isAimedAt ? -Infinity : timeStamp
    last = [clientX, clientY]
    thing = found
    since = timeStamp
  }
  if (arrival < 0)
    bring(event)
}

function move(event: PointerEvent): void {
  point(event)
  const { timeStamp } = event
  if (lastPress >= departure || timeStamp - before > pause)
    departure = timeStamp
  const way = distance(last!, event)
  // No hand moves it to where it is already: an aid has put it there, to press for somebody.
  if (way > tremor.mouse || (!way && timeStamp - front >= glance))
    bring(event)
}

function bring({ clientX, clientY }: PointerEvent): void {
  arrival = -Infinity
  aim = thing
  last = [clientX, clientY]
}

function leave(): void {
  thing = undefined
  aim = undefined
  last = undefined
  departure = -Infinity
}

// ---- Presses

let isRefusing = false
/** where the key went down that is held */
let keyTarget: EventTarget | null

function comeDown(event: PointerEvent): void {
  const found = thingOf(event.target)
  const isAgain = last && event.timeStamp - lastPress < glance && distance(last, event) < tremor.finger && !isGoneTo(found)
  arrival = isAgain && (found !== thing || event.timeStamp - arrival < glance) ? event.timeStamp : front
  thing = found
  last = [event.clientX, event.clientY]
}

function press(event: PointerEvent): void {
  noteAction()
  const { timeStamp } = event
  const isMouse = event.pointerType === 'mouse'
  if (isMouse) {
    point(event)
    // The browser may tell only now what has come since it last told of the mouse.
    if (arrival === timeStamp)
      arrival = before
  }
  else {
    comeDown(event)
  }
  const change = thing ? whenMovedThere(thing, event) : -Infinity
  // Whoever sets out with the mouse afterwards, or is there before, knows what lies there.
  const isKnown = isMouse && (change < departure || change > since)
  const isNew = timeStamp - arrival < glance
  isRefusing = !!thing && (isNew || (!isKnown && timeStamp - change < reaction))
  lastPress = timeStamp
  // Whoever presses on and on hasn't looked yet.
  showUnseenAnew()
  if (isNew)
    arrival = timeStamp
  if (thing && !isRefusing) {
    aim = thing
    rememberPress(thing)
  }
}

function stop(event: Event): void {
  event.preventDefault()
  event.stopImmediatePropagation()
}

/**
 * A press does what people have seen: what has come under the pointer by itself takes none for a moment. That's a row
 * that moved up because another went, a page that a small window of another website has covered until now, or a button
 * that a stranger's script moves there.
 */
export function refuseUnseenPresses(): void {
  const options = { capture: true, passive: true }
  const ofMouse = (listener: (event: PointerEvent) => void) => (event: PointerEvent) => event.pointerType === 'mouse' && listener(event)
  window.addEventListener('pointerover', ofMouse(point), options)
  window.addEventListener('pointermove', ofMouse(move), options)
  window.addEventListener('pointerout', ofMouse(({ relatedTarget }) => relatedTarget || leave()), options)
  window.addEventListener('wheel', ({ timeStamp }) => lastWheel = timeStamp, options)

  window.addEventListener('pointerdown', (event) => {
    press(event)
    // A finger may be about to swipe.
    if (isRefusing && event.pointerType === 'mouse')
      stop(event)
  }, true)
  // One that no pointer makes has no detail: an aid's, or the client's own.
  for (const type of ['mousedown', 'click', 'auxclick', 'dblclick'] as const)
    window.addEventListener(type, event => isRefusing && event.detail && stop(event), true)
  window.addEventListener('click', event => isUnseen(event.target) && stop(event), true)
  window.addEventListener('keydown', (event) => {
    noteAction()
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
      hear(front)
      showAllAnew()
    }
    isInFrame = false
  }
  window.addEventListener('blur', () => isInFrame = document.hasFocus())
  window.addEventListener('focus', comeToFront)
  document.addEventListener('visibilitychange', () => {
    isInFrame = false
    leave()
    comeToFront()
  })
}
