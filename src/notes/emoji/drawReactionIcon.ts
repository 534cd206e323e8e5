import type { VNode } from 'vue'
import type { TextEmoji } from '@/core/api/records/user'
import { asText } from '@/core/text/asText'
import { drawEmoji } from '@/ui/emoji/drawEmoji'

interface ReactionIconProps {
  reaction: string
  customEmojis?: TextEmoji[]
  noStyle?: boolean
}

/** A reaction as a picture. Custom emoji come with the note; without them their names stand. */
export function drawReactionIcon({ reaction, customEmojis = [], noStyle }: ReactionIconProps): VNode {
  return drawEmoji({ emoji: asText(reaction), customEmojis, isReaction: true, normal: true, noStyle })
}
