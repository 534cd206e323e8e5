import type { Ref } from 'vue'
import type { Note } from '@/core/api/records/note'
import { onMounted, onUnmounted } from 'vue'
import { collectSignal } from './collectedSignals'
import { halfInReadingView, halfInView } from './halfInView'
import { trackInteraction } from './interactions'
import { namedSentimentOf, sentimentOf } from './sentiment'
import { addUsageSignal, sendUsageSignalsIn } from './usageSignals'

const shortestRead = 1000
const longestSkip = 500

/** Tells the server's recommendations what becomes of a card: seen, read or passed over, reacted to, echoed. */
export function useNoteSignals(card: Readonly<Ref<HTMLElement | null>>, { id, userId }: Note, position = 0) {
  onMounted(() => {
    // A muted note has no card.
    if (!card.value)
      return
    const stopReading = followReading(card.value, id)
    const stopViewing = followViewing(card.value, id, position)
    onUnmounted(() => {
      stopReading()
      stopViewing()
      sendUsageSignalsIn(0)
    })
  })

  return {
    reacted(reaction: string, viaKeyboard: boolean) {
      const reactionSentiment = sentimentOf(reaction)
      trackInteraction(id, 'reaction', { reactionType: reaction })
      addUsageSignal(id, reactionSentiment === 'negative' ? 'reaction_negative' : 'reaction_positive', { reactionType: reaction, reactionSentiment })
      collectSignal('note_reaction', id, { source: 'timeline', noteAuthor: userId, viaKeyboard, reactionType: reaction, sentiment: namedSentimentOf(reaction) })
    },
    renoted() {
      trackInteraction(id, 'renote')
      addUsageSignal(id, 'renote')
    },
  }
}

function followReading(card: Element, id: string): () => void {
  const view = stopwatch()
  const trackDwell = (duration: number) => duration > shortestRead && trackInteraction(id, 'dwell', { duration })
  const stop = halfInReadingView.watch(card, (isSeen) => {
    if (isSeen) {
      if (view.start())
        trackInteraction(id, 'view')
      return
    }
    const duration = view.stop()
    trackDwell(duration)
    if (duration < longestSkip)
      trackInteraction(id, 'skip')
  })
  return () => {
    stop()
    trackDwell(view.stop())
  }
}

function followViewing(card: Element, id: string, timelinePosition: number): () => void {
  const view = stopwatch()
  const end = () => {
    const dwellTimeMs = view.stop()
    if (dwellTimeMs > shortestRead)
      addUsageSignal(id, 'dwell_time', { dwellTimeMs })
  }
  const stop = halfInView.watch(card, (isSeen) => {
    if (!isSeen)
      end()
    else if (view.start())
      addUsageSignal(id, 'view', { timelinePosition })
  })
  return () => {
    stop()
    end()
  }
}

/** `stop` gives the milliseconds since `start`, or NaN when nothing was running. */
function stopwatch() {
  let startedAt = Number.NaN
  return {
    start(): boolean {
      const isNew = Number.isNaN(startedAt)
      if (isNew)
        startedAt = Date.now()
      return isNew
    },
    stop(): number {
      const duration = Date.now() - startedAt
      startedAt = Number.NaN
      return duration
    },
  }
}
