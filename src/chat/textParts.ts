import { safeWebAddress } from '@/core/text/links'
import { parseEmojiText } from '@/ui/emoji/emojiText'

export interface TextPart {
  text: string
  href?: string
  /** one of the instance's own, as `:name:` */
  isEmoji?: boolean
}

/** Cuts a message into plain text, custom emoji and the addresses in it, which go on to the next white space. */
export function textParts(text: string): TextPart[] {
  return text.split(/(https?:\/\/\S+)/).flatMap((part, index) =>
    index % 2 ? [{ text: part, href: safeWebAddress(part) }] : withEmoji(part))
}

function withEmoji(text: string): TextPart[] {
  return parseEmojiText(text).map(({ type, props }) => type === 'emojiCode'
    ? { text: `:${props.name}:`, isEmoji: true }
    : { text: type === 'text' ? props.text : props.emoji })
}
