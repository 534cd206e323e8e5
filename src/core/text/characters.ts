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
  for (const { segment } of segmenter.segment(text))
    yield segment
}

export function countCharacters(text: string): number {
  if (hasPlainCharacters(text))
    return text.length
  let count = 0
  for (const _ of charactersOf(text))
    count++
  return count
}
