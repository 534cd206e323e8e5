import { oneLine } from '../text/oneLine'

/** Vue draws an object with the first as the element that it claims to be; one with the others can't be made a text. */
const dangers = '__v_isVNode|toString|valueOf'
/** Texts that stand in a line, beside others. */
const names = 'name|title|username|host|location|birthday|header|pruffoFor|sitename|softwareName'
const isDanger = new RegExp(`^(?:${dangers})$`)
const isName = new RegExp(`^(?:${names})$`)
/** One of these, characters that turn the reading direction, letters of both in disguise, or an endless name. */
const suspicion = new RegExp(`${dangers}|[\\u202A-\\u202E\\u2066-\\u2069]|\\\\u(?:00[4-7]|20[26])|"(?:${names})"\\s*:\\s*"(?:[^"\\\\]|\\\\.){300}`, 'i')

/**
 * Reads what a server sends, strangers' records among it. Wherever a text is expected, an object mustn't do more than
 * look odd; and no name may pose as another or go on for a megabyte. What is people's own stays whole (`isOwn`): it may be
 * saved again.
 */
export function parseAnswer(text: string, { isOwn = false } = {}): any {
  function sound(key: string, value: unknown): unknown {
    if (isDanger.test(key))
      return undefined
    return typeof value === 'string' && !isOwn && isName.test(key) ? oneLine(value) : value
  }
  return JSON.parse(text, suspicion.test(text) ? sound : undefined)
}
