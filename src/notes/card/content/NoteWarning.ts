import type { FunctionalComponent } from 'vue'
import type { Note } from '@/core/api/records/note'
import { h } from 'vue'
import { drawMarkup } from '@/notes/markup/drawMarkup'
import OvOrvaneFlavoredMarkdown from '@/notes/markup/OvOrvaneFlavoredMarkdown'
import { isLongText } from '../noteRecord'
import CollapsibleText from './CollapsibleText.vue'
import { drawCwButton } from './drawCwButton'
import './noteWarning.css'

interface WarningProps {
  note: Note
  /** whether the rest of the note is shown */
  modelValue: boolean
}

/** What the author warns of, with the button that shows the rest of the note. */
const NoteWarning: FunctionalComponent<WarningProps, { 'update:modelValue': (isShown: boolean) => void }> = ({ note, modelValue }, { emit }) => {
  const { cw: text, user: author, emojis: customEmojis } = note
  const warning = { text, author, customEmojis }
  return h('div', { class: 'note-warning' }, [
    isLongText(text) ? h(CollapsibleText, () => h(OvOrvaneFlavoredMarkdown, warning)) : text && drawMarkup(warning),
    drawCwButton(note, modelValue, () => emit('update:modelValue', !modelValue)),
  ].filter(Boolean))
}
NoteWarning.props = { note: Object, modelValue: Boolean }
NoteWarning.emits = ['update:modelValue']
export default NoteWarning
