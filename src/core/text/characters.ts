// Made when it is first needed: that takes longer than anything else at the start.
let segmenter: Intl.Segmenter | undefined

// By far the most common.
const plainText = /^[\n\x20-\x7E]*$/

/** Whether each of its characters is a letter, digit or sign of plain English: then positions need no counting. */
export const hasPlainCharacters = (text: string): boolean => plainText.test(text)

/** A text's characters as readers see them, one by one: a family emoji or an accented letter is one. */
export function* charactersOf(text: string): Generator<string, void> {
  if (hasPlainCharacters(text) || typeof Intl.Segmenter !== 'function')
    return yield* text
  segmenter ??= new Intl.Segmenter(undefined, { granularity: 'grapheme' })
  // Some browsers take the longer for each character, the longer the text is: they get it piece by piece.
  let length = 500
  for (let start = 0; start < text.length;) {
    const characters = Array.from(segmenter.segment(text.slice(start, start + length)), ({ segment }) => segment)
    // What stands at the end of a piece may go on in the next one.
    if (start + length < text.length)
      characters.splice(-2)
    if (!characters.length)
      length *= 2
    for (const character of characters) {
      yield character
      start += character.length
    }
  }
}

export function countCharacters(text: string): number {
  if (hasPlainCharacters(text))
    return text.length
  let count = 0
  for (const _ of charactersOf(text))
    count++
  return count
}
