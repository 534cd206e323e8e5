import { PageVarError } from './PageVarError'

const mostCalls = 300_000
const longestText = 1_000_000
/** So many characters, or elements of a list, count as much as a call. */
const readPerCall = 100

const isFunctionValue = (value: unknown) => typeof (value as { exec?: unknown }).exec === 'function'

/** What one evaluation has left to spend. Pages come from anybody, and one that never ends would take the window along. */
export class Effort {
  private left = mostCalls

  /** Counts a call, and what it has to read. */
  spend(length = 0): void {
    this.left -= 1 + length / readPerCall
    if (this.left < 0)
      throw new PageVarError('The variables take too long.')
  }

  join(texts: readonly string[], separator = ''): string {
    this.spend(texts.length)
    const length = texts.reduce((sum, text) => sum + text.length, separator.length * Math.max(0, texts.length - 1))
    if (length > longestText)
      throw new PageVarError('The text is too long.')
    this.spend(length)
    return texts.join(separator)
  }

  /** A value as people read it. A list may hold another one many times: what counts is how much comes out. */
  textOf(value: unknown): string {
    if (Array.isArray(value)) {
      this.spend(value.length)
      return this.join(value.map(item => this.textOf(item)), ',')
    }
    if (value == null || isFunctionValue(value))
      return ''
    return typeof value === 'object' ? this.join([JSON.stringify(value)]) : String(value)
  }
}
