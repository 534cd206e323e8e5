/*
 * Checks `mergeValues` row by row: first single values, where a real conflict gives undefined,
 * then lists, which always merge.
 */
import { expect, it } from 'vitest'
import { mergeValues } from './mergeValues'

// In the last row "d" is none of the own versions and "c" is neither "d" nor the first version
// "a", so nobody wins.
it.each([
  ['what is typed here', ['a'], 'b', 'a', { value: 'b' }],
  ['what is typed here, though the server has cut its end off', ['a '], 'a b', 'a', { value: 'a b' }],
  ['what is typed here after what was sent from here', ['a', 'b'], 'c', 'b', { value: 'c' }],
  ['what stood here before, after what was sent from here', ['a', 'b'], 'a', 'b', { value: 'a' }],
  ['what both have typed', ['a'], 'b', 'b', { value: 'b' }],
  ['theirs in an empty field', [null], '', 'b', { value: 'b' }],
  ['neither where both have typed', ['a', 'b'], 'c', 'd', undefined],
])('takes %s', (_, own, mine, theirs, merged) => expect(mergeValues(own, mine, theirs)).toEqual(merged))

// An unchanged `theirs` gives `mine` back untouched, even its last line break. Otherwise their
// entries come first, and objects are matched by `id`.
it.each([
  [['a\nb'], 'a\nmine\nb\n', 'a\nb', 'a\nmine\nb\n'],
  [['a\nb'], 'a\nb\nmine\n', 'a\nb\ntheirs', 'a\nb\ntheirs\nmine'],
  [['a\nb'], 'a', 'a\nb\ntheirs', 'a\ntheirs'],
  [['a\nb'], 'a\nb\nmine', 'b', 'b\nmine'],
  [[''], 'mine', 'theirs', 'theirs\nmine'],
  // It may have got there, or not.
  [['a', 'a\nmine'], 'a', 'a\nmine\ntheirs', 'a\ntheirs'],
  [['a', 'a\nmine'], 'a\nmine', 'a\ntheirs', 'a\ntheirs\nmine'],
  [[[{ id: 1 }]], [{ id: 1 }, { id: 2 }], [{ id: 3, name: 'new' }], [{ id: 3, name: 'new' }, { id: 2 }]],
])('merges the lists %j, %j and %j', (own, mine, theirs, merged) => expect(mergeValues(own, mine, theirs, true)).toEqual({ value: merged }))
