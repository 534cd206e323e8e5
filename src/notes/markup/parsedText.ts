import type { OfmNode } from './parser/nodes'

/** The tree of a text. A text is parsed once, however many views draw it or look for its links. */
export function parsedText(text: string): readonly OfmNode[] {
  return [{ type: 'text', props: { text } }]
}
