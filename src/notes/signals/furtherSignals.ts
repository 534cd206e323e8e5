/*
 * Turns searches, follows, timeline views and scrolling into signals. Most go to collectSignal
 * with the caller's context, while notes passed in a fast scroll go to addUsageSignal. The scroll
 * tracker keeps its own state from its setup until the returned function is called.
 */
import { collectSignal } from './collectedSignals'
import { addUsageSignal } from './usageSignals'

// Signals of what people do outside a card.

type Context = Record<string, unknown>

/** @public */
export function trackSearch(query: string, resultCount: number, openedNoteId?: string, context: Context = {}): void {
  // Keys set here come after the context and win over it. An empty string as the note's id still
  // counts as a click.
  collectSignal('search_query', query, { ...context, resultCount, hasClick: openedNoteId !== undefined })
  if (openedNoteId !== undefined)
    collectSignal('note_view', openedNoteId, { ...context, source: 'search', searchQuery: query })
}

/** @public */
export function trackFollowAction(userId: string, action: string, context: Context = {}): void {
  collectSignal('follow_action', userId, { ...context, action })
}

/** @public */
export function trackTimelineView(timelineType = 'hybrid', context: Context = {}): void {
  collectSignal('timeline_view', timelineType, { ...context, timelineType })
}

/** @public */
export function trackTimelineScroll(noteIds: string[], scrollDepth: number, context: Context = {}): void {
  noteIds.forEach((id, timelinePosition) =>
    collectSignal('scroll_depth', id, { ...context, scrollDepth, timelinePosition, totalVisible: noteIds.length }))
}

/** Tells of notes that a fast scroll leaves above the window, each once. Returns the function that stops it. @public */
export function setupScrollTracking(container: HTMLElement): () => void {
  // Belongs to one setup: tracking that is set up anew can tell of the same note again.
  const passed = new Set<string>()
  // Makes the first event slow, whatever its time.
  let lastScroll = -Infinity
  const onScroll = ({ timeStamp }: Event) => {
    const isFast = timeStamp - lastScroll < 500
    // Set before the return, so slow events also count as the predecessor. Events at 1000, 2000
    // and 2100 give slow, slow, fast.
    lastScroll = timeStamp
    if (!isFast)
      return
    // Queried at each fast event, so cards added since the setup are found too.
    for (const card of container.querySelectorAll<HTMLElement>('[data-note-id]')) {
      const id = card.dataset.noteId!
      // The set is asked first, which spares measuring cards already told of.
      if (passed.has(id) || card.getBoundingClientRect().bottom >= 0)
        continue
      passed.add(id)
      addUsageSignal(id, 'scroll_past')
    }
  }
  container.addEventListener('scroll', onScroll, { passive: true })
  return () => container.removeEventListener('scroll', onScroll)
}
