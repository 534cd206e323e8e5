/*
 * Gives scripts arithmetic, comparisons, mathematical functions, random numbers and hexadecimal
 * conversion. Most entries are plain JavaScript functions wrapped by ofNumber or ofNumbers, which
 * check the arguments and turn the result into a script value by its JavaScript type.
 */
import type { Native, ScriptValue } from '../values'
import seedrandom from 'seedrandom'
import { assertNumber, assertString, BOOL, FN_NATIVE, LumiScriptError, NULL, NUM, STR } from '../values'

function ofNumber(compute: (a: number) => number | string): ScriptValue {
  return FN_NATIVE(([a]) => {
    assertNumber(a)
    const result = compute(a.value)
    return typeof result === 'string' ? STR(result) : NUM(result)
  })
}

/**
 * A missing argument fails like one of the wrong type: `Core:add(1)` reports null where a number
 * is expected.
 */
function ofNumbers(compute: (a: number, b: number) => number | boolean): ScriptValue {
  return FN_NATIVE(([a, b]) => {
    assertNumber(a)
    assertNumber(b)
    const result = compute(a.value, b.value)
    return typeof result === 'number' ? NUM(result) : BOOL(result)
  })
}

/**
 * Refuses NaN only: 0 / 0 fails, while 1 / 0 passes as Infinity. Operations that don't go through
 * here, such as `5 % 0`, can hand NaN to the script.
 */
function valid(result: number): number {
  if (Number.isNaN(result))
    throw new LumiScriptError('Invalid operation.')
  return result
}

/** A number from 0 up to 1, or a whole one between two bounds. */
function drawnFrom(random: () => number): Native {
  return ([min, max]) => {
    // Drawn exactly once per call, with or without bounds, so two generators with the same seed
    // stay in step.
    const drawn = random()
    // Both bounds are included: from 1 to 6, a draw of 0.5 gives floor(0.5 * 6 + 1) = 4. Unless
    // both are numbers, they are ignored.
    return NUM(min?.type === 'num' && max?.type === 'num' ? Math.floor(drawn * (max.value - min.value + 1) + min.value) : drawn)
  }
}

export const numbers: Record<string, ScriptValue> = {
  'Core:add': ofNumbers((a, b) => a + b),
  'Core:sub': ofNumbers((a, b) => a - b),
  'Core:mul': ofNumbers((a, b) => a * b),
  'Core:div': ofNumbers((a, b) => valid(a / b)),
  'Core:mod': ofNumbers((a, b) => a % b),
  'Core:gt': ofNumbers((a, b) => a > b),
  'Core:lt': ofNumbers((a, b) => a < b),
  'Core:gteq': ofNumbers((a, b) => a >= b),
  'Core:lteq': ofNumbers((a, b) => a <= b),

  'Math:PI': NUM(Math.PI),
  'Math:sin': ofNumber(Math.sin),
  'Math:cos': ofNumber(Math.cos),
  'Math:abs': ofNumber(Math.abs),
  'Math:sqrt': ofNumber(a => valid(Math.sqrt(a))),
  'Math:round': ofNumber(Math.round),
  'Math:floor': ofNumber(Math.floor),
  'Math:min': ofNumbers(Math.min),
  'Math:max': ofNumbers(Math.max),
  'Math:rnd': FN_NATIVE(drawnFrom(Math.random)),
  'Math:gen_rng': FN_NATIVE(([seed]) =>
    seed?.type === 'num' || seed?.type === 'str' ? FN_NATIVE(drawnFrom(seedrandom(String(seed.value)))) : NULL),

  'Num:to_hex': ofNumber(a => a.toString(16)),
  'Num:from_hex': FN_NATIVE(([text]) => {
    assertString(text)
    // parseInt reads as far as it can, so " 0xFFz" gives 255, and "z" gives NaN.
    return NUM(Number.parseInt(text.value, 16))
  }),
}
