/*
 * Gives scripts their list functions. Some, like push or reverse, change the given list in place,
 * while others, like copy or slice, build a new one that holds the same elements. Functions from
 * the script are called through the context's evaluate, and after, together and firstOf join the
 * steps, since such a call may have to wait. Scripts see positions counted from 1.
 */
import type { Result } from '../Evaluation'
import type { NativeContext, ScriptValue } from '../values'
import { after, firstOf, together } from '../Evaluation'
import { checkListLength, joinTexts } from '../limits'
import { ARR, assertArray, assertBoolean, assertFunction, assertNumber, assertString, BOOL, FALSE, FN_NATIVE, NULL, NUM, STR } from '../values'

type Given = ScriptValue | undefined

/**
 * `compute` gets the script's own array, so what it changes stays changed. When it returns
 * undefined, as pop does on an empty list, the script receives null.
 */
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
    // Checked before adding, so a full list stays as it was.
    checkListLength(list.value.length + 1)
    add(list.value, value)
  })
}

/** Asks the script's function about each element, until `take` wants no more of those for which it says yes. */
function select([list, fn]: Given[], { evaluate }: NativeContext, take: (item: ScriptValue) => boolean): Result<ScriptValue | undefined> {
  assertArray(list)
  assertFunction(fn)
  // firstOf stops at the first element answered with true. An unwanted element answers false
  // without reaching `take`, and a `take` that returns false becomes the true that stops the
  // search.
  return firstOf(list.value, (item, i) => after(evaluate(fn, [item, NUM(i + 1)]), (isWanted) => {
    assertBoolean(isWanted)
    return isWanted.value && !take(item)
  }))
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
    // Adding up the lengths first avoids building a list that would be refused.
    checkListLength(a.value.length + b.value.length)
    return ARR([...a.value, ...b.value])
  }),
  'Arr:join': FN_NATIVE(([list, separator]) => {
    assertArray(list)
    if (separator)
      assertString(separator)
    // Elements that aren't texts count as empty but keep their separators: `["a" 1 "b"]` joined
    // with "-" gives "a--b".
    return STR(joinTexts(list.value.map(item => item.type === 'str' ? item.value : ''), separator?.value))
  }),
  'Arr:slice': FN_NATIVE(([list, begin, end]) => {
    assertArray(list)
    assertNumber(begin)
    assertNumber(end)
    // The end is exclusive: 1 and 3 become slice(0, 2), the first two elements. A begin of 0
    // becomes -1, which slice counts from the end, so 0 and 9 on `[1 2 3]` give `[3]`.
    return ARR(list.value.slice(begin.value - 1, end.value - 1))
  }),
  'Arr:incl': FN_NATIVE(([list, wanted = NULL]) => {
    assertArray(list)
    if (wanted.type === 'null')
      return BOOL(list.value.some(({ type }) => type === 'null'))
    // Lists, objects and functions are never found, not even the very same one.
    if (wanted.type !== 'str' && wanted.type !== 'num' && wanted.type !== 'bool')
      return FALSE
    // Only elements of the same type are compared, so 1 doesn't match "1". `includes` also finds
    // NaN, which `===` wouldn't.
    return BOOL(list.value.flatMap<unknown>(item => item.type === wanted.type ? [item.value] : []).includes(wanted.value))
  }),
  'Arr:map': FN_NATIVE(([list, fn], { evaluate }) => {
    assertArray(list)
    assertFunction(fn)
    // Goes through a copy, so a function that changes the list while it is mapped doesn't change
    // which elements are visited.
    return after(together([...list.value], (item, i) => evaluate(fn, [item, NUM(i + 1)])), ARR)
  }),
  'Arr:filter': FN_NATIVE((args, context) => {
    const kept: ScriptValue[] = []
    // push returns at least 1, so `take` always asks for more and the whole list is read.
    return after(select(args, context, item => kept.push(item) > 0), () => ARR(kept), kept)
  }),
  'Arr:find': FN_NATIVE((args, context) => {
    let found: ScriptValue = NULL
    return after(select(args, context, (item) => {
      found = item
      return false
    }), () => found)
  }),
  'Arr:reduce': FN_NATIVE(([list, fn, initial], { evaluate }) => {
    assertArray(list)
    assertFunction(fn)
    // Without an initial value the first element is the start and its turn is skipped: adding up
    // `[1 2 3]` goes 1, 3, 6. An explicit null is a value and counts as initial.
    let result = initial ?? list.value[0] ?? NULL
    return after(firstOf(list.value, (item, i) => {
      if (!initial && i === 0)
        return false
      return after(evaluate(fn, [result, item, NUM(i + 1)]), (next) => {
        result = next
        return false
      })
    }), () => result)
  }),
}
