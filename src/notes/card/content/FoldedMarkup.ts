import type { MarkupProps } from '@/notes/markup/drawMarkup'
import { h } from 'vue'
import { drawMarkup } from '@/notes/markup/drawMarkup'
import OvOrvaneFlavoredMarkdown, { markupProps } from '@/notes/markup/OvOrvaneFlavoredMarkdown'
import { drawnComponent } from '@/ui/drawnComponent'
import { isLongText } from '../noteRecord'
import CollapsibleText from './CollapsibleText.vue'

/** What people say of themselves or of what is theirs: a long text is folded like a note. */
export default drawnComponent(
  (props: MarkupProps) => isLongText(props.text) ? h(CollapsibleText, () => h(OvOrvaneFlavoredMarkdown, props)) : drawMarkup(props),
  markupProps,
)
