/*
 * Checks that the age rises on the birthday itself, and for 29 February on 1 March in a common
 * year.
 */
import { expect, it } from 'vitest'
import { ageOf } from './birthday'

it.each([
  ['2000-02-29', new Date(2021, 1, 28, 23), 20],
  ['2000-02-29', new Date(2021, 2, 1, 0), 21],
  ['1990-12-31', new Date(2027, 0, 1), 36],
])('somebody born on %s is %s: %i', (birthday, today, age) => {
  expect(ageOf(birthday, today)).toBe(age)
})
