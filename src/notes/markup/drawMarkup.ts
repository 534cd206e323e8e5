import type { Ref, VNode, VNodeArrayChildren } from 'vue'
import type { Note } from '@/core/api/records/note'
import type { TextEmoji, UserLite } from '@/core/api/records/user'
import { h, inject } from 'vue'
import { drawEmojiText } from '@/ui/emoji/drawEmojiText'
import { beginningOf, isTextCutKey } from './beginningOf'
import { drawNodes } from './drawNodes'
import { moveWhileSeen } from './moveWhileSeen'
import { parsedText } from './parsedText'
import './markup.css'

export interface MarkupProps {
  text: string | null | undefined
  /** only emoji count as markup, and everything stands on one line */
  plain?: boolean
  /** one line, cut with an ellipsis */
  nowrap?: boolean
  /** only the first lines are to be seen */
  clamped?: boolean
  /** who wrote the text: its mentions without a host are people of the same server */
  author?: Pick<UserLite, 'host'> & { id?: string } | null
  /** the custom emoji that came with the text; without it the instance's own list serves */
  customEmojis?: readonly TextEmoji[] | null
  /** whether hashtags lead to the notes that bear them, or to the explore page */
  isNote?: boolean
  /** what stays in reach when an address is opened; without it the note that the surroundings provide */
  currentNote?: Ref<Note>
}

/**
 * For the texts of cards. What is provided above the component that draws it holds for the text, too.
 * A text is a block. What else belongs into its lines is drawn with it: before its first word, and after its last.
 */
export function drawMarkup(props: MarkupProps, before: VNodeArrayChildren = [], after: VNodeArrayChildren = []): VNode {
  const { text, plain, nowrap, clamped } = props
  const moving = { count: 0 }
  const drawn = plain ? drawEmojiText(props) : text ? drawNodes(treeOf(text, nowrap || clamped), props, moving) : []
  const look = { 'class': nowrap ? 'markup nowrap' : 'markup', 'data-author': props.author?.id, ...moving.count && moveWhileSeen }
  if (before.length || after.length)
    return h('span', look, [...before, h('span', { class: 'words' }, drawn), ...after])
  // Many texts are nothing but text, and that needs no virtual node of its own.
  return h('span', look, drawn.length === 1 && typeof drawn[0] === 'string' ? drawn[0] : drawn)
}

function treeOf(text: string, clamped = false) {
  const tree = parsedText(text)
  return clamped || inject(isTextCutKey, null)?.value ? beginningOf(tree) : tree
}
