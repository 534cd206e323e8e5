/*
 * Infers the types of Page expressions and compares them with what the slots of page functions
 * take. The lists of variables and input blocks are the only state, and a computed lookup from
 * name to type is derived from them. Checks, slot expectations and filters all go through that
 * lookup, so they agree on what a name gives. Slots given as a number are generic: those of one
 * function that share a number must have the same type.
 */
import type { PageInputVar } from '../variables/collectPageVars'
import type { ValueType } from '../variables/expressionTables'
import type { PageVariable } from '@/core/api/records/page'
import { computed, shallowReactive } from 'vue'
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
  /** Found anew only when a variable becomes something else: what is typed into one is no news for the others. */
  private readonly typeOfName = computed(() => this.inferVariables())

  constructor(variables: readonly PageVariable[] = [], pageVars: readonly PageInputVar[] = []) {
    // Shallow: replacing a list is noticed, but a change inside one is noticed only where the list
    // handed in is reactive itself.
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
      // Unknown arguments are never a mismatch, and they don't settle a generic slot's type
      // either.
      if (actual === null || slot === null)
        continue
      // The first known argument settles a generic slot. In eq(1, 'a') slot 0 binds number, so at
      // argument 1 number is expected and string is found.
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
    // A generic slot takes the type of the first known argument that shares its number, its own
    // included: for eq(null, 'a') slot 0 expects string.
    for (const [i, other] of slots.entries()) {
      const found = other === expected ? this.infer(args?.[i]) : null
      if (found)
        return found
    }
    return null
  }

  readonly infer = (expression: PageVariable | undefined): Type => this.inferWith(this.typeOfName.value, expression)

  /** Each variable is looked at once, however often others refer to it. One that refers to itself has no type. */
  private inferVariables(): (name: string) => Type {
    // A Map keeps the last entry of a name, so the copy is reversed to let the first of two
    // namesakes win, as in getVarByName.
    const variables = new Map(this.variables.toReversed().map(variable => [variable.name, variable]))
    const types = new Map<string | undefined, Type>()
    const typeOf = (name: string | undefined): Type => {
      const variable = variables.get(name)
      if (!variable)
        return this.pageVars.find(pageVar => pageVar.name === name)?.type ?? envVarTypes.get(name!) ?? null
      if (!types.has(name)) {
        // Null goes in before the variable is looked into, so a circle ends there: 'a' asks for
        // 'b', which asks for 'a' again and gets null.
        types.set(name, null)
        types.set(name, this.inferWith(typeOf, variable))
      }
      return types.get(name)!
    }
    // Every variable is inferred now, while the computed is running, so that it depends on all
    // that was read. Left until someone asks, those reads would belong to the asker, and the
    // remembered types would go stale.
    for (const name of variables.keys())
      typeOf(name)
    return typeOf
  }

  private inferWith(typeOfName: (name: string) => Type, expression: PageVariable | undefined): Type {
    const type = expression?.type ?? null
    if (type === 'ref')
      return typeOfName(expression!.value as string)
    if (type !== null && Object.hasOwn(literalTypes, type))
      return literalTypes[type]!
    const def = functionDefOf(type)
    if (typeof def?.out !== 'number')
      return def?.out ?? null
    // A generic result has a type only if all arguments in its slots agree: if(isOn, 1, 2) gives
    // number, while if(isOn, 1, null) compares number with null and gives null.
    const types = def.in.flatMap((slot, i) => slot === def.out ? [this.inferWith(typeOfName, expression!.args?.[i])] : [])
    return types.every(type => type === types[0]) ? types[0] ?? null : null
  }

  readonly getVarByName = (name: string): PageVariable => {
    const variable = this.variables.find(variable => variable.name === name)
    if (!variable)
      throw new Error(`No such variable '${name}'`)
    return variable
  }

  /**
   * Without a type all variables are given. Those of unknown type fit everywhere, so a
   * half-finished variable can still be chosen.
   */
  readonly getVarsByType = (type?: Type): PageVariable[] =>
    this.variables.filter(({ name = '' }) => type == null || [null, type].includes(this.typeOfName.value(name)))

  readonly getEnvVarsByType = (type?: Type): string[] =>
    [...envVarTypes].filter(([, itsType]) => type == null || itsType === null || itsType === type).map(([name]) => name)

  /**
   * Unlike the two above, this wants the very type that was asked for.
   */
  readonly getPageVarsByType = (type?: Type): string[] =>
    this.pageVars.filter(pageVar => type == null || pageVar.type === type).map(({ name }) => name)

  readonly isUsedName = (name: string): boolean =>
    envVarTypes.has(name) || [...this.variables, ...this.pageVars].some(variable => variable.name === name)
}
