import type { Theme } from './theme'

/** Whether a record read from text may be installed. Property values aren't checked: compiling takes any. */
export function validateTheme(record: unknown): record is Theme {
  if (typeof record !== 'object' || record === null)
    return false
  const { id, name, base, props } = record as Record<string, unknown>
  return typeof id === 'string'
    && typeof name === 'string'
    && (base === 'light' || base === 'dark')
    && typeof props === 'object' && props !== null
}
