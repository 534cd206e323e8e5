import type { FunctionalComponent } from 'vue'
import type { Note } from '@/core/api/records/note'
import { h } from 'vue'
import { drawCwButton } from './drawCwButton'
import { drawFoldedMarkup } from './drawFoldedMarkup'
import './noteWarning.css'

interface WarningProps {
  note: Note
  /** whether the rest of the note is shown */
  modelValue: boolean
}

/** What the author warns of, with the button that shows the rest of the note. */
const NoteWarning: FunctionalComponent<WarningProps, { 'update:modelValue': (isShown: boolean) => void }> = ({ note, modelValue }, { emit }) => {
  const { cw: text, user: author, emojis: customEmojis } = note
  return h('div', { class: 'note-warning' }, [
    text && drawFoldedMarkup({ text, author, customEmojis }),
    drawCwButton(note, modelValue, () => emit('update:modelValue', !modelValue)),
  ].filter(Boolean))
}
NoteWarning.props = { note: Object, modelValue: Boolean }
NoteWarning.emits = ['update:modelValue']
export default NoteWarning
