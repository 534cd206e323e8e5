import { beforeEach, expect, it, vi } from 'vitest'

const height = 20

let time = 0
let column: HTMLElement
/** where the mouse is, and what the browser has last told of */
let mouse = 0
let told: Element | null = null

const at = (y: number) => document.querySelector('.cover') ?? column.children[Math.floor(y / height)]!

function send(type: string, target: Element, init: PointerEventInit = {}): Event {
  const event = new PointerEvent(type, { bubbles: true, cancelable: true, pointerType: 'mouse', clientX: 5, clientY: mouse, ...init })
  Object.defineProperty(event, 'timeStamp', { value: time })
  target.dispatchEvent(event)
  return event
}

function tell(): void {
  if (at(mouse) === told)
    return
  told = at(mouse)
  send('pointerover', told)
}

function moveTo(row: number): void {
  mouse = row * height + height / 2
  tell()
  send('pointermove', at(mouse))
}

/** Gives what hears of it. */
function press(pointerType = 'mouse'): string | undefined {
  let heard: string | undefined
  if (pointerType === 'mouse')
    tell()
  const target = at(mouse)
  target.addEventListener('click', () => heard = target.id, { once: true })
  send('pointerdown', target, { pointerType })
  send('click', target, { pointerType, detail: 1 })
  return heard
}

let added = 0

function add(): void {
  const button = document.createElement('button')
  button.id = `b${added++}`
  column.append(button)
}

beforeEach(async () => {
  added = 0
  time = 1000
  told = null
  document.body.innerHTML = '<div></div>'
  column = document.querySelector('div')!
  for (let count = 0; count < 6; count++)
    add()
  document.elementFromPoint = (_, y) => at(y)
  vi.spyOn(performance, 'now').mockImplementation(() => time)
  vi.resetModules()
  // Each module hears on a window of its own.
  const listening = new AbortController()
  const { addEventListener } = window
  vi.spyOn(window, 'addEventListener').mockImplementation((type: string, listener: any, options?: any) =>
    addEventListener.call(window, type, listener, { ...(typeof options === 'object' ? options : { capture: options }), signal: listening.signal }))
  const { refuseUnseenPresses } = await import('./unseenPresses')
  refuseUnseenPresses()
  return () => listening.abort()
})

it.each([1, 2, 3, 4, 5, 6])('presses what people have brought the mouse to, or could see for half a second: series %i', (seed) => {
  const random = (below: number) => {
    seed = seed * 48271 % 0x7FFFFFFF
    return seed % below
  }
  // What people expect.
  let under: Element | undefined
  let aim: Element | undefined
  let since = 0
  const look = (isBrought = false) => {
    if (at(mouse) === under)
      return
    under = at(mouse)
    since = time
    if (isBrought)
      aim = under
  }

  moveTo(0)
  look(true)
  const outcomes = { pressed: 0, refused: 0 }
  for (let step = 0; step < 2000; step++) {
    time += 1 + random(random(4) ? 200 : 900)
    const what = random(10)
    if (what < 2) {
      const row = random(6)
      if (at(row * height) !== at(mouse)) {
        moveTo(row)
        look(true)
      }
    }
    else if (what < 4) {
      column.children[random(6)]!.remove()
      add()
      tell()
      look()
    }
    else if (what < 5) {
      const cover = document.querySelector('.cover')
      if (cover)
        cover.remove()
      else
        document.body.insertAdjacentHTML('beforeend', '<p class="cover"></p>')
      tell()
      look()
    }
    else if (under!.matches('button')) {
      const isSeen = under === aim || time - since >= 500
      expect(press(), `step ${step}`).toBe(isSeen ? under!.id : undefined)
      outcomes[isSeen ? 'pressed' : 'refused']++
      if (isSeen)
        aim = under
      else
        since = time
    }
  }
  expect(Math.min(outcomes.pressed, outcomes.refused)).toBeGreaterThan(50)
})

it('presses what has lain under a resting mouse since the page began, after a look', () => {
  mouse = height / 2
  time += 100
  expect(press()).toBe(undefined)
  time += 600
  expect(press()).toBe('b0')
})

it('lets nobody press what another window has covered until now', () => {
  moveTo(1)
  time += 1000
  // Another window covers this one for a while, and goes under a press.
  send('pointerout', at(mouse))
  told = null
  vi.spyOn(document, 'hasFocus').mockReturnValue(false)
  window.dispatchEvent(new Event('blur'))
  time += 2000
  vi.mocked(document.hasFocus).mockReturnValue(true)
  window.dispatchEvent(new Event('focus'))
  tell()
  send('pointermove', at(mouse))
  time += 100
  expect(press()).toBe(undefined)
  // From there it's brought to another.
  moveTo(3)
  expect(press()).toBe('b3')

  // A player's frame gives the focus back, and the window was here all along.
  time += 1000
  window.dispatchEvent(new Event('blur'))
  window.dispatchEvent(new Event('focus'))
  time += 10
  expect(press('touch')).toBe('b3')
})

it('presses what people come back to from another tab, though the browser thinks that the mouse has never left it', () => {
  moveTo(1)
  document.dispatchEvent(new Event('visibilitychange'))
  for (let step = 0; step < 3; step++) {
    time += 700
    mouse += 3
    send('pointermove', at(mouse))
  }
  time += 10
  expect(press()).toBe('b1')
})

it('lets nobody press what has come in the way of their mouse or their finger', async () => {
  const { tellMove } = await import('./lastPress')
  moveTo(0)
  time += 1000
  moveTo(1)
  time += 50
  tellMove(column.children[3]!)
  time += 50
  moveTo(3)
  expect(press()).toBe(undefined)
  expect(press('touch')).toBe(undefined)
  // Whoever taps again, since nothing has happened, has seen it.
  time += 350
  expect(press('touch')).toBe('b3')

  time += 50
  moveTo(1)
  time += 50
  tellMove(column.children[3]!)
  time += 50
  moveTo(3)
  expect(press()).toBe(undefined)
  // They see it, and set out for it anew.
  moveTo(1)
  time += 150
  moveTo(3)
  expect(press()).toBe('b3')
})

it('takes two quick taps for one, unless they fall on the same', () => {
  mouse = height / 2
  expect([press('touch'), press('touch')]).toEqual(['b0', 'b0'])
  // Two small ones, side by side
  mouse += height
  expect(press('touch')).toBe('b1')
  mouse -= height
  expect(press('touch')).toBe('b0')
  column.firstElementChild!.remove()
  time += 300
  expect(press('touch')).toBe(undefined)
  time += 300
  expect(press('touch')).toBe(undefined)
  time += 600
  expect(press('touch')).toBe('b1')
})

it('leaves a press alone that no pointer makes, but not a key that is held from before', () => {
  mouse = height / 2
  const heard: string[] = []
  for (const type of ['click', 'keydown'])
    column.addEventListener(type, ({ target }) => heard.push(`${type} ${(target as Element).id}`))
  expect(press()).toBe(undefined)
  const [first, second] = column.children as unknown as HTMLElement[]
  first!.click()
  const key = (target: Element, repeat = false) => target.dispatchEvent(new KeyboardEvent('keydown', { key: 'Enter', repeat, bubbles: true, cancelable: true }))
  key(first!)
  key(first!, true)
  key(second!, true)
  key(second!)
  expect(heard).toEqual(['click b0', 'keydown b0', 'keydown b0', 'keydown b1'])
})
