const mark = '__v_isVNode'
/** The mark, or letters of it in disguise. */
const suspicion = /__v_isVNode|\\u00[4-7]/i

/**
 * Reads what a server sends. Vue draws an object that bears its mark as the element it claims to be, script and all,
 * where a text is expected: no answer may hold one.
 */
export function parseAnswer(text: string): any {
  return JSON.parse(text, suspicion.test(text) ? (key, value) => key === mark ? undefined : value : undefined)
}
