import type { Theme, ThemeDraft } from '@/core/theme/theme'

/** Whether a record can be shown. Property values aren't checked: compiling takes any. */
export function isThemeDraft(record: unknown): record is ThemeDraft {
  if (typeof record !== 'object' || record === null)
    return false
  const { base, props } = record as Record<string, unknown>
  return (base === 'light' || base === 'dark') && typeof props === 'object' && props !== null
}

/** Whether a record read from text may be installed. */
export function validateTheme(record: unknown): record is Theme {
  return isThemeDraft(record) && typeof record.id === 'string' && typeof record.name === 'string'
}
