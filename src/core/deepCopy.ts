/** A copy that shares no record or list with the original. Dates and class instances become plain records. */
export function deepCopy<T>(value: T): T {
  if (Array.isArray(value))
    return value.map(deepCopy) as T
  if (typeof value === 'object' && value !== null)
    return Object.fromEntries(Object.entries(value).map(([key, item]) => [key, deepCopy(item)])) as T
  return value
}
