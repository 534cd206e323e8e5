import type { ScriptNode } from '../nodes'
import { program, template } from './grammar'
import { Reader } from './Reader'
import { readText } from './texts'

const startRules: Record<string, (source: string) => ScriptNode[] | null> = {
  /** a program as people write it */
  Entry: source => parseCore(withoutComments(source)),
  /** one without comments */
  Core: parseCore,
}

/** A program's statements, or null when it has none. A text that is no program throws a `SyntaxError`. */
export function parse(source: string, { startRule = 'Entry' }: { startRule?: string } = {}): ScriptNode[] | null {
  if (!Object.hasOwn(startRules, startRule))
    throw new Error(`Can't start parsing from rule "${startRule}".`)
  return startRules[startRule]!(source)
}

function parseCore(source: string): ScriptNode[] | null {
  const reader = new Reader(source)
  const statements = program(reader)!
  if (reader.at === source.length)
    return statements
  reader.miss({ type: 'end' })
  return reader.fail()
}

/** Comments end with their line. What looks like one within a text or a template is none. */
function withoutComments(source: string): string {
  const reader = new Reader(source)
  let kept = ''
  while (reader.at < source.length) {
    const start = reader.at
    if (reader.match(/\/\/[^\r\n]*/y))
      continue
    if (template(reader) === undefined && readText(reader) === undefined)
      reader.match(/[^"`/]+|./y)
    kept += source.slice(start, reader.at)
  }
  return kept
}
