import type { PostFormProps } from './noteContent'
import { ref } from 'vue'
import { instanceUrl } from '@/core/instance/address'
import { askYesNo } from '@/core/popups/dialogs'
import { insertAtCaret } from '@/core/text/caret'
import { i18n } from '@/locales/i18n'

/** A note that is quoted because its address was pasted into the text. */
export function usePastedQuote({ renote, initialNote }: PostFormProps) {
  const quoteId = ref(renote ? null : initialNote?.renote?.id ?? null)

  async function pasteQuote(event: ClipboardEvent) {
    const text = event.clipboardData?.getData('text/plain') ?? ''
    const noteId = linkedNoteId(text.trim())
    if (!noteId || renote || quoteId.value)
      return
    const field = event.currentTarget as HTMLTextAreaElement
    event.preventDefault()
    const { canceled } = await askYesNo({ type: 'info', text: i18n.ts.quoteQuestion })
    if (canceled)
      insertAtCaret(field, text)
    else
      quoteId.value = noteId
  }

  return { quoteId, pasteQuote }
}

/** The note of this instance that an address leads to, if it is the address of one. */
function linkedNoteId(address: string): string | undefined {
  const notes = `${instanceUrl}/pruffs/`
  return address.startsWith(notes) ? /^[^/?#\s]+(?=\/?$)/.exec(address.slice(notes.length))?.[0] : undefined
}
