import { expect, it } from 'vitest'
import { formatDateTime } from './dateTime'

it.each([
  [new Date(2024, 2, 5, 9, 7, 3), 'yyyy-MM-dd HH-mm-ss', '2024-03-05 09-07-03'],
  [new Date(2024, 2, 5, 9, 7, 3), 'h tt', '9 AM'],
  [new Date(2024, 2, 5, 0, 7, 3), 'yy hh:m:s tt', '24 12:7:3 AM'],
  [new Date(2024, 2, 5, 12), 'h tt', '12 PM'],
  [new Date(2024, 2, 5), 'MMMM d', 'March 5'],
])('formats %s as %s', (date, format, text) => {
  expect(formatDateTime(date, format)).toBe(text)
})
