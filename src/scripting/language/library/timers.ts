import type { Evaluation } from '../Evaluation'
import type { FnValue, NativeContext, ScriptValue } from '../values'
import { begin, valueOf } from '../Evaluation'
import { assertBoolean, assertFunction, assertNumber, FN_NATIVE } from '../values'

/** The platform's timers take no longer time, and would go off at once. */
const longestDelay = 2 ** 31 - 1

/** Nobody waits for what a timer calls, so nobody else would hear of it. */
const tellOfFailure = (error: unknown) => console.warn('A timer\'s function has failed:', error)

function* callback(fn: FnValue, { evaluate }: NativeContext): Evaluation<void> {
  try {
    yield* valueOf(evaluate(fn, [], false))
  }
  catch (error) {
    tellOfFailure(error)
  }
}

/** Runs a timer until the script ends or cancels it, or it runs out by itself. */
function cancellable(fn: FnValue, start: (runOut: () => void) => ReturnType<typeof setTimeout>, context: NativeContext): ScriptValue {
  let timer: ReturnType<typeof setTimeout> | undefined
  const stop = () => clearTimeout(timer)
  const forget = () => context.unregisterAbortHandler(stop)
  context.registerAbortHandler(stop, fn)
  timer = start(forget)
  return FN_NATIVE(() => {
    stop()
    forget()
  })
}

export const timers: Record<string, ScriptValue> = {
  'Async:interval': FN_NATIVE(function* ([delay, fn, immediate], context) {
    assertNumber(delay)
    assertFunction(fn)
    if (immediate) {
      assertBoolean(immediate)
      if (immediate.value)
        yield* begin(callback(fn, context))
    }
    let isDue = false
    const run = FN_NATIVE(function* () {
      isDue = false
      yield* callback(fn, context)
    })
    return cancellable(fn, () => setInterval(() => {
      // While the script pauses, its calls mustn't pile up.
      if (isDue)
        return
      isDue = true
      context.call(run, []).catch(tellOfFailure)
    }, Math.min(delay.value, longestDelay)), context)
  }),
  'Async:timeout': FN_NATIVE(([delay, fn], context) => {
    assertNumber(delay)
    assertFunction(fn)
    const run = FN_NATIVE(() => callback(fn, context))
    return cancellable(fn, runOut => setTimeout(() => {
      runOut()
      context.call(run, []).catch(tellOfFailure)
    }, Math.min(delay.value, longestDelay)), context)
  }),
}
