/**
 * Describes the expressions that a Page's variables are built from: which types they take and
 * give, and under which category and icon they are listed. Literals and functions have a table
 * each, and the names that the rest of the program may use are derived from the keys. Both tables
 * are joined into one list of choices, while the lookup by name knows functions alone.
 */
export type ValueType = 'string' | 'number' | 'boolean' | 'stringArray' | 'function'

/** null takes or gives anything; whatever bears the same number within one function must have the same type. */
export type SlotType = ValueType | number | null

/**
 * Both tables are checked against these names, so a misspelt category fails type checking. A new
 * one has to be added here first.
 */
export type ExpressionCategory = 'value' | 'flow' | 'logical' | 'operation' | 'comparison' | 'text' | 'convert' | 'list' | 'random'

/**
 * What literals and functions have in common. `out` is null where the table can't name one type,
 * as for `ref`, whose result depends on what it refers to.
 */
interface ExpressionKind {
  out: SlotType
  category: ExpressionCategory
  icon: string
}

/**
 * `in` has one entry for each argument, in the order in which they are given: `strPick` takes a
 * string first and a number second.
 */
export interface PageFunctionDef extends ExpressionKind {
  in: SlotType[]
}

/**
 * Literals have no `in`, since they carry a value instead of typed arguments. `satisfies` checks
 * the entries without widening them, so the exact keys remain for `PageLiteralType`. Both tables
 * are spread into one object for `pageBlockDefs`, so a key used in both would keep only the
 * function's entry.
 */
export const pageLiteralTypes = {
  text: { out: 'string', category: 'value', icon: 'ph-quotes-bold' },
  multiLineText: { out: 'string', category: 'value', icon: 'ph-text-align-left-bold' },
  textList: { out: 'stringArray', category: 'value', icon: 'ph-list-bold' },
  number: { out: 'number', category: 'value', icon: 'ph-hash-bold' },
  ref: { out: null, category: 'value', icon: 'ph-magic-wand-bold' },
  lumiScriptVar: { out: null, category: 'value', icon: 'ph-magic-wand-bold' },
  fn: { out: 'function', category: 'value', icon: 'ph-function-bold' },
} as const satisfies Record<string, ExpressionKind>

/**
 * The number that ties slots together. In `if`, a string as the second argument asks for a string
 * as the third and makes the result a string. It is 0 and so falsy: code that looks for the
 * untyped slot must compare with null rather than test for truth.
 */
const T = 0

/**
 * Where `T` stands once in an entry, as in `randomPick`, there is no other slot for it to agree
 * with, and the result stays open as null. In `eq` it makes both sides share a type, though the
 * result is a boolean anyway. The keys are the names by which `functionDefOf` finds an entry.
 */
export const pageFunctionDefs = {
  if: { in: ['boolean', T, T], out: T, category: 'flow', icon: 'ph-git-branch-bold' },
  for: { in: ['number', 'function'], out: null, category: 'flow', icon: 'ph-repeat-bold' },
  not: { in: ['boolean'], out: 'boolean', category: 'logical', icon: 'ph-flag-bold' },
  or: { in: ['boolean', 'boolean'], out: 'boolean', category: 'logical', icon: 'ph-flag-bold' },
  and: { in: ['boolean', 'boolean'], out: 'boolean', category: 'logical', icon: 'ph-flag-bold' },
  add: { in: ['number', 'number'], out: 'number', category: 'operation', icon: 'ph-plus-bold' },
  subtract: { in: ['number', 'number'], out: 'number', category: 'operation', icon: 'ph-minus-bold' },
  multiply: { in: ['number', 'number'], out: 'number', category: 'operation', icon: 'ph-x-bold' },
  divide: { in: ['number', 'number'], out: 'number', category: 'operation', icon: 'ph-divide-bold' },
  mod: { in: ['number', 'number'], out: 'number', category: 'operation', icon: 'ph-divide-bold' },
  round: { in: ['number'], out: 'number', category: 'operation', icon: 'ph-calculator-bold' },
  eq: { in: [T, T], out: 'boolean', category: 'comparison', icon: 'ph-equals-bold' },
  notEq: { in: [T, T], out: 'boolean', category: 'comparison', icon: 'ph-equals-bold' },
  gt: { in: ['number', 'number'], out: 'boolean', category: 'comparison', icon: 'ph-caret-right-bold' },
  lt: { in: ['number', 'number'], out: 'boolean', category: 'comparison', icon: 'ph-caret-left-bold' },
  gtEq: { in: ['number', 'number'], out: 'boolean', category: 'comparison', icon: 'ph-caret-right-bold' },
  ltEq: { in: ['number', 'number'], out: 'boolean', category: 'comparison', icon: 'ph-caret-left-bold' },
  strLen: { in: ['string'], out: 'number', category: 'text', icon: 'ph-quotes-bold' },
  strPick: { in: ['string', 'number'], out: 'string', category: 'text', icon: 'ph-quotes-bold' },
  strReplace: { in: ['string', 'string', 'string'], out: 'string', category: 'text', icon: 'ph-quotes-bold' },
  strReverse: { in: ['string'], out: 'string', category: 'text', icon: 'ph-quotes-bold' },
  join: { in: ['stringArray', 'string'], out: 'string', category: 'text', icon: 'ph-quotes-bold' },
  stringToNumber: { in: ['string'], out: 'number', category: 'convert', icon: 'ph-arrows-left-right-bold' },
  numberToString: { in: ['number'], out: 'string', category: 'convert', icon: 'ph-arrows-left-right-bold' },
  splitStrByLine: { in: ['string'], out: 'stringArray', category: 'convert', icon: 'ph-arrows-left-right-bold' },
  pick: { in: [null, 'number'], out: null, category: 'list', icon: 'ph-list-numbers-bold' },
  listLen: { in: [null], out: 'number', category: 'list', icon: 'ph-list-numbers-bold' },
  rannum: { in: ['number', 'number'], out: 'number', category: 'random', icon: 'ph-dice-five-bold' },
  dailyRannum: { in: ['number', 'number'], out: 'number', category: 'random', icon: 'ph-dice-five-bold' },
  seedRannum: { in: [null, 'number', 'number'], out: 'number', category: 'random', icon: 'ph-dice-five-bold' },
  random: { in: ['number'], out: 'boolean', category: 'random', icon: 'ph-dice-five-bold' },
  dailyRandom: { in: ['number'], out: 'boolean', category: 'random', icon: 'ph-dice-five-bold' },
  seedRandom: { in: [null, 'number'], out: 'boolean', category: 'random', icon: 'ph-dice-five-bold' },
  randomPick: { in: [T], out: null, category: 'random', icon: 'ph-dice-five-bold' },
  dailyRandomPick: { in: [T], out: null, category: 'random', icon: 'ph-dice-five-bold' },
  seedRandomPick: { in: [null, T], out: null, category: 'random', icon: 'ph-dice-five-bold' },
  DRPWPM: { in: ['stringArray'], out: 'string', category: 'random', icon: 'ph-dice-five-bold' },
} as const satisfies Record<string, PageFunctionDef>

export type PageLiteralType = keyof typeof pageLiteralTypes
/**
 * Follows the table's keys, so an entry added or removed there changes this type as well.
 */
export type PageFunctionName = keyof typeof pageFunctionDefs

/** Every kind of expression that can be chosen. */
export const pageBlockDefs = Object.entries({ ...pageLiteralTypes, ...pageFunctionDefs }).map(([type, { out, category, icon }]) =>
  ({ type: type as PageLiteralType | PageFunctionName, out: out as SlotType, category: category as ExpressionCategory, icon }))

/**
 * Gives undefined for null, for unknown names and also for literals such as `text` or `fn`, so
 * callers have to deal with those kinds themselves.
 */
export function functionDefOf(type: string | null): PageFunctionDef | undefined {
  // Only the table's own keys count. A type called `constructor` would otherwise find what each
  // object inherits and pass for a definition.
  return type != null && Object.hasOwn(pageFunctionDefs, type) ? pageFunctionDefs[type as PageFunctionName] as unknown as PageFunctionDef : undefined
}
