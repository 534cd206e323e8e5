import type { Ref } from 'vue'
import type { Note } from '@/core/api/records/note'
import { onUnmounted } from 'vue'
import { $i } from '@/core/account/account'
import { appStream } from '@/core/stream/appStream'
import { applyNoteUpdate } from './noteUpdates'

interface LiveView {
  rootEl: Readonly<Ref<HTMLElement | null | undefined>>
  /** the shown note: it is replaced when the server tells of a change */
  note: Ref<Note>
  isDeletedRef: Ref<boolean>
}

// Hundreds of notes may be on a page: one listener looks up whom an event concerns.
const viewsByNote = new Map<string, Set<LiveView>>()

/** Keeps the note of a view as it is on the server, for as long as the view lives. */
export function useNoteCapture(view: LiveView): void {
  if (!$i)
    return
  const { id } = view.note.value
  if (!viewsByNote.size)
    listen()
  const views = viewsByNote.get(id) ?? new Set()
  viewsByNote.set(id, views.add(view))
  sendSoon('s', id)

  onUnmounted(() => {
    sendSoon('un', id)
    views.delete(view)
    if (!views.size)
      viewsByNote.delete(id)
    if (!viewsByNote.size)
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
  viewsByNote.forEach((views, id) => views.forEach(({ rootEl }) => {
    appStream.send(document.contains(rootEl.value ?? null) ? 'sr' : 's', { id })
  }))
}

function onNoteUpdated(update: Parameters<typeof applyNoteUpdate>[1]): void {
  viewsByNote.get(update.id)?.forEach(({ note, isDeletedRef }) => {
    if (update.type === 'deleted')
      isDeletedRef.value = true
    else
      note.value = applyNoteUpdate(note.value, update, $i?.id)
  })
}

function listen(): void {
  appStream.on('noteUpdated', onNoteUpdated)
  appStream.on('_connected_', subscribeAgain)
}

function stopListening(): void {
  appStream.off('noteUpdated', onNoteUpdated)
  appStream.off('_connected_', subscribeAgain)
}
