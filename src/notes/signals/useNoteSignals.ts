import type { Ref } from 'vue'
import type { Note } from '@/core/api/records/note'
import { onMounted, onScopeDispose } from 'vue'
import { collectSignal } from './collectedSignals'
import { HalfInView } from './halfInView'
import { trackInteraction } from './interactions'
import { namedSentimentOf, sentimentOf } from './sentiment'
import { addUsageSignal, sendUsageSignalsIn } from './usageSignals'

const shortestRead = 1000
const longestSkip = 500

// The lowest tenth of the window doesn't count: nobody reads there yet.
const reading = new HalfInView({
  begin: ({ noteId }) => trackInteraction(noteId, 'view'),
  end({ noteId }, duration, isGone) {
    if (duration > shortestRead)
      trackInteraction(noteId, 'dwell', { duration })
    else if (duration < longestSkip && !isGone)
      trackInteraction(noteId, 'skip')
  },
}, '0px 0px -10% 0px')

const viewing = new HalfInView({
  begin: ({ noteId, position }) => addUsageSignal(noteId, 'view', { timelinePosition: position }),
  end({ noteId }, dwellTimeMs) {
    if (dwellTimeMs > shortestRead)
      addUsageSignal(noteId, 'dwell_time', { dwellTimeMs })
  },
})

/** Tells the server's recommendations whether a card is seen, read or passed over. */
export function useNoteSignals(card: Readonly<Ref<HTMLElement | null>>, { id: noteId }: Note, position = 0): void {
  onMounted(() => {
    const element = card.value
    // A muted note has no card.
    if (!element)
      return
    const watched = { noteId, position }
    reading.watch(element, watched)
    viewing.watch(element, watched)
    onScopeDispose(() => {
      reading.forget(element)
      viewing.forget(element)
      sendUsageSignalsIn(0)
    })
  })
}

export function trackReaction({ id, userId }: Note, reaction: string, viaKeyboard: boolean): void {
  const reactionSentiment = sentimentOf(reaction)
  trackInteraction(id, 'reaction', { reactionType: reaction })
  addUsageSignal(id, reactionSentiment === 'negative' ? 'reaction_negative' : 'reaction_positive', { reactionType: reaction, reactionSentiment })
  collectSignal('note_reaction', id, { source: 'timeline', noteAuthor: userId, viaKeyboard, reactionType: reaction, sentiment: namedSentimentOf(reaction) })
}

export function trackRenote({ id }: Note): void {
  trackInteraction(id, 'renote')
  addUsageSignal(id, 'renote')
}
