import type { Note } from '@/core/api/records/note'
import { i18n } from '@/locales/i18n'
import { withoutMarkup } from '../markup/withoutMarkup'

/** The note in one line, for notifications and status bars: the warning or the text, and what hangs on it. */
export function getNoteSummary(note: Note): string {
  return [
    withoutMarkup(note.cw ?? note.text ?? ''),
    note.files?.length && `(${i18n.t('withNFiles', { n: note.files.length })})`,
    note.poll && `(${i18n.ts.poll})`,
  ].filter(Boolean).join(' ').trim()
}
