/*
 * Checks both ends of a suggestion: what findQuery reads before the caret, and what completionOf
 * puts there.
 */
import type { Suggestion } from './suggestions'
import { expect, it } from 'vitest'
import { completionOf, findQuery } from './suggestions'

it.each([
  ['hello', null],
  ['@', { type: 'user', query: null }],
  ['hi @am', { type: 'user', query: 'am' }],
  ['@am\n', null],
  ['@amy #ca', { type: 'hashtag', query: 'ca' }],
  ['#cats @ab', { type: 'user', query: 'ab' }],
  ['#', { type: 'hashtag', query: '' }],
  ['#猫　が', null],
  [':gr', { type: 'emoji', query: 'gr' }],
  [':smile:', null],
  [':smile: :gr', { type: 'emoji', query: 'gr' }],
  ['at 10: we', null],
  ['$', { type: 'ofmTag', query: '' }],
  ['$[ta', { type: 'ofmTag', query: 'ta' }],
])('reads %j', (text, query) => {
  expect(findQuery(text)).toEqual(query)
})

// The bar marks the caret. "$[t" is replaced from 0 by the 8 characters of "$[tada ]" with the
// caret at 7, before the bracket.
it.each<[string, Suggestion, string]>([
  ['hi @a', { type: 'user', value: { username: 'amy', host: null } }, 'hi @amy |'],
  ['@m', { type: 'user', value: { username: 'max', host: 'bücher.example' } }, '@max@xn--bcher-kva.example |'],
  ['so #ca', { type: 'hashtag', value: 'cats' }, 'so #cats |'],
  ['x :gr', { type: 'emoji', value: ':grin:' }, 'x :grin:|'],
  ['$[t', { type: 'ofmTag', value: 'tada' }, '$[tada |]'],
])('completes %j', (text, suggestion, result) => {
  const { start, text: inserted, caret } = completionOf(suggestion, text)
  expect(`${text.slice(0, start)}${inserted.slice(0, caret)}|${inserted.slice(caret)}`).toBe(result)
})
