/*
 * Turns script values into plain data and back, by two recursive walks that mirror each other. One
 * `Measure` is handed down through each walk, so its counts cover the whole value and not just one
 * level.
 */
import type { ScriptValue } from './values'
import { Measure } from './limits'
import { made, sizeOfRecord } from './sizes'
import { ARR, BOOL, NULL, NUM, OBJ, STR } from './values'

/** A value as plain data, such as JSON can hold. Functions have none. */
export function valToJs(value: ScriptValue): any {
  return toPlain(value, new Measure())
}

/**
 * A type without a case falls out of the switch and gives undefined.
 */
function toPlain(value: ScriptValue, measure: Measure): unknown {
  measure.addItem()
  switch (value.type) {
    case 'null':
      return null
    case 'bool':
    case 'num':
      return value.value
    case 'str':
      return measure.addText(value.value)
    case 'arr':
      return measure.within(() => value.value.map(item => toPlain(item, measure)))
    case 'obj':
      // Each becomes a member of its own, even one that is called `__proto__`.
      return measure.within(() => Object.fromEntries(Array.from(value.value, ([key, item]) => [measure.addText(key), toPlain(item, measure)])))
  }
}

export function jsToVal(data: unknown): ScriptValue {
  return toValue(data, new Measure())
}

function toValue(data: unknown, measure: Measure): ScriptValue {
  measure.addItem()
  made.bytes += sizeOfRecord
  if (typeof data === 'boolean')
    return BOOL(data)
  if (typeof data === 'string')
    return STR(measure.addText(data))
  if (typeof data === 'number')
    return NUM(data)
  // Has to come before the test for objects, since `typeof` calls a list an object, too.
  if (Array.isArray(data))
    return measure.within(() => ARR(data.map(item => toValue(item, measure))))
  if (typeof data === 'object' && data !== null)
    return measure.within(() => OBJ(new Map(Object.entries(data).map(([key, item]) => [key, toValue(item, measure)]))))
  // Null ends here, and so does whatever has no counterpart, such as undefined or a function.
  return NULL
}
