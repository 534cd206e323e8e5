/*
 * Checks that an ad keeps its exact end when its day is left alone, so 21:30 doesn't become
 * midnight.
 */
import { expect, it } from 'vitest'
import { endDay, endTime } from './adTime'

const evening = '2027-03-05T21:30:00.000Z'

it.each([
  ['the same day keeps its exact time', endDay(evening), evening, Date.parse(evening)],
  ['another day begins at midnight', '2027-03-06', evening, Date.parse('2027-03-06T00:00:00Z')],
  ['an emptied field means no end', '', evening, 0],
  ['no end stays so', endDay(0), 0, 0],
])('%s', (_, day, before, time) => {
  expect(endTime(day, before)).toBe(time)
})

it('shows no date for an ad without an end', () => {
  // The epoch's time is 0, which is how null ends up too.
  expect([endDay(0), endDay(null), endDay('1970-01-01T00:00:00.000Z')]).toEqual(['', '', ''])
})
