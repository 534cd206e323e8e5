import type { Result, Step } from './Evaluation'
import type { Outcome } from './Strand'
import { keepIn, later } from './Evaluation'
import { deepestStack, mostCalls } from './limits'
import { Memory } from './Memory'
import { Strand } from './Strand'
import { goOnLater, isTimeUp } from './thread'
import { LumiScriptError } from './values'

/** Runs the evaluations of one script. While it pauses, nothing of that script goes on. */
export class Runner {
  hasStopped = false
  /** What needn't wait. The last one runs, and those before it when it has ended or waits. */
  private readonly ready: Strand[] = []
  /** those that wait for a promise */
  private readonly waiting = new Set<Strand>()
  readonly memory = new Memory([this.ready, this.waiting], () => this.steps)
  /** what was started from outside, and hasn't ended */
  private readonly begun = new Set<Strand>()
  private isRunning = false
  /** How much of the browser's stack is taken: nodes that are being evaluated within each other. */
  depth = 0
  /** how many nodes have been evaluated */
  steps = 0

  /** `onRest` hears when nothing goes on any more. */
  constructor(private readonly onRest: () => void) {}

  /** Gives the value, or nothing when the script is stopped before. */
  start<T>(work: () => Result<T>): Promise<T | undefined> {
    if (this.hasStopped)
      return Promise.resolve(undefined)
    const strand = new Strand(later(work))
    this.begun.add(strand)
    const result = strand.detach()
    this.resume(strand, strand.input)
    return result
  }

  stop(): void {
    this.hasStopped = true
    this.ready.length = 0
    this.waiting.clear()
    this.begun.forEach(strand => strand.end({ value: undefined }))
    this.begun.clear()
  }

  /** Whether the running evaluation has to yield before its next step, which may be a long one. */
  isPauseDue(isLongStep?: boolean): boolean {
    return this.hasStopped || this.depth > deepestStack || isTimeUp(isLongStep)
  }

  private readonly run = (): void => {
    if (this.isRunning)
      return
    this.isRunning = true
    // What has to wait is rare, and may have done much before: each time the clock counts.
    while (this.ready.length && !isTimeUp(true)) {
      const strand = this.ready.at(-1)!
      // A failure goes first: whatever it ends lets go of much.
      if (this.memory.isLookDue() && 'value' in strand.input)
        strand.frames.push(this.memory.look(strand.input.value))
      this.goOn(strand)
    }
    this.isRunning = false
    if (this.ready.length)
      goOnLater(this.run)
  }

  private goOn(strand: Strand): void {
    const { frames, input } = strand
    const frame = frames.at(-1)!
    strand.input = { value: undefined }
    this.depth = 0
    keepIn(strand.kept)
    let outcome: Outcome
    try {
      const { done, value } = 'error' in input ? frame.throw(input.error) : frame.next(input.value)
      if (this.hasStopped)
        return
      if (!done)
        return this.take(strand, value as Step)
      outcome = { value }
    }
    catch (error) {
      outcome = { error }
    }
    frames.pop()
    if (frames.length) {
      strand.input = outcome
      return
    }
    this.ready.pop()
    this.begun.delete(strand)
    strand.end(outcome)
    if (!this.ready.length && !this.waiting.size)
      this.onRest()
  }

  private take(strand: Strand, step: Step): void {
    if (!step)
      return
    if (step instanceof Promise)
      return this.wait(strand, step)
    const depth = strand.depth + strand.frames.length
    if (depth > mostCalls)
      strand.input = { error: new LumiScriptError('Too many functions have called each other.') }
    else if (step instanceof Strand)
      this.ready.push(Object.assign(step, { starter: strand, depth }))
    else
      strand.frames.push(step)
  }

  private wait(strand: Strand, promise: Promise<unknown>): void {
    this.ready.pop()
    this.waiting.add(strand)
    const { starter } = strand
    if (starter)
      starter.input = { value: strand.detach() }
    promise.then(value => this.resume(strand, { value }), error => this.resume(strand, { error }))
  }

  /** Last in turn: whatever was interrupted by a pause goes on first. */
  private resume(strand: Strand, input: Outcome): void {
    if (this.hasStopped)
      return
    strand.input = input
    this.waiting.delete(strand)
    this.ready.unshift(strand)
    this.run()
  }
}
