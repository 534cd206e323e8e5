import type { ScriptValue } from './values'
import { Strand } from './Strand'

/**
 * What comes of a piece of a script's work: its value, as nearly always, or an evaluation, where it has to wait for
 * something. That costs many times as much.
 */
export type Result<T = ScriptValue> = T | Evaluation<T>

/**
 * The rest of a piece of work that has to wait. It runs on until it yields
 * - nothing, where a pause does no harm,
 * - a promise, to wait for its value,
 * - another evaluation, to get its value: functions that call each other so take nothing of the browser's stack,
 * - a strand, to start it: that gives its value, or a promise of it when it has to wait for something.
 */
export type Evaluation<T = ScriptValue> = Generator<Step, T, any>
export type Step = void | Promise<unknown> | Evaluation<unknown> | Strand

/** What all generators inherit from. */
const generators: object = Object.getPrototypeOf(function* () {}).prototype

export function isWaiting<T>(result: Result<T>): result is Evaluation<T> {
  return Object.prototype.isPrototypeOf.call(generators, result as object)
}

/** Of the strand that runs. */
let kept: unknown[] = []

export const keepIn = (ofStrand: unknown[]): void => void (kept = ofStrand)

/** For an evaluation that waits: the program holds what it goes on with, though no variable may lead there. */
export const keep = (needed: unknown): void => void kept.push(needed)
export const letGo = (): void => void kept.pop()

/** Goes on with a result's value: at once if it's there. What `next` needs besides is kept until then. */
export function after<T, Next>(result: Result<T>, next: (value: T) => Result<Next>, needed?: unknown): Result<Next> {
  return isWaiting(result) ? goOnAfter(result, next, needed) : next(result)
}

function* goOnAfter<T, Next>(evaluation: Evaluation<T>, next: (value: T) => Result<Next>, needed: unknown): Evaluation<Next> {
  keep(needed)
  const value = yield* evaluation
  letGo()
  return yield* valueOf(next(value))
}

/** For use within an evaluation. */
export function* valueOf<T>(result: Result<T>): Evaluation<T> {
  return isWaiting(result) ? yield* result : result
}

/** Work that begins only when it is its turn. */
export function* later<T>(work: () => Result<T>): Evaluation<T> {
  yield
  return yield* valueOf(work())
}

/** Gives what comes of a single step. */
export function* stepOf<T>(step: Promise<T> | Evaluation<T>): Evaluation<T> {
  return yield step
}

/** Takes turns, one after the other, until one says that it was the last. What they need is kept. */
export function repeat(takeTurn: () => Result<boolean>, needed?: unknown): Result<void> {
  const late = takeTurns(takeTurn)
  return late && goOnRepeating(takeTurn, late, needed)
}

/** Takes turns until the last, or until one has to wait: it gives that one. */
function takeTurns(takeTurn: () => Result<boolean>): Evaluation<boolean> | undefined {
  while (true) {
    const goesOn = takeTurn()
    if (isWaiting(goesOn))
      return goesOn
    if (!goesOn)
      return
  }
}

/** Without turns of its own: browsers don't speed up loops in generators. */
function* goOnRepeating(takeTurn: () => Result<boolean>, late: Evaluation<boolean> | undefined, needed: unknown): Evaluation<void> {
  keep(needed)
  while (late && (yield* late))
    late = takeTurns(takeTurn)
  letGo()
}

/** Finds the first item that passes the test. Each is tested when that of the one before has ended. */
export function firstOf<Item>(items: readonly Item[], test: (item: Item, i: number) => Result<boolean>): Result<Item | undefined> {
  let i = -1
  return after(repeat(() => ++i < items.length && after(test(items[i]!, i), isFound => !isFound)), () => items[i])
}

/** Evaluates items, each when the one before has ended, and gives all their values. */
export function inTurn<Item, T>(items: readonly Item[], evaluate: (item: Item) => Result<T>): Result<T[]> {
  const values: T[] = []
  const evaluateNext = () => after(evaluate(items[values.length]!), value => values.push(value) > 0)
  return after(repeat(() => values.length < items.length && evaluateNext(), values), () => values)
}

/** Evaluates items, each as soon as the one before has ended or waits for something, and gives all their values. */
export function together<Item, T>(items: readonly Item[], evaluate: (item: Item, i: number) => Result<T>): Result<T[]> {
  // A list that grows would take several times the memory.
  const values = items.map((): T | undefined => undefined)
  for (let i = 0; i < items.length; i++) {
    const result = evaluate(items[i]!, i)
    if (isWaiting(result))
      return goOnTogether(items, evaluate, values.slice(0, i) as T[], result)
    values[i] = result
  }
  return values as T[]
}

function* goOnTogether<Item, T>(
  items: readonly Item[],
  evaluate: (item: Item, i: number) => Result<T>,
  values: (T | Promise<T>)[],
  result: Result<T>,
): Evaluation<T[]> {
  keep([items, values])
  let isAnyLate = false
  while (true) {
    const value: T | Promise<T> = isWaiting(result) ? yield new Strand(result) : result
    const place = values.push(value) - 1
    if (value instanceof Promise) {
      isAnyLate = true
      value.then(late => values[place] = late, () => {})
    }
    if (values.length >= items.length)
      break
    result = evaluate(items[values.length]!, values.length)
  }
  if (isAnyLate)
    yield Promise.all(values)
  letGo()
  return values as T[]
}

/** Starts an evaluation that nobody waits for. */
export function* begin(evaluation: Evaluation<unknown>): Evaluation<void> {
  yield new Strand(evaluation)
}
