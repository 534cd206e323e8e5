/*
 * Checks both formatters with fixed local dates, so that the results don't depend on the time
 * zone.
 */
import { expect, it } from 'vitest'
import { formatDatePattern, formatDateTime } from './dateTime'

// Months count from 0 here, so 2 is March. Midnight and noon both show 12, because `0 % 12 || 12`
// gives 12.
it.each([
  [new Date(2024, 2, 5, 9, 7, 3), 'yyyy-MM-dd HH-mm-ss', '2024-03-05 09-07-03'],
  [new Date(2024, 2, 5, 9, 7, 3), 'h tt', '9 AM'],
  [new Date(2024, 2, 5, 0, 7, 3), 'yy hh:m:s tt', '24 12:7:3 AM'],
  [new Date(2024, 2, 5, 12), 'h tt', '12 PM'],
  [new Date(2024, 2, 5), 'MMMM d', 'March 5'],
])('formats %s as %s', (date, format, text) => {
  expect(formatDateTime(date, format)).toBe(text)
})

// A pair `[]` within brackets is literal text, while one on its own opens nothing and stays.
// `wide` is no style for a month: `Intl` throws, and the placeholder is kept.
it.each([
  ['yyyy-MM-dd HH-mm-ss [{{number}}]', '2024-03-02 09-05-07 {{number}}'],
  ['[my day] d. [{{month:long}} {{weekday:short}}]', 'my day 2. March Sat'],
  ['[a] M [b[]c]', 'a 3 b[]c'],
  ['[]d', '[]2'],
  ['[{{month:wide}}]', '{{month:wide}}'],
])('names a file by the pattern %s', (pattern, name) => {
  expect(formatDatePattern(new Date(2024, 2, 2, 9, 5, 7), pattern)).toBe(name)
})
