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

/** Goes on with a result's value: at once if it's there. */
export function after<T, Next>(result: Result<T>, next: (value: T) => Result<Next>): Result<Next> {
  return isWaiting(result) ? goOnAfter(result, next) : next(result)
}

function* goOnAfter<T, Next>(evaluation: Evaluation<T>, next: (value: T) => Result<Next>): Evaluation<Next> {
  return yield* valueOf(next(yield* evaluation))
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

/** Takes turns, one after the other, until one says that it was the last. */
export function repeat(takeTurn: () => Result<boolean>): Result<void> {
  const late = takeTurns(takeTurn)
  return late && goOnRepeating(takeTurn, late)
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
function* goOnRepeating(takeTurn: () => Result<boolean>, late: Evaluation<boolean> | undefined): Evaluation<void> {
  while (late && (yield* late))
    late = takeTurns(takeTurn)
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
  return after(repeat(() => values.length < items.length && evaluateNext()), () => values)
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
  let isAnyLate = false
  while (true) {
    const value: T | Promise<T> = isWaiting(result) ? yield new Strand(result) : result
    isAnyLate ||= value instanceof Promise
    values.push(value)
    if (values.length >= items.length)
      return isAnyLate ? yield Promise.all(values) : values as T[]
    result = evaluate(items[values.length]!, values.length)
  }
}

/** Starts an evaluation that nobody waits for. */
export function* begin(evaluation: Evaluation<unknown>): Evaluation<void> {
  yield new Strand(evaluation)
}
