/*
 * Checks that `beginningOf` leaves moderate texts alone and bounds huge ones, also where the bulk
 * is nested.
 */
import { expect, it } from 'vitest'
import { beginningOf } from './beginningOf'
import { parse } from './parser/parse'

it('leaves a text whole that nine lines could hold', () => {
  // The repeated phrase has 16 characters, so 80 of them make 1280, well below the limit of 3000.
  const tree = parse(`**Long**, but not endless: ${'otters like tea '.repeat(80)}`)
  expect(beginningOf(tree)).toEqual(tree)
})

it.each([
  ['text', 'x'.repeat(1_000_000)],
  ['mentions', '@amy '.repeat(10_000)],
  ['mentions within something', `<small>${'@amy '.repeat(10_000)}</small>`],
])('draws only the beginning of endless %s', (_, text) => {
  expect(JSON.stringify(beginningOf(parse(text))).length).toBeLessThan(100_000)
})
