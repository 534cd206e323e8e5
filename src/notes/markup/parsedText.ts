import type { OfmNode } from './parser/nodes'
import { asText } from '@/core/text/asText'
import { parse } from './parser/parse'

const parsed = new Map<string, readonly OfmNode[]>()
// As many as a screen shows: a tree weighs more than its text, and most texts are never drawn again.
const limit = 50

/** The tree of a text. A text is parsed once, however many views draw it or look for its links. */
export function parsedText(text: string): readonly OfmNode[] {
  text = asText(text)
  let nodes = parsed.get(text)
  if (!nodes) {
    nodes = parse(text)
    parsed.set(text, nodes)
    if (parsed.size > limit)
      parsed.delete(parsed.keys().next().value!)
  }
  return nodes
}
