/*
 * Hands made-up key events straight to a handler built from a small keymap, then checks that the
 * entry ran and that the browser's own action was prevented, or that neither happened. Focus
 * counts too, so the body is emptied after each test.
 */
import { afterEach, expect, it, vi } from 'vitest'
import { makeHotkeyHandler } from './hotkeys'

afterEach(() => document.body.replaceChildren())

/**
 * Without `cancelable`, `preventDefault` would have no effect and the rows that fire would fail on
 * `defaultPrevented`.
 */
function press(code: string, more: KeyboardEventInit = {}) {
  return new KeyboardEvent('keydown', { code, cancelable: true, ...more })
}

// `shift` alone names no key: once the modifiers are filtered out its list of codes is empty, so
// it matches nothing.
it.each([
  ['d', 'KeyD', {}, true],
  ['d', 'KeyD', { ctrlKey: true }, false],
  ['d', 'KeyD', { metaKey: true }, false],
  ['up|k|shift+tab', 'ArrowUp', {}, true],
  ['up|k|shift+tab', 'Tab', { shiftKey: true }, true],
  ['up|k|shift+tab', 'Tab', {}, false],
  ['enter', 'NumpadEnter', {}, true],
  ['5', 'Numpad5', {}, true],
  ['escape', 'Escape', {}, true],
  ['e|a|plus', 'Semicolon', {}, true],
  ['shift', 'ShiftLeft', { shiftKey: true }, false],
  ['(s)', 'KeyS', {}, true],
  ['(s)', 'KeyS', { repeat: true }, false],
  ['s', 'KeyS', { repeat: true }, true],
])('%s on %s %j: %s', (pattern, code, modifiers, fires) => {
  const run = vi.fn()
  const event = press(code, modifiers)
  makeHotkeyHandler({ [pattern]: run })(event)
  expect(run).toHaveBeenCalledTimes(fires ? 1 : 0)
  expect(event.defaultPrevented).toBe(fires)
})

it('runs only the first entry that matches', () => {
  const first = vi.fn()
  const second = vi.fn()
  makeHotkeyHandler({ 'a': first, 'e|a': second })(press('KeyA'))
  expect(first).toHaveBeenCalled()
  expect(second).not.toHaveBeenCalled()
})

// The mere attribute `contenteditable` counts as a text field, even with the value `false`. A
// checkbox takes no letters, so the key goes through.
it.each([
  ['<input>', false],
  ['<textarea></textarea>', false],
  ['<select></select>', false],
  ['<div contenteditable="false" tabindex="0"></div>', false],
  ['<input type="checkbox">', true],
])('with the focus in %s: %s', (html, fires) => {
  document.body.innerHTML = html
  ;(document.body.firstElementChild as HTMLElement).focus()
  const run = vi.fn()
  makeHotkeyHandler({ d: run })(press('KeyD'))
  expect(run).toHaveBeenCalledTimes(fires ? 1 : 0)
})
