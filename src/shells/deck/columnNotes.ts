import type { DeckColumn } from '@/settings/deckStore'
import type { TimelineIds, TimelineSource } from '@/timeline/timelines'
import { watchEffect } from 'vue'
import { askAheadNextTime, askNothingAheadNextTime } from '@/core/firstScreen/askedAhead'
import { isTimelineDisabled, startTimeline, timelinePages } from '@/timeline/timelines'
import { firstPageParams } from '@/ui/lists/pagination'

export interface ColumnNotes extends TimelineIds {
  src: TimelineSource
}

/** Where a column's notes come from; nothing while nobody has chosen that, or where it shows something else. */
export function notesOf({ type, tl, antennaId, listId }: DeckColumn): ColumnNotes | undefined {
  switch (type) {
    case 'main': return { src: startTimeline() }
    case 'tl': return tl && { src: tl }
    case 'antenna': return antennaId ? { src: 'antenna', antenna: antennaId } : undefined
    case 'list': return listId ? { src: 'list', list: listId } : undefined
    case 'mentions': return { src: 'mentions' }
    case 'direct': return { src: 'directs' }
  }
}

/** At the next start, the first notes in the row are on their way before the deck is. */
export function askAheadForFirstNotes(columns: () => DeckColumn[]): void {
  watchEffect(() => {
    const notes = columns().map(notesOf).find(notes => notes && !isTimelineDisabled(notes.src))
    if (!notes)
      return askNothingAheadNextTime()
    const pages = timelinePages(notes.src, notes)
    askAheadNextTime(pages.endpoint, firstPageParams(pages))
  })
}
