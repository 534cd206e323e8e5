/*
 * Checks the wording of time spans on both sides of the limits between units, and that full dates
 * carry a four-digit year.
 */
import { beforeAll, expect, it } from 'vitest'
import { loadLanguage } from '@/locales/i18n'
import { absoluteTime, relativeTime } from './timeTexts'

beforeAll(() => loadLanguage('en-US'))

const day = 86_400

// 5400 s are 1.5 hours and round up to 2, while 59.9 s are cut to 59.
it.each([
  [-2, 'Future'],
  [-1, 'Just now'],
  [9, 'Just now'],
  [10, '10 second(s) ago'],
  [59.9, '59 second(s) ago'],
  [3599, '59 minute(s) ago'],
  [5399, '1 hour(s) ago'],
  [5400, '2 hour(s) ago'],
  [6.9 * day, '7 day(s) ago'],
  [29.5 * day, '4 week(s) ago'],
  [30 * day, '1 month(s) ago'],
  [364 * day, '12 month(s) ago'],
  [365 * day, '1 year(s) ago'],
])('says of a moment %s s ago: %s', (seconds, text) => {
  expect(relativeTime(1_700_000_000_000 - seconds * 1000, 1_700_000_000_000)).toBe(text)
})

it('names the year in full', () => {
  expect(absoluteTime(new Date(2027, 0, 2, 13, 5, 9))).toMatch(/2027/)
})
