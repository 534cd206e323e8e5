import type { Ref } from 'vue'
import type { NoteView } from '../useNoteView'
import type { Clip } from '@/core/api/records/collections'
import type { Note } from '@/core/api/records/note'

/**
 * A button under a note: one object for the hundreds of cards on a page. It hears of a note when it's drawn
 * or pressed there.
 */
export interface NoteButton {
  /** How it stands under this note; nothing where it has no place. */
  look: (note: Note) => ButtonLook | undefined
  press: (press: ButtonPress) => void | Promise<void>
}

interface ButtonLook {
  /** icon classes */
  icon: string
  /** its name, also for screen readers */
  tooltip?: string
  /** its name where no tooltip shows it */
  label?: string
  count?: number
  disabled?: boolean
  [attribute: `data-${string}`]: string | undefined
}

/** The note with the button, and who wants to hear what came of it. */
export interface NoteFooterProps {
  view: NoteView
  onReacted?: (note: Note, reaction: string, viaKeyboard: boolean) => void
  onRenoted?: (note: Note) => void
  onReplied?: () => void
}

export interface ButtonPress extends NoteFooterProps {
  button: HTMLElement
  viaKeyboard: boolean
  /** the clip whose page shows the note */
  currentClipPage: Readonly<Ref<Clip | undefined>> | null
}
