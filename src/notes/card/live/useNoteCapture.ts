import type { Ref } from 'vue'
import type { Note } from '@/core/api/records/note'
import { onScopeDispose } from 'vue'
import { $i } from '@/core/account/account'
import { apiRequest, isAPIError } from '@/core/api/request'
import { globalEvents } from '@/core/events'
import { whenNear } from '@/core/input/elementObservers'
import { appStream } from '@/core/stream/appStream'
import { applyNoteUpdate, withLiveState } from './noteUpdates'

interface LiveView {
  rootEl: Readonly<Ref<HTMLElement | null | undefined>>
  /** the shown note: it is replaced when the server tells of a change */
  note: Ref<Note>
  isDeletedRef: Ref<boolean>
  /** set while it waits to be looked at, to hear what it has missed */
  stopWaiting?: () => void
}

interface WatchedNote {
  views: Set<LiveView>
  /** How many changes were heard of: an answer of the server that was under way meanwhile is older. */
  events: number
}

// Hundreds of notes may be on a page: one listener looks up whom an event concerns.
const watchedNotes = new Map<string, WatchedNote>()

/** Keeps the note of a view as it is on the server, for as long as the view lives. */
export function useNoteCapture(view: LiveView): void {
  if (!$i)
    return
  const { id } = view.note.value
  if (!watchedNotes.size)
    listen()
  const watched = watchedNotes.get(id) ?? { views: new Set(), events: 0 }
  watchedNotes.set(id, watched)
  watched.views.add(view)
  sendSoon('s', id)

  onScopeDispose(() => {
    sendSoon('un', id)
    view.stopWaiting?.()
    watched.views.delete(view)
    if (!watched.views.size)
      watchedNotes.delete(id)
    if (!watchedNotes.size)
      stopListening()
  })
}

const waiting: { type: 's' | 'un', id: string }[] = []

// Each frame holds the drawing up a little: a page of notes is drawn first, then they go out together.
function sendSoon(type: 's' | 'un', id: string): void {
  if (!waiting.length)
    setTimeout(() => waiting.splice(0).forEach(frame => appStream.send(frame.type, { id: frame.id })))
  waiting.push({ type, id })
}

// The server forgets its subscriptions with each lost connection.
function subscribeAgain(): void {
  watchedNotes.forEach(({ views }, id) => views.forEach(({ rootEl }) => {
    appStream.send(document.contains(rootEl.value ?? null) ? 'sr' : 's', { id })
  }))
}

function onNoteUpdated(update: Parameters<typeof applyNoteUpdate>[1]): void {
  const watched = watchedNotes.get(update.id)
  if (!watched)
    return
  watched.events++
  if (update.type === 'deleted')
    return takeAway(watched)
  replaceNote(update.id, note => applyNoteUpdate(note, update, $i?.id))
}

function takeAway({ views }: WatchedNote): void {
  const [view] = views
  const { replyId, renoteId } = view!.note.value
  views.forEach(({ isDeletedRef }) => isDeletedRef.value = true)
  // What it answered or echoed has one fewer now.
  for (const id of [replyId, renoteId]) {
    if (id)
      bringUpToDate(id)
  }
}

/** No event tells how often a note was answered or echoed: the new note itself brings it along. */
export function takeCountsFrom({ reply, renote }: Note): void {
  for (const newer of [reply, renote]) {
    if (newer)
      replaceNote(newer.id, note => ({ ...note, repliesCount: newer.repliesCount, renoteCount: newer.renoteCount }))
  }
}

function replaceNote(id: string, replace: (note: Note) => Note): void {
  watchedNotes.get(id)?.views.forEach(({ note }) => note.value = replace(note.value))
}

export async function bringUpToDate(noteId: string): Promise<void> {
  const watched = watchedNotes.get(noteId)
  if (!watched)
    return
  const before = watched.events
  try {
    const newer = await apiRequest('notes/show', { noteId })
    if (watched.events === before)
      replaceNote(noteId, note => withLiveState(note, newer))
    else
      await bringUpToDate(noteId)
  }
  catch (error) {
    if (isAPIError(error) && error.code === 'NO_SUCH_NOTE')
      watched.views.forEach(({ isDeletedRef }) => isDeletedRef.value = true)
  }
}

/** What happened while nobody could hear of it is asked for as somebody comes to the note. */
function askForMissed(): void {
  const missed = new Set(watchedNotes.keys())
  watchedNotes.forEach(({ views }, id) => views.forEach((view) => {
    const ask = () => void (missed.delete(id) && bringUpToDate(id))
    view.stopWaiting?.()
    if (view.rootEl.value)
      view.stopWaiting = whenNear(view.rootEl.value, ask)
    else
      ask()
  }))
}
appStream.on('_reconnected_', askForMissed)
globalEvents.on('listKept', askForMissed)

function listen(): void {
  appStream.on('noteUpdated', onNoteUpdated)
  appStream.on('_connected_', subscribeAgain)
}

function stopListening(): void {
  appStream.off('noteUpdated', onNoteUpdated)
  appStream.off('_connected_', subscribeAgain)
}
