const segmenter = typeof Intl.Segmenter === 'function' ? new Intl.Segmenter(undefined, { granularity: 'grapheme' }) : null

/** Counts characters as readers see them: a family emoji or an accented letter is one. */
export function countCharacters(text: string): number {
  // Plain text, by far the most common, needs no segmenter.

  if (/^[\n\x20-\x7E]*$/.test(text))
    return text.length
  if (!segmenter)
    return [...text].length
  let count = 0
  for (const _ of segmenter.segment(text))
    count++
  return count
}
