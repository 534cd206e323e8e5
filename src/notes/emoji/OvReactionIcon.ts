import type { FunctionalComponent } from 'vue'
import type { TextEmoji } from '@/core/api/records/user'
import { drawEmoji } from '@/ui/emoji/OvEmoji'

/** A reaction as a picture. Custom emoji come with the note; without them their names stand. */
const OvReactionIcon: FunctionalComponent<{ reaction: string, customEmojis?: TextEmoji[], noStyle?: boolean }>
  = ({ reaction, customEmojis = [], noStyle }) => drawEmoji({ emoji: reaction, customEmojis, isReaction: true, normal: true, noStyle })
OvReactionIcon.props = { reaction: String, customEmojis: Array, noStyle: Boolean }
export default OvReactionIcon
