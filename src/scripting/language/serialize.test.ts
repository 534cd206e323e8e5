/*
 * Pins the stored form of programs, numbers and order of fields included, since programs already
 * stored depend on it.
 */
import { expect, it } from 'vitest'
import { parse } from './parser/parse'
import { deserializeOne, serialize } from './serialize'

it.each([
  ['~ 3 x', [5, null, null, null, [10, 3], [7, 'x']]],
  ['{b: 1, a: 2}', [14, [['b', [10, 1]], ['a', [10, 2]]]]],
  ['`x{y}`', [19, ['x', [7, 'y']]]],
  ['@() {}', [13, null, []]],
  ['? a b', [4, [7, 'a'], [7, 'b'], [], null]],
  ['@f() {}', [0, 'f', null, [13, null, []]]],
  ['<<< 1', [28, [10, 1]]],
])('stores %j by numbers and order', (source, data) => {
  expect(serialize(parse(source)!)).toEqual([data])
})

// A number without a format, and two things that are no lists.
it.each([[[27]], ['x'], [{}]])('refuses %j', (data) => {
  expect(() => deserializeOne(data)).toThrow('deserialization failed')
})
