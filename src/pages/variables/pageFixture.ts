/*
 * Builds Page expressions and a runtime around them in few words, for use in tests. Nested calls
 * make up a tree of expressions, which `runtimeOf` names and puts into a minimal Page.
 */
import type { PageVarOptions } from './PageVarRuntime'
import type { PageBlock, PageDocument, PageVariable } from '@/core/api/records/page'
import { PageVarRuntime } from './PageVarRuntime'

/** A call as its author builds it: texts, numbers and calls go in as they are, a record is an expression of its own. */
export function call(type: string, ...args: (string | number | string[] | Partial<PageVariable> | null)[]): PageVariable {
  return { id: type, type, args: args.map(expressionOf) }
}

function expressionOf(value: string | number | string[] | Partial<PageVariable> | null): PageVariable {
  if (typeof value === 'string')
    return { id: '', type: 'text', value }
  if (typeof value === 'number')
    return { id: '', type: 'number', value }
  // A list is kept as one text with an item on each line, so an item that holds a line break would
  // become two.
  if (Array.isArray(value))
    return { id: '', type: 'textList', value: value.join('\n') }
  // Spreading null adds nothing, so null becomes an expression without a type. A finished call
  // keeps its own id and type, since its fields come last.
  return { id: '', type: null, ...value }
}

export function fn(slots: string[], expression: PageVariable): PageVariable {
  return { id: 'fn', type: 'fn', value: { slots: slots.map(name => ({ name, type: null })), expression } }
}

export const ref = (value: string): PageVariable => ({ id: '', type: 'ref', value })

export function runtimeOf(variables: Record<string, PageVariable>, { content = [], script = '', ...opts }: Partial<PageVarOptions> & { content?: Partial<PageBlock>[], script?: string } = {}): PageVarRuntime {
  const page = {
    id: 'page',
    name: 'a page',
    user: { username: 'amy', host: null },
    content,
    script,
    variables: Object.entries(variables).map(([name, variable]) => ({ ...variable, name })),
  } as unknown as PageDocument
  // The options given come last and replace these defaults. The fixed seed and the missing visitor
  // keep runs alike.
  return new PageVarRuntime(page, { randomSeed: 0.5, visitor: null, url: 'https://pruffo.example', enableLumiScript: true, ...opts })
}
