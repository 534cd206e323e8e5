import type { ArrValue, ObjValue, ScriptValue } from './values'
import { LumiScriptError } from './values'

// Scripts come from strangers. A text or list that doubles forty times would take the browser's memory along.

export const longestText = 10_000_000
export const longestList = 1_000_000
/** What a program holds in all, roughly in bytes: phones give a page a few hundred megabytes. */
export const mostMemory = 150_000_000
/** Functions that have called each other and wait for the result. */
export const mostCalls = 10_000
/** Nodes that are evaluated within each other before they go on without the browser's stack. */
export const deepestStack = 100
/** Timers that run, and dialogs that wait for their turn. */
export const mostAtOnce = 1000
/** Lists within lists, where they are read as a whole. */
export const deepestValue = 250
/** Brackets and blocks within each other in a program: reading and running them takes the browser's stack, which is small on phones. */
export const deepestProgram = 250

export function checkTextLength(length: number): void {
  if (length > longestText)
    throw new LumiScriptError('The text is too long.')
}

export function checkListLength(length: number): void {
  if (length > longestList)
    throw new LumiScriptError('The list is too long.')
}

export function checkedText(text: string): string {
  checkTextLength(text.length)
  return text
}

export function setMember({ value: members }: ObjValue, name: string, value: ScriptValue): void {
  if (!members.has(name))
    checkListLength(members.size + 1)
  members.set(name, value)
}

/** Positions count from 1. The one behind the end makes the list longer. */
export function setElement({ value: list }: ArrValue, position: number, value: ScriptValue): void {
  if (!Number.isInteger(position) || position < 1 || position > list.length + 1)
    throw new LumiScriptError(`There is no position ${position} in the list.`)
  checkListLength(position)
  list[position - 1] = value
}

/** Joins texts, once it's known that the result isn't too long. */
export function joinTexts(texts: string[], separator = ''): string {
  checkTextLength(texts.reduce((length, text) => length + text.length, separator.length * Math.max(0, texts.length - 1)))
  return texts.join(separator)
}

/**
 * For reading a value as a whole. A list may hold itself, or another one many times:
 * what counts is how much comes out.
 */
export class Measure {
  private items = 0
  private characters = 0
  private depth = 0

  /** Reads what stands within a list or an object. */
  within<T>(read: () => T): T {
    if (++this.depth > deepestValue)
      throw new LumiScriptError('The value is nested too deeply.')
    const result = read()
    this.depth--
    return result
  }

  addItem(): void {
    checkListLength(++this.items)
  }

  addText(text: string): string {
    checkTextLength(this.characters += text.length)
    return text
  }
}
