import type { VNode } from 'vue'
import type { TextEmoji } from '@/core/api/records/user'
import { asText } from '@/core/text/asText'
import { drawEmoji } from './drawEmoji'
import { parseEmojiText } from './emojiText'

export interface EmojiTextProps {
  text: string | null | undefined
  /** the custom emoji that came with the text */
  customEmojis?: readonly TextEmoji[] | null
}

/** More than any line can hold. */
const longest = 3000

/** A text on one line, with its emoji as pictures. */
export function drawEmojiText({ text, customEmojis }: EmojiTextProps): (string | VNode)[] {
  return parseEmojiText(asText(text).slice(0, longest).replace(/\r\n?|\n/g, ' ')).map(node => node.type === 'text'
    ? node.props.text
    : drawEmoji({ emoji: node.type === 'emojiCode' ? `:${node.props.name}:` : node.props.emoji, customEmojis, normal: true }))
}
