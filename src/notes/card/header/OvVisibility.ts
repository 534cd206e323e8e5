/*
 * Makes a component of drawVisibility, which takes the note itself rather than props.
 */
import type { Note } from '@/core/api/records/note'
import { drawnComponent } from '@/ui/drawnComponent'
import { drawVisibility } from './drawVisibility'

export default drawnComponent(({ note }: { note: Note }) => drawVisibility(note), { note: Object })
