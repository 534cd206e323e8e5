import type { PageFunctionName, ValueType } from '../variables/expressionTables'
import type { PageVarTypeChecker } from './PageVarTypeChecker'
import type { PageFunctionBody, PageVariable } from '@/core/api/records/page'
import type { SelectGroup } from '@/core/popups/dialogs'
import { v4 as uuid } from 'uuid'
import { i18n } from '@/locales/i18n'
import { functionDefOf, pageBlockDefs } from '../variables/expressionTables'

const texts = i18n.ts._pages.script

export const emptyExpression = (type: string | null = null): PageVariable => ({ id: uuid(), type })

/** What a call of somebody's own function is named after. */
export const calledFunction = (type: string | null) => type?.startsWith('fn:') ? type.slice('fn:'.length) : undefined

/** The function that a variable holds, where it holds one. */
export function functionBody(variable: PageVariable | undefined): PageFunctionBody | undefined {
  return variable?.type === 'fn' ? variable.value as PageFunctionBody : undefined
}

/** Makes another kind of expression of it, with room for what that needs. */
export function changeType(expression: PageVariable, type: string, { variables }: PageVarTypeChecker): void {
  if (type === expression.type)
    return
  expression.type = type
  const name = calledFunction(type)
  if (type === 'fn')
    expression.value = { slots: [], expression: emptyExpression() } satisfies PageFunctionBody
  else if (name !== undefined)
    expression.args = functionBody(variables.find(variable => variable.name === name))?.slots.map(() => emptyExpression()) ?? []
  else if (functionDefOf(type))
    expression.args = functionDefOf(type)!.in.map(slot => emptyExpression(slot === 'number' ? 'number' : slot === 'string' ? 'text' : null))
}

/** What can stand where a type is expected, for people to choose from. */
export function getScriptBlockList({ variables }: PageVarTypeChecker, expected: ValueType | null = null): SelectGroup<string>[] {
  const fitting = pageBlockDefs.filter(({ out }) => expected === null || out === null || out === expected || typeof out === 'number')
  const categories = [...new Set(fitting.map(({ category }) => category))]
  const functions = variables.filter(({ type }) => type === 'fn')
  return [
    ...functions.length ? [{ label: texts.categories.fn, items: functions.map(({ name = '' }) => ({ value: `fn:${name}`, text: name })) }] : [],
    ...categories.map(category => ({
      label: texts.categories[category],
      items: fitting.filter(def => def.category === category).map(({ type }) => ({ value: type as string, text: texts.blocks[type] })),
    })),
  ]
}

/** The name of a kind of expression. */
export function typeLabel(type: string | null): string {
  return calledFunction(type) ?? (type && Object.hasOwn(texts.blocks, type) ? texts.blocks[type as PageFunctionName] : type ?? '')
}

/** What a page function's argument is for, by its position. */
export function argumentLabel(type: string, position: number): string {
  const labels = (texts.blocks as unknown as Record<string, Record<string, string> | undefined>)[`_${type}`]
  return labels?.[`arg${position + 1}`] ?? String(position + 1)
}

export function typeName(type: ValueType): string {
  return texts.types[type]
}
