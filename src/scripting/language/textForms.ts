/*
 * Turns a value into text: `textOf` picks the wrapping and `contentOf` gives the inside. A list of
 * 1 and "a" becomes `[1, "a"]` when pretty, and `arr<...>` otherwise.
 */
import type { ScriptValue } from './values'
import { Measure } from './limits'

/** The text of a value: for developers (`str<"hi">`), or `pretty`, for results that people read (`"hi"`). */
export function valToString(value: ScriptValue, pretty = false): string {
  // Nested lists share this one measure, so their items count together.
  return textOf(value, pretty, new Measure())
}

function textOf(value: ScriptValue, pretty: boolean, measure: Measure): string {
  measure.addItem()
  if (pretty) {
    switch (value.type) {
      case 'null':
        return '(null)'
      case 'bool':
        return value.value ? 'yes' : 'no'
      case 'num':
      case 'str':
        return contentOf(value, measure)
      case 'arr':
        return `[${measure.within(() => value.value.map(item => textOf(item, pretty, measure)).join(', '))}]`
    }
  }
  // Pretty objects and functions get here too, as `obj<...>` and `fn<...>`.
  return `${value.type}<${contentOf(value, measure)}>`
}

function contentOf(value: ScriptValue, measure: Measure): string {
  switch (value.type) {
    case 'null':
      return ''
    case 'bool':
    case 'num':
      return String(value.value)
    case 'str':
      return `"${measure.addText(value.value)}"`
    default:
      return '...'
  }
}
