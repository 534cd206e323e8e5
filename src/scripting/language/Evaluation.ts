import type { ScriptValue } from './values'

/**
 * A piece of a script's work. It runs on until it yields
 * - nothing, where a pause does no harm,
 * - a promise, to wait for its value,
 * - another evaluation, to get its value: functions that call each other so take nothing of the browser's stack,
 * - a strand, to start it: that gives its value, or a promise of it when it has to wait for something.
 */
export type Evaluation<T = ScriptValue> = Generator<Step, T, any>
export type Step = void | Promise<unknown> | Evaluation<unknown> | Strand

/** An evaluation that has its value already. Most do, and a generator would cost many times as much. */
export class Done<T> {
  constructor(readonly value: T) {}

  [Symbol.iterator]() {
    return this
  }

  next() {
    return { done: true, value: this.value }
  }
}

export function done<T>(value: T): Evaluation<T> {
  return new Done(value) as unknown as Evaluation<T>
}

export function isDone<T>(evaluation: Evaluation<T>): evaluation is Evaluation<T> & Done<T> {
  return evaluation instanceof Done
}

/** Goes on with an evaluation's value: at once if it has it. */
export function after<T, Result>(evaluation: Evaluation<T>, next: (value: T) => Evaluation<Result>): Evaluation<Result> {
  return isDone(evaluation) ? next(evaluation.value) : goOnAfter(evaluation, next)
}

function* goOnAfter<T, Result>(evaluation: Evaluation<T>, next: (value: T) => Evaluation<Result>): Evaluation<Result> {
  return yield* next(yield* evaluation)
}

/** How something has ended; whoever waits for it goes on with that. */
export type Outcome = { value: unknown } | { error: unknown }

/** Evaluations that stand within each other. */
export class Strand {
  /** innermost last */
  readonly frames: Evaluation<unknown>[]
  /** how many calls it stands within */
  depth = 0
  /** for the innermost evaluation, when it goes on */
  input: Outcome = { value: undefined }
  /** It goes on once this has ended, or waits. */
  starter?: Strand
  private settle?: (outcome: Outcome) => void

  constructor(evaluation: Evaluation<unknown>) {
    this.frames = [evaluation]
  }

  /** From here on nobody but a promise waits for the end. */
  detach(): Promise<any> {
    this.starter = undefined
    const result = new Promise((resolve, reject) => {
      this.settle = outcome => 'error' in outcome ? reject(outcome.error) : resolve(outcome.value)
    })
    // Whoever has started it may look at it only later.
    result.catch(() => {})
    return result
  }

  end(outcome: Outcome): void {
    if (this.starter)
      this.starter.input = outcome
    else
      this.settle!(outcome)
  }
}

/** Starts an evaluation that nobody waits for. */
export function* begin(evaluation: Evaluation<unknown>): Evaluation<void> {
  yield new Strand(evaluation)
}

/**
 * Evaluates items one after the other, each as soon as the one before has ended or waits for something, and gives all
 * their values.
 */
export function together<Item, T>(items: readonly Item[], evaluate: (item: Item, i: number) => Evaluation<T>): Evaluation<T[]> {
  const results: T[] = []
  for (const item of items) {
    const evaluation = evaluate(item, results.length)
    if (!isDone(evaluation))
      return goOnTogether(items, evaluate, results, evaluation)
    results.push(evaluation.value)
  }
  return done(results)
}

function* goOnTogether<Item, T>(
  items: readonly Item[],
  evaluate: (item: Item, i: number) => Evaluation<T>,
  results: (T | Promise<T>)[],
  evaluation: Evaluation<T>,
): Evaluation<T[]> {
  let isWaiting = false
  while (true) {
    const result: T | Promise<T> = isDone(evaluation) ? evaluation.value : yield new Strand(evaluation)
    isWaiting ||= result instanceof Promise
    results.push(result)
    if (results.length >= items.length)
      return isWaiting ? yield Promise.all(results) : results as T[]
    evaluation = evaluate(items[results.length]!, results.length)
  }
}
