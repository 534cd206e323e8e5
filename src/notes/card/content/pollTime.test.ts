/*
 * Checks the wording of the remaining time at the borders between units.
 */
import { beforeAll, expect, it } from 'vitest'
import { loadLanguage } from '@/locales/i18n'
import { timeLeftText } from './pollTime'

beforeAll(() => loadLanguage('en-US'))

// A smaller unit is named even at zero; with days, the last row's odd minute is dropped.
it.each([
  [59, '59 second(s) remaining'],
  [60, '1 minute(s) 0 second(s) remaining'],
  [3600, '1 hour(s) 0 minute(s) remaining'],
  [86400 + 3600 + 60, '1 day(s) 1 hour(s) remaining'],
])('%i seconds: %s', (seconds, text) => {
  expect(timeLeftText(seconds)).toBe(text)
})
