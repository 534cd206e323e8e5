/*
 * Wraps the nodes from `drawEmojiText` in one `span`, so that attributes have a root.
 */
import type { EmojiTextProps } from './drawEmojiText'
import { h } from 'vue'
import { drawnComponent } from '../drawnComponent'
import { drawEmojiText } from './drawEmojiText'

export default drawnComponent(
  (props: EmojiTextProps) => h('span', drawEmojiText(props)),
  { text: String, customEmojis: Array },
)
