/**
 * Puts values in the place of `{names}`. A name ends at the next closing brace and stays within its line.
 * Gives the parts of the new text: whoever joins them knows how long it may get.
 */
export function replaceReferences(text: string, valueOf: (name: string) => string): string[] {
  const parts: string[] = []
  let kept = 0
  let closing = 0
  let lineEnd = -1
  for (let opening = text.indexOf('{'); opening !== -1; opening = text.indexOf('{', opening)) {
    // Both are looked for only once they have been passed: many opening braces would else take the square of their number.
    if (closing < opening + 2)
      closing = text.indexOf('}', opening + 2)
    if (closing === -1)
      break
    if (lineEnd < opening)
      lineEnd = endOfLine(text, opening)
    if (lineEnd < closing) {
      opening = lineEnd
      continue
    }
    parts.push(text.slice(kept, opening), valueOf(text.slice(opening + 1, closing).trim()))
    kept = opening = closing + 1
  }
  parts.push(text.slice(kept))
  return parts
}

function endOfLine(text: string, start: number): number {
  const lineBreak = /[\n\r\u2028\u2029]/g
  lineBreak.lastIndex = start
  return lineBreak.exec(text)?.index ?? text.length
}
