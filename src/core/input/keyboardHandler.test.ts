/*
 * Plays the phone for the handler: `phone.show` and `phone.hide` stand for the native keyboard
 * events, `resize` for a window that shrinks or turns. Fake timers run the handler's delays, and
 * each test gets a new handler on a fresh page.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { KeyboardHandler } from './keyboardHandler'

vi.mock('../platform/platform', () => ({ isNativePlatform: true }))
/**
 * The imported module builds a handler as it loads, which calls `watchKeyboard` at once, so
 * `phone` has to exist before the imports run.
 */
const phone = vi.hoisted(() => ({ show: (_height: number) => {}, hide: () => {} }))
vi.mock('../platform/keyboard', () => ({
  watchKeyboard: async (handlers: typeof phone) => Object.assign(phone, handlers),
  controlKeyboard: async () => {},
}))

const viewport = Object.assign(new EventTarget(), { width: 400, height: 800 })
let handler: KeyboardHandler

beforeEach(() => {
  vi.useFakeTimers()
  vi.stubGlobal('visualViewport', viewport)
  Object.assign(viewport, { width: 400, height: 800 })
  document.body.removeAttribute('style')
  document.head.innerHTML = '<meta name="viewport" content="user-scalable=no">'
  document.body.innerHTML = '<div data-keyboard-resize-enabled><input id="in"></div><input id="out">'
  handler = new KeyboardHandler()
})

afterEach(async () => {
  await handler.cleanup()
  vi.useRealTimers()
  vi.unstubAllGlobals()
})

function resize(size: Partial<{ width: number, height: number }>) {
  Object.assign(viewport, size)
  viewport.dispatchEvent(new Event('resize'))
}

/**
 * 300 ms cover the 50 before the field is measured and the 150 before it is scrolled to.
 */
async function focusAt(id: string, bottom: number) {
  const field = document.getElementById(id)!
  vi.spyOn(field, 'getBoundingClientRect').mockReturnValue({ bottom } as DOMRect)
  field.scrollIntoView = vi.fn()
  field.focus()
  await vi.advanceTimersByTimeAsync(300)
  return field
}

// 800 - 680 = 120 is too little for a keyboard, 800 - 500 = 300 is enough. A new width makes 400
// the height to compare with, so the difference is 0.
it.each([
  [{ height: 680 }, false, 0],
  [{ height: 500 }, true, 300],
  [{ height: 400, width: 800 }, false, 0],
])('takes a window of %j for one with a keyboard: %s', (size, isOpen, height) => {
  resize(size)
  expect(handler.getKeyboardState()).toMatchObject({ isOpen, height })
})

// In a window of 600, a field down to 700 lacks 700 - 600 + 50 = 150, but 0.8 * 300 = 240 is more.
// One at 200 is in sight and gets 0.3 of the keyboard, 75 for 250, and at most 100.
it.each([
  ['in', 700, 300, '240px'],
  ['in', 200, 400, '100px'],
  ['in', 200, 250, '75px'],
  ['out', 700, 300, ''],
])('makes room for the field %s at %i px above a keyboard of %i px: %s', async (id, bottom, height, padding) => {
  viewport.height = 600
  phone.show(height)
  const field = await focusAt(id, bottom)
  expect(document.body.style.paddingBottom).toBe(padding)
  expect(field.scrollIntoView).toHaveBeenCalledTimes(padding === '240px' ? 1 : 0)
})

it('leaves nothing behind when the keyboard hides', async () => {
  const heard = vi.fn()
  handler.addListener(heard)
  document.body.style.paddingBottom = '8px'
  phone.show(300)
  await focusAt('in', 790)
  expect(document.body.className).toBe('keyboard-open')
  expect(document.documentElement.style.getPropertyValue('--keyboard-height')).toBe('300px')

  phone.hide()
  await vi.advanceTimersByTimeAsync(300)
  expect(document.body.className).toBe('')
  expect(document.body.style.paddingBottom).toBe('8px')
  expect(document.documentElement.style.getPropertyValue('--keyboard-height')).toBe('')
  expect(document.querySelector('meta')!.getAttribute('content')).not.toContain('interactive-widget')
  expect(heard).toHaveBeenCalledTimes(2)
})
