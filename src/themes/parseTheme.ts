import type { Theme, ThemeDraft } from '@/core/theme/theme'
import JSON5 from 'json5'
import { isThemeDraft, validateTheme } from './validateTheme'

/** Reads a theme that somebody wrote as text; nothing when it is none. */
export function parseTheme(text: string): Theme | undefined {
  const record = parseRecord(text)
  return validateTheme(record) ? record : undefined
}

/** The same for one that has no names yet. */
export function parseThemeDraft(text: string): ThemeDraft | undefined {
  const record = parseRecord(text)
  return isThemeDraft(record) ? record : undefined
}

function parseRecord(text: string): unknown {
  try {
    return JSON5.parse(text)
  }
  catch {}
}

/** A theme as people read and edit it. */
export const themeText = (theme: Partial<Theme>) => JSON5.stringify(theme, null, '\t')
