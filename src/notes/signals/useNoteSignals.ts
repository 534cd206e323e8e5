import type { Ref } from 'vue'
import type { Note } from '@/core/api/records/note'
import { onMounted, onScopeDispose } from 'vue'
import { firstContent } from '@/core/firstScreen/firstContent'

/** The notes come first. Without a connection there is nobody to tell, either. */
const signals = firstContent.then(() => import('./noteSignals')).catch(() => null)

/** Tells the server's recommendations whether a card is seen, read or passed over. */
export function useNoteSignals(card: Readonly<Ref<HTMLElement | null>>, { id: noteId }: Note, position = 0): void {
  onMounted(() => {
    const element = card.value
    // A muted note has no card.
    if (!element)
      return
    const stop = signals.then(signals => signals?.watchCard(element, { noteId, position }))
    onScopeDispose(() => void stop.then(stop => stop?.()))
  })
}

export async function trackReaction(note: Note, reaction: string, viaKeyboard: boolean): Promise<void> {
  return (await signals)?.trackReaction(note, reaction, viaKeyboard)
}

export const trackRenote = async (note: Note): Promise<void> => (await signals)?.trackRenote(note)
