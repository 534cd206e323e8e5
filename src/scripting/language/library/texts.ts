/*
 * Gives scripts their text functions, which count in characters as a reader sees them, from 1,
 * rather than in JavaScript's code units. Texts with plain characters take a short way through
 * native string functions; others are read character by character in generators that can pause.
 * Results cut from a longer text go through partOf, and limits are checked where a result could
 * grow.
 */
import type { Evaluation } from '../Evaluation'
import type { ScriptValue } from '../values'
import { charactersOf, hasPlainCharacters } from '@/core/text/characters'
import { checkedText, checkListLength, joinTexts, longestList } from '../limits'
import { ARR, assertNumber, assertString, BOOL, FN_NATIVE, NULL, NUM, STR } from '../values'

/** Goes through a text's characters until told to stop. There may be millions: a pause is possible after some hundreds. */
function* readCharacters(text: string, take: (character: string) => boolean | void): Evaluation<void> {
  let count = 0
  for (const character of charactersOf(text)) {
    if (take(character) === false)
      return
    if (++count % 500 === 0)
      yield
  }
}

function* countCharacters(text: string): Evaluation<number> {
  // Here a character is one code unit, so nothing has to be counted.
  if (hasPlainCharacters(text))
    return text.length
  let count = 0
  yield* readCharacters(text, () => void count++)
  return count
}

/** The characters from one place up to another, both counted from 0. */
function* sliceCharacters(text: string, begin: number, end: number): Evaluation<string> {
  if (hasPlainCharacters(text))
    return text.slice(begin, end)
  // `place` counts characters, `start` and `length` count code units. For the second character of
  // "a", a family emoji of 11 units and "b", `start` becomes 1 and `length` 11, so slice(1, 12)
  // cuts out the whole emoji.
  let [place, start, length] = [0, 0, 0]
  yield* readCharacters(text, (character) => {
    if (place >= end)
      return false
    if (place < begin)
      start += character.length
    else
      length += character.length
    place++
  })
  return text.slice(start, start + length)
}

/** Browsers keep a whole text in memory for any part of it that somebody holds. A copy stands alone. */
const partOf = (part: string): ScriptValue => STR(` ${part}`.slice(1))

function ofText(change: (text: string) => string): ScriptValue {
  return FN_NATIVE(([text]) => {
    assertString(text)
    // A change of case can make a text longer, "aß" becoming "ASS", so the result is checked and
    // not the input.
    return partOf(checkedText(change(text.value)))
  })
}

export const texts: Record<string, ScriptValue> = {
  'Str:lf': STR('\n'),
  'Str:to_num': FN_NATIVE(([value]) => {
    if (value?.type === 'num')
      return value
    // parseInt takes the leading whole number: "12ab" gives 12 and "3.9" gives 3. Without one, or
    // for other types, the result is null.
    const number = value?.type === 'str' ? Number.parseInt(value.value, 10) : Number.NaN
    return Number.isNaN(number) ? NULL : NUM(number)
  }),
  'Str:len': FN_NATIVE(function* ([text]) {
    return NUM(text?.type === 'str' ? yield* countCharacters(text.value) : 0)
  }),
  'Str:pick': FN_NATIVE(function* ([text, position]) {
    assertString(text)
    assertNumber(position)
    const i = position.value - 1
    // Position 0, negative positions and fractions give an empty text, as does a place behind the
    // end, and all of these become null.
    const character = i >= 0 && Number.isInteger(i) ? yield* sliceCharacters(text.value, i, i + 1) : ''
    return character ? partOf(character) : NULL
  }),
  'Str:incl': FN_NATIVE(([text, part]) => {
    assertString(text)
    assertString(part)
    return BOOL(text.value.includes(part.value))
  }),
  'Str:slice': FN_NATIVE(function* ([text, begin, end]) {
    assertString(text)
    assertNumber(begin)
    assertNumber(end)
    // The end is exclusive: 2 and 4 on "abcde" become 1 and 3 and give "bc". Positions below 1 are
    // raised to the start, so they don't count from the end as in Arr:slice.
    const [from, to] = [begin, end].map(({ value }) => Math.max(0, Math.trunc(value) - 1))
    return partOf(yield* sliceCharacters(text.value, from!, to!))
  }),
  'Str:split': FN_NATIVE(function* ([text, separator]) {
    assertString(text)
    let parts: string[] = []
    if (separator) {
      assertString(separator)
      // One more than allowed is enough to fail.
      parts = text.value.split(separator.value, longestList + 1)
      checkListLength(parts.length)
    }
    else {
      // Without a separator a family emoji stays one part. An empty separator takes the branch
      // above, where split cuts between code units.
      yield* readCharacters(text.value, character => checkListLength(parts.push(character)))
    }
    return ARR(parts.map(partOf))
  }),
  'Str:replace': FN_NATIVE(([text, old, replacement]) => {
    assertString(text)
    assertString(old)
    assertString(replacement)
    // Splitting and joining replaces each occurrence and takes the replacement literally, so "$&"
    // has no special meaning. An empty `old` puts the replacement between code units: "abc" with
    // "-" gives "a-b-c".
    return STR(joinTexts(text.value.split(old.value), replacement.value))
  }),
  'Str:index_of': FN_NATIVE(function* ([text, part]) {
    assertString(text)
    assertString(part)
    const offset = text.value.indexOf(part.value)
    // indexOf counts code units, so the characters before the match are counted instead. For "b"
    // behind a family emoji the offset is 11, but one character precedes it and the position is 2.
    // Not found gives 0.
    return NUM(offset < 0 ? 0 : (yield* countCharacters(text.value.slice(0, offset))) + 1)
  }),
  'Str:trim': ofText(text => text.trim()),
  'Str:upper': ofText(text => text.toUpperCase()),
  'Str:lower': ofText(text => text.toLowerCase()),
}
