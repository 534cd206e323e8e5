import type { Note } from '@/core/api/records/note'
import texts from '@/locales/en-US'

/** The note in one line, for notifications and status bars: the warning or the text, and what hangs on it. */
export function getNoteSummary(note: Note): string {
  return [
    note.cw ?? note.text ?? '',
    note.files.length && `(${texts.withNFiles.replace('{n}', String(note.files.length))})`,
    note.poll && `(${texts.poll})`,
  ].filter(Boolean).join(' ').trim()
}
