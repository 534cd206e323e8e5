/*
 * Plays pointer, key and focus events to `refuseUnseenPresses` in a column of buttons and checks
 * which presses reach a button. `time`, `y` and `under` stand for clock, pointer and hover:
 * `moveTo` sets the place, `send` stamps it with the time on each event, and `press` tells which
 * button heard the click. A fresh import before each test matters, because the module remembers
 * the last press outside its function. One test compares long random series with a small model of
 * the rule; the others walk through single cases.
 */
import { beforeEach, expect, it, vi } from 'vitest'

const height = 40

let time = 0
let column: HTMLElement
/** where the pointer is */
let y = 0

/**
 * Rows are 40 high: 35 lies in the first, 45 in the second.
 */
const at = (y: number) => column.children[Math.floor(y / height)]!

function send(type: string, target: EventTarget, init: PointerEventInit = {}): Event {
  const event = new PointerEvent(type, { bubbles: true, cancelable: true, pointerType: 'mouse', clientX: 5, clientY: y, ...init })
  // An event's own stamp can't be set through its constructor, and the pauses are measured by it.
  Object.defineProperty(event, 'timeStamp', { value: time })
  target.dispatchEvent(event)
  return event
}

/** what the mouse was last over, as far as the browser knows */
let under: Element | null = null

function moveTo(row: number, offset = 0): void {
  y = (row + 0.5) * height + offset
  // Without a change of row a browser sends no `pointerover`, though `y` has moved.
  if (at(y) === under)
    return
  send('pointerover', at(y), { relatedTarget: under })
  under = at(y)
}

/** Gives what hears of it. */
function press(pointerType = 'mouse'): string | undefined {
  // Stays undefined if the click is stopped at the window, before it gets to the button.
  let heard: string | undefined
  const target = at(y)
  target.addEventListener('click', () => heard = target.id, { once: true })
  send('pointerdown', target, { pointerType })
  time += 20
  // With a detail of 0 it would pass for a click that no pointer made.
  send('click', target, { pointerType, detail: 1 })
  return heard
}

let added = 0

function add(): void {
  const button = document.createElement('button')
  button.id = `b${added++}`
  button.textContent = 'Follow'
  column.append(button)
}

beforeEach(async () => {
  added = 0
  time = 1000
  under = null
  document.body.innerHTML = '<div></div>'
  column = document.querySelector('div')!
  for (let count = 0; count < 6; count++)
    add()
  // The module looks up the place of the earlier press here, so the answer must follow the same
  // rows as `at`.
  document.elementFromPoint = (_, y) => at(y)
  // The moment of coming to the front is read from this clock, and compared with the stamps of
  // events.
  vi.spyOn(performance, 'now').mockImplementation(() => time)
  vi.resetModules()
  // Each module hears on a window of its own.
  const listening = new AbortController()
  // Taken before the spy is in place, which would otherwise call itself.
  const { addEventListener } = window
  vi.spyOn(window, 'addEventListener').mockImplementation((type: string, listener: any, options?: any) =>
    addEventListener.call(window, type, listener, { ...(typeof options === 'object' ? options : { capture: options }), signal: listening.signal }))
  const { refuseUnseenPresses } = await import('./unseenPresses')
  refuseUnseenPresses()
  return () => listening.abort()
})

it.each([1, 2, 3, 4, 5, 6])('counts every press but the second half of a double click on something else: series %i', (seed) => {
  const random = (below: number) => {
    // The product stays below 2 ** 53, so each seed repeats its series exactly.
    seed = seed * 48271 % 0x7FFFFFFF
    return seed % below
  }
  const pointerType = ['mouse', 'touch'][seed % 2]!
  const outcomes = { pressed: 0, refused: 0 }
  // What people remember of their last press that did something, and whether they have done anything else since.
  let last = { id: '', words: '', y: 0, time: 0 }
  // Nothing has been pressed yet, so the first press must count.
  let isBusy = true

  moveTo(0)
  for (let step = 0; step < 2000; step++) {
    time += 1 + random(random(4) ? 250 : 900)
    const what = random(12)
    if (what < 2) {
      moveTo(random(6), random(3))
    }
    else if (what < 3) {
      send(pointerType === 'mouse' ? 'wheel' : 'pointercancel', at(y))
      isBusy = true
    }
    else if (what < 5) {
      // Others write, or somebody leaves the list.
      column.children[random(6)]!.remove()
      // Keeps six rows, so that `at` finds a button wherever `moveTo` has gone.
      add()
    }
    else if (what < 6) {
      const changed = column.children[random(6)]!
      changed.textContent = changed.textContent === 'Follow' ? 'Unfollow' : 'Follow'
    }
    else {
      const { id, textContent } = at(y)
      const words = textContent!
      // Offsets reach 2 at most and rows are 40 apart, so 10 tells the same row from another for
      // mouse and finger alike.
      const isMeant = isBusy || time - last.time > 550 || Math.abs(y - last.y) > 10 || (id === last.id && words === last.words)
      expect(press(pointerType), `step ${step}`).toBe(isMeant ? id : undefined)
      outcomes[isMeant ? 'pressed' : 'refused']++
      // A refused press leaves `last` alone: after one that counted at 1000, one refused at 1200
      // doesn't keep one at 1600 from counting.
      if (isMeant) {
        last = { id, words, y, time }
        isBusy = false
      }
    }
  }
  // A series that hardly ever refused, or hardly ever pressed, would prove nothing.
  expect(Math.min(outcomes.pressed, outcomes.refused)).toBeGreaterThan(30)
})

it('knows what has become something else from what counts', () => {
  moveTo(0)
  const button = column.firstElementChild!
  const pressTwice = (change: () => void) => {
    // Longer than a double click may take, so the first press of each pair counts.
    time += 1000
    const first = press()
    change()
    time += 100
    return [first, press()]
  }
  button.textContent = 'pressed 9 times'
  expect(pressTwice(() => button.textContent = 'pressed 10 times')).toEqual(['b0', 'b0'])
  expect(pressTwice(() => button.textContent = 'Stop')).toEqual(['b0', undefined])
  expect(pressTwice(() => button.ariaPressed = 'true')).toEqual(['b0', undefined])
})

it('presses two small things side by side, and not what has moved up between two taps', () => {
  // 35 and 45 are 10 apart, within a finger's 16. Both presses count, since `b0` still lies at 35
  // when `b1` is pressed.
  y = height - 5
  expect(press('touch')).toBe('b0')
  y += 10
  expect(press('touch')).toBe('b1')
  y -= 10
  expect(press('touch')).toBe('b0')
  // `b1` moves up to 35, where `b0` was pressed last, so the tap at 45 is refused although it
  // would hit `b2`.
  column.firstElementChild!.remove()
  y += 10
  expect(press('touch')).toBe(undefined)
  time += 700
  expect(press('touch')).toBe('b2')
})

it('lets nobody press what another window has covered until now', () => {
  moveTo(1)
  time += 1000
  // Another window covers this one for a while, and goes under a press.
  under = null
  // Without focus in the document, the blur means another window and not a frame in the page.
  vi.spyOn(document, 'hasFocus').mockReturnValue(false)
  window.dispatchEvent(new Event('blur'))
  time += 2000
  vi.mocked(document.hasFocus).mockReturnValue(true)
  window.dispatchEvent(new Event('focus'))
  moveTo(1)
  time += 100
  expect(press()).toBe(undefined)
  // The refused press starts the wait anew, and this one comes 20 ms later at the same place.
  expect(press('touch')).toBe(undefined)
  // From there it's brought to another.
  moveTo(3)
  expect(press()).toBe('b3')

  // A player's frame gives the focus back, and the window was here all along.
  time += 1000
  // `hasFocus` still gives true, so the focus that follows doesn't count as coming to the front.
  window.dispatchEvent(new Event('blur'))
  window.dispatchEvent(new Event('focus'))
  time += 10
  expect(press('touch')).toBe('b3')
})

it('presses what people bring their mouse to in a window that lay behind, or in another tab', () => {
  moveTo(0)
  expect(press()).toBe('b0')
  under = null
  time += 1000
  moveTo(0)
  // This move names the row it came from, so the mouse's entry stays at 20, and the press at 60 is
  // far enough from it.
  moveTo(1)
  window.dispatchEvent(new Event('focus'))
  expect(press()).toBe('b1')
  // The browser may think that the mouse has never left that tab.
  document.dispatchEvent(new Event('visibilitychange'))
  time += 50
  expect(press()).toBe(undefined)
  // The distance is taken from the refused press at 60, not from this new entry at 85: the press
  // at 100 is 40 away.
  moveTo(2, -15)
  moveTo(2)
  expect(press()).toBe('b2')
})

it('leaves a press alone that no pointer makes, but not a key that is held from before', () => {
  moveTo(0)
  const heard: string[] = []
  for (const type of ['click', 'keydown'])
    column.addEventListener(type, ({ target }) => heard.push(`${type} ${(target as Element).id}`))
  window.dispatchEvent(new Event('focus'))
  expect(press()).toBe(undefined)
  const [first, second] = column.children as unknown as HTMLElement[]
  // The refusal from the press above still holds; this click passes because its detail is 0.
  first!.click()
  const key = (target: Element, repeat = false) => target.dispatchEvent(new KeyboardEvent('keydown', { key: 'Enter', repeat, bubbles: true, cancelable: true }))
  key(first!)
  key(first!, true)
  // The key went down on the first button, so its repeat is stopped on the second until a new
  // stroke comes there.
  key(second!, true)
  key(second!)
  expect(heard).toEqual(['click b0', 'keydown b0', 'keydown b0', 'keydown b1'])
})
