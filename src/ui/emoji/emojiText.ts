import expression from 'twemoji-parser/dist/lib/regex'

export interface TextNode { type: 'text', props: { text: string } }
export interface UnicodeEmojiNode { type: 'unicodeEmoji', props: { emoji: string } }
export interface EmojiCodeNode { type: 'emojiCode', props: { name: string } }

/** What a plain text is made of: a name, a title, or any text whose other markup shows as typed. */
export type EmojiTextNode = TextNode | UnicodeEmojiNode | EmojiCodeNode

const emojiExpression = new RegExp(expression.source, 'y')
const codeExpression = /:([\w+-]+):(?![a-z\d])/iy

/** The longest emoji that begins at this place, or undefined. */
export function unicodeEmojiAt(text: string, index: number): string | undefined {
  if (!mayBeginEmoji(text, index))
    return undefined
  emojiExpression.lastIndex = index
  return emojiExpression.exec(text)?.[0]
}

/** The name of the custom emoji that is written at this place as `:name:`, or undefined. */
export function emojiCodeAt(text: string, index: number): string | undefined {
  codeExpression.lastIndex = index
  return codeExpression.exec(text)?.[1]
}

// The expression is long: it is only asked where one of its alternatives can begin.
function mayBeginEmoji(text: string, index: number): boolean {
  const code = text.charCodeAt(index)
  if (code < 0x80) {
    const keycap = text.charCodeAt(index + 1)
    return keycap === 0x20E3 || keycap === 0xFE0F
  }
  return (code >= 0x203C && code <= 0x303D)
    || (code >= 0xD83C && code <= 0xD83E)
    || code === 0xFE0F || code === 0xA9 || code === 0xAE || code === 0x3297 || code === 0x3299 || code === 0xE50A
}

/** Splits a text at its emoji; everything else stays as it was written. */
export function parseEmojiText(text: string): EmojiTextNode[] {
  const nodes: EmojiTextNode[] = []
  let index = 0
  let textFrom = 0
  const add = (node: EmojiTextNode, length: number) => {
    if (textFrom < index)
      nodes.push({ type: 'text', props: { text: text.slice(textFrom, index) } })
    nodes.push(node)
    textFrom = index += length
  }
  while (index < text.length) {
    const emoji = unicodeEmojiAt(text, index)
    const name = text.charCodeAt(index) === 0x3A ? emojiCodeAt(text, index) : undefined
    if (emoji !== undefined)
      add({ type: 'unicodeEmoji', props: { emoji } }, emoji.length)
    else if (name !== undefined)
      add({ type: 'emojiCode', props: { name } }, name.length + 2)
    else
      index++
  }
  if (textFrom < index)
    nodes.push({ type: 'text', props: { text: text.slice(textFrom) } })
  return nodes
}
