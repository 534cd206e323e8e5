import type { Theme } from './theme'
import JSON5 from 'json5'
import { validateTheme } from './validateTheme'

/** Reads a theme that somebody wrote as text; nothing when it is none. */
export function parseTheme(text: string): Theme | undefined {
  try {
    const record = JSON5.parse(text)
    return validateTheme(record) ? record : undefined
  }
  catch {}
}

/** A theme as people read and edit it. */
export const themeText = (theme: Partial<Theme>) => JSON5.stringify(theme, null, '\t')
