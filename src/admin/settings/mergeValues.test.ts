/*
 * Tries the merging of two people's changes, first for single values, then for lists with an entry
 * in each line.
 */
import { expect, it } from 'vitest'
import { mergeValues } from './mergeValues'

it.each([
  ['theirs where nothing is typed', 'a', 'a', 'b', 'b'],
  ['what is typed here', 'a', 'b', 'a', 'b'],
  ['what is typed here, also against theirs', 'a', 'b', 'c', 'b'],
  ['theirs in an empty field', null, '', 'b', 'b'],
])('takes %s', (_, before, mine, theirs, merged) => expect(mergeValues(before, mine, theirs)).toBe(merged))

// In the third row `b`, removed here, stays away though theirs still has it, and their new line is
// kept.
it.each([
  ['a\nb', 'a\nmine\nb\n', 'a\nb', 'a\nmine\nb\n'],
  ['a\nb', 'a\nb\nmine', 'a\nb\ntheirs', 'a\nb\ntheirs\nmine'],
  ['a\nb', 'a', 'a\nb\ntheirs', 'a\ntheirs'],
  ['a\nb', 'a\nb\nmine', 'b', 'b\nmine'],
  ['', 'mine', 'theirs', 'theirs\nmine'],
])('merges the lists %j, %j and %j', (before, mine, theirs, merged) => expect(mergeValues(before, mine, theirs, true)).toBe(merged))
