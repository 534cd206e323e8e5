import type { NativeContext, ScriptValue } from '../values'
import { together } from '../Evaluation'
import { checkListLength, joinTexts } from '../limits'
import { ARR, assertArray, assertBoolean, assertFunction, assertNumber, assertString, FALSE, FN_NATIVE, NULL, NUM, TRUE } from '../values'

type Given = ScriptValue | undefined

function ofList(compute: (list: ScriptValue[]) => ScriptValue | void): ScriptValue {
  return FN_NATIVE(([list]) => {
    assertArray(list)
    return compute(list.value)
  })
}

/** Puts a value into the list. */
function growing(add: (list: ScriptValue[], value: ScriptValue) => void): ScriptValue {
  return FN_NATIVE(([list, value = NULL]) => {
    assertArray(list)
    checkListLength(list.value.length + 1)
    add(list.value, value)
  })
}

/** Takes the elements for which the script's function says yes, until `take` wants no more. The function may change the list. */
function* select([list, fn]: Given[], { evaluate }: NativeContext, take: (item: ScriptValue) => boolean) {
  assertArray(list)
  assertFunction(fn)
  for (let i = 0; i < list.value.length; i++) {
    const item = list.value[i]!
    const isWanted = yield* evaluate(fn, [item, NUM(i + 1)])
    assertBoolean(isWanted)
    if (isWanted.value && !take(item))
      return
  }
}

export const lists: Record<string, ScriptValue> = {
  'Arr:len': FN_NATIVE(([list]) => NUM(list?.type === 'arr' ? list.value.length : 0)),
  'Arr:push': growing((list, value) => list.push(value)),
  'Arr:unshift': growing((list, value) => list.unshift(value)),
  'Arr:pop': ofList(list => list.pop()),
  'Arr:shift': ofList(list => list.shift()),
  'Arr:reverse': ofList(list => void list.reverse()),
  'Arr:copy': ofList(list => ARR([...list])),
  'Arr:concat': FN_NATIVE(([a, b]) => {
    assertArray(a)
    assertArray(b)
    checkListLength(a.value.length + b.value.length)
    return ARR([...a.value, ...b.value])
  }),
  'Arr:join': FN_NATIVE(([list, separator]) => {
    assertArray(list)
    if (separator)
      assertString(separator)
    return { type: 'str', value: joinTexts(list.value.map(item => item.type === 'str' ? item.value : ''), separator?.value) }
  }),
  'Arr:slice': FN_NATIVE(([list, begin, end]) => {
    assertArray(list)
    assertNumber(begin)
    assertNumber(end)
    return ARR(list.value.slice(begin.value - 1, end.value - 1))
  }),
  'Arr:incl': FN_NATIVE(([list, wanted = NULL]) => {
    assertArray(list)
    if (wanted.type === 'null')
      return list.value.some(({ type }) => type === 'null') ? TRUE : FALSE
    if (wanted.type !== 'str' && wanted.type !== 'num' && wanted.type !== 'bool')
      return FALSE
    return list.value.map(item => item.type === wanted.type && item.value).includes(wanted.value) ? TRUE : FALSE
  }),
  'Arr:map': FN_NATIVE(function* ([list, fn], { evaluate }) {
    assertArray(list)
    assertFunction(fn)
    return ARR(yield* together([...list.value], (item, i) => evaluate(fn, [item, NUM(i + 1)])))
  }),
  'Arr:filter': FN_NATIVE(function* (args, context) {
    const kept: ScriptValue[] = []
    yield* select(args, context, item => kept.push(item) > 0)
    return ARR(kept)
  }),
  'Arr:find': FN_NATIVE(function* (args, context) {
    let found: ScriptValue = NULL
    yield* select(args, context, (item) => {
      found = item
      return false
    })
    return found
  }),
  'Arr:reduce': FN_NATIVE(function* ([list, fn, initial], { evaluate }) {
    assertArray(list)
    assertFunction(fn)
    let result = initial ?? list.value[0] ?? NULL
    for (let i = initial ? 0 : 1; i < list.value.length; i++)
      result = yield* evaluate(fn, [result, list.value[i]!, NUM(i + 1)])
    return result
  }),
}
