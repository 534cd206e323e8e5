import type { PageInputVar } from '../variables/collectPageVars'
import type { ValueType } from '../variables/expressionTables'
import type { PageVariable } from '@/core/api/records/page'
import { shallowReactive } from 'vue'
import { pageEnvVarTypes } from '../variables/environment'
import { functionDefOf } from '../variables/expressionTables'

/** An argument that a function can't take. */
export interface SlotTypeMismatch {
  /** from 0 */
  arg: number
  expect: ValueType
  actual: ValueType
}

type Type = ValueType | null

const literalTypes: Record<string, ValueType> = { text: 'string', multiLineText: 'string', textList: 'stringArray', number: 'number' }
const envVarTypes = new Map<string, Type>(Object.entries(pageEnvVarTypes))

/** Tells the editor what expressions give, and what fits where. A type of null is unknown, or any. */
export class PageVarTypeChecker {
  // Whoever asks while drawing hears of new lists.
  private readonly lists: { variables: readonly PageVariable[], pageVars: readonly PageInputVar[] }

  constructor(variables: readonly PageVariable[] = [], pageVars: readonly PageInputVar[] = []) {
    this.lists = shallowReactive({ variables, pageVars })
  }

  get variables(): readonly PageVariable[] {
    return this.lists.variables
  }

  set variables(variables) {
    this.lists.variables = variables
  }

  get pageVars(): readonly PageInputVar[] {
    return this.lists.pageVars
  }

  set pageVars(pageVars) {
    this.lists.pageVars = pageVars
  }

  /** The first argument of the expression itself that doesn't fit, if there is one. */
  readonly typeCheck = ({ type, args }: PageVariable): SlotTypeMismatch | null => {
    const bound = new Map<number, ValueType>()
    for (const [arg, slot] of (functionDefOf(type)?.in ?? []).entries()) {
      const actual = this.infer(args?.[arg])
      if (actual === null || slot === null)
        continue
      const expect = typeof slot === 'number' ? bound.get(slot) ?? actual : slot
      if (expect !== actual)
        return { arg, expect, actual }
      if (typeof slot === 'number')
        bound.set(slot, expect)
    }
    return null
  }

  readonly getExpectedType = ({ type, args }: PageVariable, slot: number): Type => {
    const slots = functionDefOf(type)?.in ?? []
    const expected = slots[slot] ?? null
    if (typeof expected !== 'number')
      return expected
    for (const [i, other] of slots.entries()) {
      const found = other === expected ? this.infer(args?.[i]) : null
      if (found)
        return found
    }
    return null
  }

  /** Each expression is looked at once, however often others refer to it. One that refers to itself has no type. */
  readonly infer = (expression: PageVariable | undefined, known = new Map<PageVariable, Type>()): Type => {
    if (!expression)
      return null
    if (!known.has(expression)) {
      known.set(expression, null)
      known.set(expression, this.inferAnew(expression, known))
    }
    return known.get(expression)!
  }

  private inferAnew({ type, value, args }: PageVariable, known: Map<PageVariable, Type>): Type {
    if (type === 'ref') {
      const variable = this.variables.find(({ name }) => name === value)
      return variable
        ? this.infer(variable, known)
        : this.pageVars.find(({ name }) => name === value)?.type ?? envVarTypes.get(value as string) ?? null
    }
    if (type !== null && Object.hasOwn(literalTypes, type))
      return literalTypes[type]!
    const def = functionDefOf(type)
    if (typeof def?.out !== 'number')
      return def?.out ?? null
    const types = def.in.flatMap((slot, i) => slot === def.out ? [this.infer(args?.[i], known)] : [])
    return types.every(type => type === types[0]) ? types[0] ?? null : null
  }

  readonly getVarByName = (name: string): PageVariable => {
    const variable = this.variables.find(variable => variable.name === name)
    if (!variable)
      throw new Error(`No such variable '${name}'`)
    return variable
  }

  readonly getVarsByType = (type?: Type): PageVariable[] =>
    this.variables.filter(variable => type == null || [null, type].includes(this.infer(variable)))

  readonly getEnvVarsByType = (type?: Type): string[] =>
    [...envVarTypes].filter(([, itsType]) => type == null || itsType === null || itsType === type).map(([name]) => name)

  readonly getPageVarsByType = (type?: Type): string[] =>
    this.pageVars.filter(pageVar => type == null || pageVar.type === type).map(({ name }) => name)

  readonly isUsedName = (name: string): boolean =>
    envVarTypes.has(name) || [...this.variables, ...this.pageVars].some(variable => variable.name === name)
}
