/**
 * Whether two presses of one button would give these. Each press makes its functions, lists and records anew;
 * anything else, such as a ref or an element, must be the very same.
 */
export function isAlike(one: unknown, other: unknown): boolean {
  if (Object.is(one, other) || (typeof one === 'function' && typeof other === 'function'))
    return true
  if (!isPlain(one) || !isPlain(other) || Array.isArray(one) !== Array.isArray(other))
    return false
  const names = Object.keys(one)
  return names.length === Object.keys(other).length
    && names.every(name => name in other && isAlike(one[name], other[name]))
}

function isPlain(value: unknown): value is Record<string, unknown> {
  return Array.isArray(value) || (typeof value === 'object' && value !== null && Object.getPrototypeOf(value) === Object.prototype)
}
