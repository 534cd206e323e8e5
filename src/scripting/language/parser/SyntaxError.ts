/** What the parser would have taken at a place. */
export type Expectation
  = | { type: 'literal', text: string, ignoreCase: false }
    | { type: 'class', parts: (string | [from: string, to: string])[], inverted: boolean, ignoreCase: false }
    | { type: 'any' }
    | { type: 'end' }

interface Position {
  /** from 0 */
  offset: number
  /** from 1 */
  line: number
  /** from 1 */
  column: number
}

/** A text that is no program. Its positions are those of the text without comments, which has the same lines. */
export class SyntaxError extends Error {
  override name = 'SyntaxError'
  readonly location: { start: Position, end: Position }
  /** the character there, or null at the end */
  readonly found: string | null

  constructor(readonly expected: Expectation[], source: string, offset: number, message?: string) {
    const found = source[offset] ?? null
    super(message ?? `Expected ${[...new Set(expected.map(nameOf))].join(' or ')}, but found ${found === null ? 'the end' : JSON.stringify(found)}.`)
    this.found = found
    this.location = { start: positionOf(source, offset), end: positionOf(source, offset + (found === null ? 0 : 1)) }
  }
}

function positionOf(source: string, offset: number): Position {
  const before = source.slice(0, offset)
  return { offset, line: before.split('\n').length, column: offset - before.lastIndexOf('\n') }
}

function nameOf(expectation: Expectation): string {
  switch (expectation.type) {
    case 'literal':
      return JSON.stringify(expectation.text)
    case 'class':
      return `[${expectation.inverted ? '^' : ''}${expectation.parts.map(part => typeof part === 'string' ? part : part.join('-')).join('')}]`
    case 'any':
      return 'any character'
    case 'end':
      return 'the end'
  }
}
