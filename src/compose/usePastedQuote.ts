import type { NoteContent, PostFormProps } from './noteContent'
import { instanceUrl } from '@/core/instance/address'
import { askYesNo } from '@/core/popups/dialogs'
import { insertAtCaret } from '@/core/text/caret'
import { i18n } from '@/locales/i18n'

/** Quotes a note whose address is pasted into the text. */
export function usePastedQuote({ renote }: PostFormProps, content: NoteContent) {
  return async function pasteQuote(event: ClipboardEvent) {
    const text = event.clipboardData?.getData('text/plain') ?? ''
    const noteId = linkedNoteId(text.trim())
    if (!noteId || renote || content.quoteId)
      return
    const field = event.currentTarget as HTMLTextAreaElement
    event.preventDefault()
    const { canceled } = await askYesNo({ type: 'info', text: i18n.ts.quoteQuestion })
    if (canceled)
      insertAtCaret(field, text)
    else
      content.quoteId = noteId
  }
}

/** The note of this instance that an address leads to, if it is the address of one. */
function linkedNoteId(address: string): string | undefined {
  const notes = `${instanceUrl}/pruffs/`
  return address.startsWith(notes) ? /^[^/?#\s]+(?=\/?$)/.exec(address.slice(notes.length))?.[0] : undefined
}
