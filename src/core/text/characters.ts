// Made when it is first needed: that takes longer than anything else at the start.
let segmenter: Intl.Segmenter | undefined

/** Counts characters as readers see them: a family emoji or an accented letter is one. */
export function countCharacters(text: string): number {
  // Plain text, by far the most common, needs no segmenter.
  if (/^[\n\x20-\x7E]*$/.test(text))
    return text.length
  if (typeof Intl.Segmenter !== 'function')
    return [...text].length
  segmenter ??= new Intl.Segmenter(undefined, { granularity: 'grapheme' })
  let count = 0
  for (const _ of segmenter.segment(text))
    count++
  return count
}
