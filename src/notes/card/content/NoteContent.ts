/*
 * Makes a component of drawNoteContent, declaring its props for Vue.
 */
import { drawnComponent } from '@/ui/drawnComponent'
import { drawNoteContent } from './drawNoteContent'

export default drawnComponent(drawNoteContent, { view: Object, detailed: Boolean, currentNote: Object })
