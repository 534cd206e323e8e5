import type { Evaluation } from './Evaluation'
import { made, sizeOfClosure } from './sizes'

/** How something has ended; whoever waits for it goes on with that. */
export type Outcome = { value: unknown } | { error: unknown }

/** Evaluations that stand within each other. */
export class Strand {
  /** innermost last */
  readonly frames: Evaluation<unknown>[]
  /** what they go on with, innermost last */
  readonly kept: unknown[] = []
  /** how many calls it stands within */
  depth = 0
  /** for the innermost evaluation, when it goes on */
  input: Outcome = { value: undefined }
  /** It goes on once this has ended, or waits. */
  starter?: Strand
  private settle?: (outcome: Outcome) => void

  constructor(evaluation: Evaluation<unknown>) {
    made.bytes += sizeOfClosure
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
