import { isPopupComing } from '../popups/popupLayer'
import { isUnderModal } from './openModals'

/**
 * From key patterns to what they do, tried in order. Patterns: `d`, `p|n`, `up|k|shift+tab`;
 * one in parentheses, `(s)`, doesn't repeat while the key is held.
 */
export type Keymap = Record<string, (event: KeyboardEvent) => void>

const keyNames: Record<string, string[] | undefined> = {
  esc: ['escape'],
  enter: ['enter', 'numpadenter'],
  up: ['arrowup'],
  down: ['arrowdown'],
  left: ['arrowleft'],
  right: ['arrowright'],
  plus: ['numpadadd', 'semicolon'],
}

const modifiers = ['ctrl', 'alt', 'shift']

interface Alternative {
  /** physical keys, in lower case */
  codes: string[]
  ctrl: boolean
  alt: boolean
  shift: boolean
}

/** Makes a key-down listener. It keeps still while text is being typed. */
export function makeHotkeyHandler(keymap: Keymap): (event: KeyboardEvent) => void {
  const entries = Object.entries(keymap).map(([pattern, run]) => {
    const once = /^\((.*)\)$/.exec(pattern.trim())
    return { alternatives: (once?.[1] ?? pattern).split('|').map(parseAlternative), repeats: !once, run }
  })
  return (event) => {
    if (event.metaKey || isTyping() || isPopupComing())
      return
    const entry = entries.find(({ alternatives }) => alternatives.some(alternative => matches(alternative, event)))
    if (!entry || (event.repeat && !entry.repeats))
      return
    event.preventDefault()
    event.stopPropagation()
    entry.run(event)
  }
}

/** Gives the keys to the place wherever the focus is, but none that are pressed in what lies over it. */
export function listenToHotkeys(keymap: Keymap, place: Element = document.body): () => void {
  const handle = makeHotkeyHandler(keymap)
  const onKeydown = (event: KeyboardEvent) => isUnderModal(place) || handle(event)
  document.addEventListener('keydown', onKeydown)
  return () => document.removeEventListener('keydown', onKeydown)
}

function parseAlternative(text: string): Alternative {
  const parts = text.split('+').map(part => part.trim().toLowerCase())
  const key = parts.filter(part => !modifiers.includes(part)).at(-1)
  return {
    codes: key ? codesOf(key) : [],
    ctrl: parts.includes('ctrl'),
    alt: parts.includes('alt'),
    shift: parts.includes('shift'),
  }
}

function codesOf(key: string): string[] {
  if (/^[a-z]$/.test(key))
    return [`key${key}`]
  if (/^\d$/.test(key))
    return [`numpad${key}`, `digit${key}`]
  return Object.hasOwn(keyNames, key) ? keyNames[key]! : [key]
}

function matches({ codes, ctrl, alt, shift }: Alternative, event: KeyboardEvent): boolean {
  return codes.includes(event.code.toLowerCase())
    && event.ctrlKey === ctrl && event.altKey === alt && event.shiftKey === shift
}

const typelessInputs = new Set(['button', 'checkbox', 'color', 'file', 'image', 'radio', 'range', 'reset', 'submit'])

export function takesText(element: Element | null): boolean {
  if (element instanceof HTMLInputElement)
    return !typelessInputs.has(element.type)
  return element instanceof HTMLTextAreaElement || !!element?.hasAttribute('contenteditable')
}

export function isTyping(): boolean {
  const focused = document.activeElement
  // In a list of choices letters look for one.
  return takesText(focused) || focused instanceof HTMLSelectElement
}

/** Whether a letter is typed where nothing takes it. A blank may be meant for a button. */
export function isStrayLetter({ key, ctrlKey, metaKey }: KeyboardEvent): boolean {
  return key.length === 1 && key !== ' ' && !ctrlKey && !metaKey && !isTyping()
}
