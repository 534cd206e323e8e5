/*
 * Gives scripts their object functions on top of a Map, whose insertion order is the order of keys
 * and pairs. Being Map entries, names like `__proto__` are ordinary members.
 */
import type { ScriptValue } from '../values'
import { setMember } from '../limits'
import { ARR, assertObject, assertString, BOOL, FN_NATIVE, NULL, OBJ, STR } from '../values'

/**
 * `compute` gets the object's own Map. Obj:copy makes a new one, but lists and objects within stay
 * shared with the original.
 */
function ofObject(compute: (members: Map<string, ScriptValue>) => ScriptValue): ScriptValue {
  return FN_NATIVE(([object]) => {
    assertObject(object)
    return compute(object.value)
  })
}

function ofMember(compute: (members: Map<string, ScriptValue>, name: string) => ScriptValue): ScriptValue {
  return FN_NATIVE(([object, name]) => {
    assertObject(object)
    assertString(name)
    return compute(object.value, name.value)
  })
}

export const objects: Record<string, ScriptValue> = {
  'Obj:keys': ofObject(members => ARR(Array.from(members.keys(), STR))),
  'Obj:kvs': ofObject(members => ARR(Array.from(members, ([name, value]) => ARR([STR(name), value])))),
  'Obj:copy': ofObject(members => OBJ(new Map(members))),
  'Obj:get': ofMember((members, name) => members.get(name) ?? NULL),
  'Obj:has': ofMember((members, name) => BOOL(members.has(name))),
  'Obj:set': FN_NATIVE(([object, name, value = NULL]) => {
    assertObject(object)
    assertString(name)
    // Only a new name counts towards the size limit; replacing a member always fits.
    setMember(object, name.value, value)
  }),
}
