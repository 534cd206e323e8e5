/*
 * Gives scripts their general functions: comparing, combining booleans, naming and converting
 * types, ids, JSON and dates. The table maps the name a program uses to a value, mostly a native
 * function that takes its evaluated arguments as a list. Arguments can be missing, so functions
 * either assert a type or fall back to null.
 */
import type { ScriptValue } from '../values'
import { v4 as uuid } from 'uuid'
import { buildSettings } from '@/core/buildSettings'
import { checkedText } from '../limits'
import { jsToVal, valToJs } from '../plainData'
import { assertBoolean, assertString, BOOL, eq, FN_NATIVE, LumiScriptError, NULL, NUM, STR } from '../values'

/**
 * Both arguments are evaluated and checked before they are combined, so nothing is cut short:
 * `(yes | 1)` fails although its left side would decide.
 */
function ofBooleans(combine: (a: boolean, b: boolean) => boolean): ScriptValue {
  return FN_NATIVE(([a, b]) => {
    assertBoolean(a)
    assertBoolean(b)
    return BOOL(combine(a.value, b.value))
  })
}

/**
 * The clock is read at each call, not when the table is built.
 */
const partOfNow = (read: (now: Date) => number): ScriptValue => FN_NATIVE(() => NUM(read(new Date())))

export const basics: Record<string, ScriptValue> = {
  'help': STR(`SEE: ${buildSettings.documentationUrl || '/scratchpad'}`),

  'Core:v': STR('0.11.1'),
  'Core:lumi': STR('kawaii'),
  'Core:not': FN_NATIVE(([value]) => {
    assertBoolean(value)
    return BOOL(!value.value)
  }),
  'Core:eq': FN_NATIVE(([a = NULL, b = NULL]) => BOOL(eq(a, b))),
  'Core:neq': FN_NATIVE(([a = NULL, b = NULL]) => BOOL(!eq(a, b))),
  'Core:and': ofBooleans((a, b) => a && b),
  'Core:or': ofBooleans((a, b) => a || b),
  'Core:type': FN_NATIVE(([value = NULL]) => STR(value.type)),
  'Core:to_str': FN_NATIVE(([value]) => {
    // A text comes back as the same value. Numbers take JavaScript's notation, so a half gives
    // "0.5", and other types or a missing argument give "?".
    if (value?.type === 'str')
      return value
    return STR(value?.type === 'num' ? String(value.value) : '?')
  }),

  'Util:uuid': FN_NATIVE(() => STR(uuid())),

  'Json:stringify': FN_NATIVE(([value = NULL]) => STR(checkedText(JSON.stringify(valToJs(value)) ?? 'null'))),
  'Json:parse': FN_NATIVE(([text]) => {
    assertString(text)
    try {
      return jsToVal(JSON.parse(text.value))
    }
    catch (error) {
      // Its own kind is what a server's broken answer fails with.
      throw error instanceof SyntaxError ? new LumiScriptError(error.message) : error
    }
  }),

  'Date:now': FN_NATIVE(() => NUM(Date.now())),
  'Date:year': partOfNow(now => now.getFullYear()),
  'Date:month': partOfNow(now => now.getMonth() + 1),
  'Date:day': partOfNow(now => now.getDate()),
  'Date:hour': partOfNow(now => now.getHours()),
  'Date:minute': partOfNow(now => now.getMinutes()),
  'Date:second': partOfNow(now => now.getSeconds()),
  'Date:parse': FN_NATIVE(([text]) => {
    assertString(text)
    // A text that isn't a date gives NaN instead of failing. A date without a time is read as UTC,
    // whereas Date:day and its siblings answer in local time.
    return NUM(Date.parse(text.value))
  }),
}
