/*
 * Checks how PageVarTypeChecker finds mismatched arguments, infers types and lists the names that
 * fit. One checker with fixed variables and input blocks serves the tables and the slot test,
 * which only query it, so their order doesn't matter. The last test builds its own from a long
 * chain of variables.
 */
import type { PageVariable } from '@/core/api/records/page'
import { expect, it } from 'vitest'
import { call, ref } from '../variables/pageFixture'
import { PageVarTypeChecker } from './PageVarTypeChecker'

const named = (name: string, variable: PageVariable): PageVariable => ({ ...variable, name })
const empty: PageVariable = { id: '', type: null }

const checker = new PageVarTypeChecker([
  named('count', { id: '', type: 'number', value: 1 }),
  named('same', ref('count')),
  named('empty', empty),
  named('a', ref('b')),
  named('b', ref('a')),
  named('flag', { id: '', type: 'text' }),
], [{ name: 'flag', type: 'boolean', value: false }, { name: 'isOn', type: 'boolean', value: false }])

// An argument of unknown type is passed over: in the 'add' case the null in slot 0 is skipped, and
// the text in slot 1 is what gets reported.
it.each([
  [call('eq', 1, 'a'), { arg: 1, expect: 'number', actual: 'string' }],
  [call('if', ref('isOn'), 1, 'a'), { arg: 2, expect: 'number', actual: 'string' }],
  [call('add', null, 'a'), { arg: 1, expect: 'number', actual: 'string' }],
  [call('listLen', ['a']), null],
  [call('fn:f', 1), null],
  [call('constructor', 1), null],
])('finds the argument that doesn\'t fit: %j', (expression, mismatch) => {
  expect(checker.typeCheck(expression)).toEqual(mismatch)
})

it.each([
  [call('if', ref('isOn'), 1, null), null],
  [call('if', ref('isOn'), 1, 2), 'number'],
  [ref('same'), 'number'],
  [ref('a'), null],
  // The author's own variable comes before the input block of that name.
  [ref('flag'), 'string'],
  [ref('SEED'), null],
  [ref('toString'), null],
])('knows what an expression gives: %j', (expression, type) => {
  expect(checker.infer(expression)).toBe(type)
})

it('tells what a slot takes, and which names fit', () => {
  expect(checker.getExpectedType(call('eq', null, 'a'), 0)).toBe('string')
  expect([0, 1].map(slot => checker.getExpectedType(call('pick', null, null), slot))).toEqual([null, 'number'])
  // 'flag' is left out because its variable is text, while the three of unknown type stay in.
  expect(checker.getVarsByType('boolean').map(({ name }) => name)).toEqual(['empty', 'a', 'b'])
  expect(checker.getEnvVarsByType('boolean')).toEqual(['LOGIN', 'IS_CAT', 'SEED', 'LUMISCRIPT_DISABLED', 'NULL'])
  expect(checker.getPageVarsByType('number')).toEqual([])
  expect(['URL', 'SEED', 'isOn', 'count', 'url'].map(checker.isUsedName)).toEqual([true, true, true, true, false])
})

it('looks at what many refer to only once', () => {
  // Each variable refers twice to the one before, so without remembered types x59 would lead to
  // 2^59 looks at x0.
  const doubled = Array.from({ length: 60 }, (_, i) => named(`x${i}`, i ? call('if', ref('LOGIN'), ref(`x${i - 1}`), ref(`x${i - 1}`)) : call('strLen', 'a')))
  expect(new PageVarTypeChecker(doubled).infer(ref('x59'))).toBe('number')
})
