/*
 * Translates looks at cards, reactions and renotes into what the server is told. Two watchers
 * follow each card: one reports interactions singly, the other feeds the batch of usage signals. A
 * look gives a view as it begins and may give a second signal as it ends, depending on its length.
 */
import type { WatchedCard } from './halfInView'
import type { Note } from '@/core/api/records/note'
import { collectSignal } from './collectedSignals'
import { HalfInView } from './halfInView'
import { trackInteraction } from './interactions'
import { namedSentimentOf, sentimentOf } from './sentiment'
import { addUsageSignal, sendUsageSignalsIn } from './usageSignals'

/**
 * Both limits are in milliseconds and exclusive: a look from 500 to 1000 gives nothing beyond its
 * view.
 */
const shortestRead = 1000
const longestSkip = 500

// The lowest tenth of the window doesn't count: nobody reads there yet.
const reading = new HalfInView({
  begin: ({ noteId }) => trackInteraction(noteId, 'view'),
  // A card that left the page may have been cut short, so a brief look is a skip only if the card
  // is still there.
  end({ noteId }, duration, isGone) {
    if (duration > shortestRead)
      trackInteraction(noteId, 'dwell', { duration })
    else if (duration < longestSkip && !isGone)
      trackInteraction(noteId, 'skip')
  },
}, '0px 0px -10% 0px')

/**
 * Has no margin, so the whole window counts and a look can begin here before it does for reading.
 */
const viewing = new HalfInView({
  begin: ({ noteId, position }) => addUsageSignal(noteId, 'view', { timelinePosition: position }),
  end({ noteId }, dwellTimeMs) {
    if (dwellTimeMs > shortestRead)
      addUsageSignal(noteId, 'dwell_time', { dwellTimeMs })
  },
})

/** Tells the server's recommendations whether a card is seen, read or passed over, until the returned function is called. */
export function watchCard(element: HTMLElement, card: WatchedCard): () => void {
  reading.watch(element, card)
  viewing.watch(element, card)
  return () => {
    reading.forget(element)
    viewing.forget(element)
    // Comes last, because forgetting can add a dwell_time, which sets the timer back to two
    // seconds.
    sendUsageSignalsIn(0)
  }
}

export function trackReaction({ id, userId }: Note, reaction: string, viaKeyboard: boolean): void {
  const reactionSentiment = sentimentOf(reaction)
  trackInteraction(id, 'reaction', { reactionType: reaction })
  // A neutral reaction goes out as reaction_positive; reactionSentiment keeps the difference.
  addUsageSignal(id, reactionSentiment === 'negative' ? 'reaction_negative' : 'reaction_positive', { reactionType: reaction, reactionSentiment })
  // Judges by name as well, so ':dislike@.:' is negative here but neutral above.
  collectSignal('note_reaction', id, { source: 'timeline', noteAuthor: userId, viaKeyboard, reactionType: reaction, sentiment: namedSentimentOf(reaction) })
}

export function trackRenote({ id }: Note): void {
  trackInteraction(id, 'renote')
  addUsageSignal(id, 'renote')
}
