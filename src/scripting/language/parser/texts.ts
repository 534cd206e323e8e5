import type { Reader, Rule } from './Reader'
import type { Expectation } from './SyntaxError'
import { literal } from './Reader'

const quote = literal('"')
const backquote = literal('`')
const anyCharacter: Expectation = { type: 'any' }

/** Where texts begin that have no end, so that nobody looks for it from each later place again. */
const unclosedTexts = new WeakMap<Reader, number>()
const unclosedTemplates = new WeakMap<Reader, Set<number>>()

/** A text in double quotes. A backslash means something before such a quote only. */
export function readText(reader: Reader): string | undefined {
  const start = reader.at
  if (start >= (unclosedTexts.get(reader) ?? Infinity) || !quote(reader))
    return
  const { text } = reader
  let end = text.indexOf('"', reader.at)
  while (end > reader.at && text[end - 1] === '\\')
    end = text.indexOf('"', end + 1)
  if (end < 0) {
    unclosedTexts.set(reader, start)
    reader.at = text.length
    reader.miss(anyCharacter)
    reader.at = start
    return
  }
  const content = text.slice(reader.at, end)
  reader.at = end + 1
  return content.replaceAll('\\"', '"')
}

/** Texts and expressions between backquotes. A brace that begins no expression is a character like any other. */
export function readTemplate<Node>(embedded: Rule<Node>): Rule<(string | Node)[]> {
  return (reader) => {
    const start = reader.at
    if (!backquote(reader))
      return
    const unclosed = unclosedTemplates.get(reader) ?? new Set()
    unclosedTemplates.set(reader, unclosed)
    const places: number[] = []
    const items: (string | Node)[] = []
    let characters = ''
    while (!backquote(reader)) {
      if (reader.at >= reader.text.length || unclosed.has(reader.at)) {
        reader.miss(anyCharacter)
        places.forEach(place => unclosed.add(place))
        reader.at = start
        return
      }
      places.push(reader.at)
      const node = embedded(reader)
      if (node === undefined) {
        characters += reader.match(/\\[{}`]|[\s\S]/y)!.slice(-1)
        continue
      }
      if (characters)
        items.push(characters)
      characters = ''
      items.push(node)
    }
    return characters ? [...items, characters] : items
  }
}
