import type { VNode } from 'vue'
import type { MarkupProps } from '@/notes/markup/drawMarkup'
import { h } from 'vue'
import { drawMarkup } from '@/notes/markup/drawMarkup'
import OvOrvaneFlavoredMarkdown from '@/notes/markup/OvOrvaneFlavoredMarkdown'
import { isLongText } from '../noteRecord'
import CollapsibleText from './CollapsibleText.vue'

/** A text that is folded like a note when it's long. */
export function drawFoldedMarkup(props: MarkupProps): VNode {
  return isLongText(props.text) ? h(CollapsibleText, () => h(OvOrvaneFlavoredMarkdown, props)) : drawMarkup(props)
}
