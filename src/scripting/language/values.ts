import type { Result } from './Evaluation'
import type { ScriptNode } from './nodes'
import type { Scope } from './Scope'
import { made, sizeOfClosure, sizeOfElement, sizeOfMap, sizeOfRecord } from './sizes'

export interface NullValue { type: 'null' }
export interface BoolValue { type: 'bool', value: boolean }
export interface NumValue { type: 'num', value: number }
export interface StrValue { type: 'str', value: string }
/** Scripts count its positions from 1. */
export interface ArrValue { type: 'arr', value: ScriptValue[] }
/** A map, so that no name is special. */
export interface ObjValue { type: 'obj', value: Map<string, ScriptValue> }
/** Carries a returned value up to the function that it ends. */
export interface ReturnValue { type: 'return', value: ScriptValue }

/** Written in the language. */
export interface ScriptFunction {
  type: 'fn'
  args?: string[] | null
  statements: ScriptNode[]
  /** where it was made */
  scope: Scope
}

/** What a host gives a script to call. Arguments that a script leaves out are absent. */
export type Native = (args: (ScriptValue | undefined)[], context: NativeContext) =>
  Result<ScriptValue | void> | Promise<ScriptValue | void>

export interface NativeFunction {
  type: 'fn'
  native: Native
}

export type FnValue = ScriptFunction | NativeFunction

/** Values are shared: whoever holds a list, an object or a number sees it change. */
export type ScriptValue = NullValue | BoolValue | NumValue | StrValue | ArrValue | ObjValue | FnValue | ReturnValue

/** What a native function can ask of the interpreter that calls it. */
export interface NativeContext {
  call: (fn: FnValue, args: ScriptValue[]) => Promise<ScriptValue>
  /** Like `call`, for natives that give a result: nothing waits that needn't. */
  evaluate: (fn: FnValue, args: ScriptValue[], isRead?: boolean) => Result
  /** `needed`: what its work will still use */
  registerAbortHandler: (handler: () => void, needed?: ScriptValue) => void
  unregisterAbortHandler: (handler: () => void) => void
  abort: () => void
}

/** A failure that the language itself reports; people read its message. */
export class LumiScriptError extends Error {
  override name = 'LumiScriptError'

  constructor(message: string, readonly info?: unknown) {
    super(message)
  }
}

export const NULL: NullValue = { type: 'null' }
export const TRUE: BoolValue = { type: 'bool', value: true }
export const FALSE: BoolValue = { type: 'bool', value: false }
export const NUM = (value: number): NumValue => ({ type: 'num', value })
export const BOOL = (value: boolean): BoolValue => value ? TRUE : FALSE

export function STR(value: string): StrValue {
  made.bytes += sizeOfRecord + value.length
  return { type: 'str', value }
}

export function OBJ(value: Map<string, ScriptValue>): ObjValue {
  made.bytes += sizeOfMap + sizeOfRecord * value.size
  return { type: 'obj', value }
}

export function ARR(value: ScriptValue[]): ArrValue {
  made.bytes += sizeOfRecord + sizeOfElement * value.length
  return { type: 'arr', value }
}

export const FN = (args: string[] | null | undefined, statements: ScriptNode[], scope: Scope): ScriptFunction => ({ type: 'fn', args, statements, scope })

export function FN_NATIVE(native: Native): NativeFunction {
  made.bytes += sizeOfClosure
  return { type: 'fn', native }
}

export const RETURN = (value: ScriptValue): ReturnValue => ({ type: 'return', value })
export const unWrapRet = (value: ScriptValue): ScriptValue => value.type === 'return' ? value.value : value

type Given = ScriptValue | undefined

function expectType(type: ScriptValue['type'], name: string, value: Given): void {
  if (value?.type !== type)
    throw new LumiScriptError(`Expect ${name}, but got ${value?.type ?? 'null'}.`)
}

export function assertBoolean(value: Given): asserts value is BoolValue {
  expectType('bool', 'boolean', value)
}

export function assertFunction(value: Given): asserts value is FnValue {
  expectType('fn', 'function', value)
}

export function assertString(value: Given): asserts value is StrValue {
  expectType('str', 'string', value)
}

export function assertNumber(value: Given): asserts value is NumValue {
  expectType('num', 'number', value)
}

export function assertObject(value: Given): asserts value is ObjValue {
  expectType('obj', 'object', value)
}

export function assertArray(value: Given): asserts value is ArrValue {
  expectType('arr', 'array', value)
}

/** Lists and objects are equal to themselves only, and functions not even that. */
export function eq(a: ScriptValue, b: ScriptValue): boolean {
  if (a.type === 'fn' || b.type === 'fn')
    return false
  if (a.type === 'null' || b.type === 'null')
    return a.type === b.type
  return a.value === b.value
}
