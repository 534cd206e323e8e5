import twemoji from '@twemoji/parser/dist/lib/regex'

export interface TextNode { type: 'text', props: { text: string } }
export interface UnicodeEmojiNode { type: 'unicodeEmoji', props: { emoji: string } }
export interface EmojiCodeNode { type: 'emojiCode', props: { name: string } }

/** What a plain text is made of: a name, a title, or any text whose other markup shows as typed. */
export type EmojiTextNode = TextNode | UnicodeEmojiNode | EmojiCodeNode

// The package is a CommonJS module, which some loaders hand over whole and others unwrapped.
const emojiExpression = new RegExp(('default' in twemoji ? twemoji.default : twemoji).source, 'y')
const emojiCodeExpression = /:([\w+-]+):(?![a-z\d])/iy

/** The longest emoji that begins at this place. */
export function unicodeEmojiAt(text: string, index: number): string | undefined {
  const code = text.charCodeAt(index)
  if (!mayBeginEmoji(code) || (code < 0x80 && !isKeycap(text.charCodeAt(index + 1))))
    return undefined
  emojiExpression.lastIndex = index
  return emojiExpression.exec(text)?.[0]
}

/** The name of the custom emoji that is written at this place as `:name:`. */
export function emojiCodeAt(text: string, index: number): string | undefined {
  emojiCodeExpression.lastIndex = index
  return emojiCodeExpression.exec(text)?.[1]
}

const codesExpression = new RegExp(` ?${emojiCodeExpression.source}`, 'gi')

/** For a place that shows no pictures, such as the title of the browser's window. */
export const withoutEmojiCodes = (text: string): string => text.replace(codesExpression, '').trim()

/** The expression is long: it is only asked where an emoji can begin. Digits, `#` and `*` begin keycaps. */
export function mayBeginEmoji(code: number): boolean {
  if (code < 0x2000)
    return (code >= 0x30 && code <= 0x39) || code === 0x23 || code === 0x2A || code === 0xA9 || code === 0xAE
  return (code >= 0x203C && code <= 0x2B55)
    || (code >= 0xD83C && code <= 0xD83E)
    || code === 0xFE0F || code === 0x3030 || code === 0x303D || code === 0x3297 || code === 0x3299 || code === 0xE50A
}

function isKeycap(code: number): boolean {
  return code === 0xFE0F || code === 0x20E3
}

/** Collects the nodes of a text in their order; whatever none of them claims becomes text between them. */
export class NodeList<Node> {
  private readonly nodes: (Node | TextNode)[] = []

  constructor(private readonly text: string, private textFrom = 0) {}

  add(start: number, end: number, node: Node): void {
    this.addText(start)
    this.nodes.push(node)
    this.textFrom = end
  }

  endAt(end: number): (Node | TextNode)[] {
    this.addText(end)
    return this.nodes
  }

  private addText(end: number): void {
    if (this.textFrom < end)
      this.nodes.push({ type: 'text', props: { text: this.text.slice(this.textFrom, end) } })
  }
}

/** Splits a text at its emoji; everything else stays as it was written. */
export function parseEmojiText(text: string): EmojiTextNode[] {
  const nodes = new NodeList<EmojiTextNode>(text)
  let index = 0
  while (index < text.length) {
    const start = index++
    const emoji = unicodeEmojiAt(text, start)
    const name = text[start] === ':' ? emojiCodeAt(text, start) : undefined
    if (emoji !== undefined)
      nodes.add(start, index = start + emoji.length, { type: 'unicodeEmoji', props: { emoji } })
    else if (name !== undefined)
      nodes.add(start, index = start + name.length + 2, { type: 'emojiCode', props: { name } })
  }
  return nodes.endAt(index)
}

/** Most names are letters and digits alone: they need no looking through. */
export function mayHoldEmoji(text: string): boolean {
  return /[^\p{L}\d '.,()-]/u.test(text)
}
