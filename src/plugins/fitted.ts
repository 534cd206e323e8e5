/** What can be there or not. */
const optionalTexts = new Set(['text', 'cw'])

const isRecord = (value: unknown): value is Record<string, unknown> => typeof value === 'object' && value !== null && !Array.isArray(value)

/**
 * What a script has made of a record of the server, as far as it still has that record's form: whoever shows a note
 * relies on its author. The rest stays as it was, and so does whatever says which note or person it is.
 */
export function fitted<T>(before: T, after: unknown): T {
  return fit(before, after) as T
}

function fit(before: unknown, after: unknown, name = ''): unknown {
  if (Array.isArray(before) && Array.isArray(after))
    return before.length ? after.map((item, i) => fit(before[i] ?? before[0], item)) : before
  if (isRecord(before) && isRecord(after))
    return Object.fromEntries([...new Set([...Object.keys(before), ...optionalTexts])].map(key => [key, Object.hasOwn(after, key) ? fit(before[key], after[key], key) : before[key]]))
  if (name === 'id')
    return before
  // Many people have none.
  const isNewName = name === 'name' && before === null
  if (optionalTexts.has(name) || isNewName)
    return typeof after === 'string' || after === null ? after : before
  return typeof after === typeof before && !isRecord(before) && !isRecord(after) && !Array.isArray(after) && after !== null ? after : before
}
