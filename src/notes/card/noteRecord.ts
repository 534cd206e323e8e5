import type { Note } from '@/core/api/records/note'
import { asText } from '@/core/text/asText'

/** An echo without anything of its own. A text of "" makes it a quote already. */
export function isPureRenote(note: Note): note is Note & { renote: Note } {
  return Boolean(note.renote) && note.text == null && !note.fileIds.length && !note.poll
}

/** What a view of the note is about: for an echo the echoed note, else the note itself. */
export function shownNote(note: Note): Note {
  return isPureRenote(note) ? note.renote : note
}

/** In a list. Behind a warning, whoever wants to read does so at once. */
export function isLongNote(note: Note): boolean {
  return note.cw == null ? isLongText(note.text) : isEndlessNote(note)
}

/** No server lets its people write so much: even on its own page, only the beginning shows at first. */
export function isEndlessNote({ text }: Note): boolean {
  return asText(text).length > 20_000
}

/** Whether only its beginning shows at first. */
export function isLongText(text: string | null | undefined): boolean {
  const written = asText(text)
  return written.length > 500 || written.split('\n').length > 9
}

/** Puts a changed copy of the shown note in the place of the old one. */
export function withShownNote(note: Note, shown: Note): Note {
  return isPureRenote(note) ? { ...note, renote: shown } : shown
}
