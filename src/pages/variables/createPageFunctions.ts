import type { Effort } from './Effort'
import type { PageFunctionName } from './expressionTables'
import type { PageVarScope } from './PageVarScope'
import type { SignedInAccount } from '@/core/account/account'
import type { PageVariable } from '@/core/api/records/page'
import seedrandom from 'seedrandom'
import { localDay } from './environment'

/** What an expression of the type `fn` gives. */
export interface PageFunctionValue {
  slots: string[]
  exec: (values: ReadonlyMap<string, unknown>) => unknown
}

// Whatever a Page's author puts together is applied as it comes: where that can't be done, the evaluation fails.
type PageFunction = (...args: any[]) => unknown

/** What its expression adds to a call. */
interface Call {
  effort: Effort
  /** the same for all that is shown at once */
  viewSeed: () => string
  /** the same for a reader's whole day */
  daySeed: () => string
}

/** A list would be written out as a text before anybody sees that it's no number. */
const single = (value: unknown) => typeof value === 'object' && value !== null ? Number.NaN : value as any
const number = (value: unknown) => Number(single(value))

/** The first number, from 0 to 1, of the row that a seed begins. */
const draw = (seed: string) => seedrandom(seed)()

// Each takes such a number first.
const chance = (r: number, percent: any) => Math.floor(r * 100) < single(percent)
const between = (r: number, least: any, most: any) => number(least) + Math.floor(r * (number(most) - number(least) + 1))
const oneOf = (r: number, list: any) => list[Math.floor(r * list.length)]

/** The entries end in their weight, as in "apple 3". */
function weighted(r: number, list: string[]): string {
  const entries = list.map((entry) => {
    const pieces = entry.split(' ')
    return { weight: Number.parseInt(pieces.pop()!, 10), text: pieces.join(' ') }
  })
  const target = r * entries.reduce((total, { weight }) => total + weight, 0)
  let sum = 0
  const chosen = entries.find(({ weight }) => {
    const isChosen = sum <= target && target <= sum + weight
    sum += weight
    return isChosen
  })
  return (chosen ?? entries[0]!).text
}

function written(effort: Effort, value: unknown): string {
  if (value == null)
    throw new TypeError('Nothing can\'t be written as a text.')
  return effort.textOf(value)
}

const functions: Record<PageFunctionName, (call: Call) => PageFunction> = {
  if: () => (condition, a, b) => condition ? a : b,
  for: () => (times, fn: PageFunctionValue) => {
    const results = []
    for (let i = 0; i < single(times); i++)
      results.push(fn.exec(new Map(fn.slots.slice(0, 1).map(name => [name, i + 1]))))
    return results
  },

  not: () => a => !a,
  or: () => (a, b) => a || b,
  and: () => (a, b) => a && b,

  add: ({ effort }) => (a, b) => typeof a === 'string' || typeof b === 'string'
    ? effort.join([written(effort, a), written(effort, b)])
    : number(a) + number(b),
  subtract: () => (a, b) => number(a) - number(b),
  multiply: () => (a, b) => number(a) * number(b),
  divide: () => (a, b) => number(a) / number(b),
  mod: () => (a, b) => number(a) % number(b),
  round: () => a => Math.round(number(a)),

  eq: () => (a, b) => a === b,
  notEq: () => (a, b) => a !== b,
  gt: () => (a, b) => single(a) > single(b),
  lt: () => (a, b) => single(a) < single(b),
  gtEq: () => (a, b) => single(a) >= single(b),
  ltEq: () => (a, b) => single(a) <= single(b),

  strLen: () => a => a.length,
  strPick: () => (a, position) => a[position - 1],
  strReplace: ({ effort }) => (a, old, replacement) => effort.join(a.split(written(effort, old)), written(effort, replacement)),
  strReverse: () => a => a.split('').reverse().join(''),
  join: ({ effort }) => (list, separator) => effort.join(list.map((item: unknown) => effort.textOf(item)), effort.textOf(separator)),

  stringToNumber: () => a => Number.parseInt(single(a)),
  numberToString: ({ effort }) => a => written(effort, a),
  splitStrByLine: () => a => a.split('\n'),

  pick: () => (list, position) => list[position - 1],
  listLen: () => list => list.length,

  random: ({ viewSeed }) => percent => chance(draw(viewSeed()), percent),
  rannum: ({ viewSeed }) => (least, most) => between(draw(viewSeed()), least, most),
  randomPick: ({ viewSeed }) => list => oneOf(draw(viewSeed()), list),
  dailyRandom: ({ daySeed }) => percent => chance(draw(daySeed()), percent),
  dailyRannum: ({ daySeed }) => (least, most) => between(draw(daySeed()), least, most),
  dailyRandomPick: ({ daySeed }) => list => oneOf(draw(daySeed()), list),
  seedRandom: ({ effort }) => (seed, percent) => chance(draw(effort.textOf(seed)), percent),
  seedRannum: ({ effort }) => (seed, least, most) => between(draw(effort.textOf(seed)), least, most),
  seedRandomPick: ({ effort }) => (seed, list) => oneOf(draw(effort.textOf(seed)), list),
  DRPWPM: ({ daySeed }) => list => weighted(draw(daySeed()), list),
}

const byName = new Map(Object.entries(functions))

/** The functions as one expression calls them: its id keeps its random numbers apart from those of others. */
export function createPageFunctions(
  { id }: Pick<PageVariable, 'id'>,
  { effort }: PageVarScope,
  randomSeed: number,
  visitor: Pick<SignedInAccount, 'id'> | null,
): { get: (name: string) => PageFunction | undefined } {
  const call: Call = {
    effort,
    viewSeed: () => `${randomSeed}:${id}`,
    daySeed: () => `${visitor?.id ?? ''} ${localDay()}:${id}`,
  }
  return { get: name => byName.get(name)?.(call) }
}
