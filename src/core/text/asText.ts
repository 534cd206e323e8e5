/**
 * What a server gives as a text, on its way into `h`. Anything else there wouldn't stay a text: Vue takes a record
 * for attributes, `innerHTML` among them, or even for an element of its own.
 */
export function asText(value: unknown): string {
  if (typeof value === 'string')
    return value
  return typeof value === 'number' ? String(value) : ''
}
