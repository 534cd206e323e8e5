import type { Ref, ShallowRef } from 'vue'
import type { NoteView } from '../useNoteView'
import type { Note } from '@/core/api/records/note'
import { computed, onScopeDispose, ref, shallowRef } from 'vue'
import { $i } from '@/core/account/account'
import { apiRequest } from '@/core/api/request'
import { uniqueBy } from '@/core/lists'
import { onDoubt, onReturn } from '@/core/router/onReturn'
import { appStream } from '@/core/stream/appStream'
import { bringUpToDate, takeCountsFrom } from '../live/useNoteCapture'
import { isPureRenote } from '../noteRecord'

interface NoteThread {
  /** what the note's reply target answers, oldest first */
  conversation: ShallowRef<Note[]>
  /** every note below, answers to answers too */
  replies: ShallowRef<Note[]>
  directReplies: Readonly<ShallowRef<Note[]>>
  hasMoreReplies: Readonly<Ref<boolean>>
  loadMoreReplies: () => Promise<void>
  /** asks for the note itself again, too; rejects at the first step that fails */
  refresh: () => Promise<void>
}

const pageSize = 30

/** Loads what stands above and below a note. */
export function useNoteThread({ note, shown }: NoteView): NoteThread {
  const conversation = shallowRef<Note[]>([])
  const replies = shallowRef<Note[]>([])
  const directReplies = computed(() => replies.value.filter(({ replyId, renoteId }) =>
    replyId === shown.value.id || renoteId === shown.value.id))

  const hasMoreReplies = ref(false)
  /** how many answers the server has handed out, page by page */
  let received = 0

  const requestReplies = (offset?: number) =>
    apiRequest('notes/children', { noteId: shown.value.id, limit: pageSize, depth: 6, offset })

  async function loadReplies() {
    const before = received > pageSize ? [] : replies.value
    const answer = await requestReplies()
    const others = replies.value.filter(reply => !before.includes(reply))
    replies.value = uniqueBy([...answer, ...others], ({ id }) => id)
    if (received <= pageSize) {
      received = answer.length
      hasMoreReplies.value = answer.length === pageSize
    }
  }

  async function loadMoreReplies() {
    const answer = await requestReplies(received)
    const before = replies.value.length
    received += answer.length
    replies.value = uniqueBy([...replies.value, ...answer], ({ id }) => id)
    // Some servers know no offset, and give the first page again.
    hasMoreReplies.value = answer.length === pageSize && replies.value.length > before
  }

  async function loadConversation() {
    const { replyId } = shown.value
    if (replyId)
      conversation.value = (await apiRequest('notes/conversation', { noteId: replyId })).reverse()
  }

  const loadOthers = () => Promise.all([loadReplies(), loadConversation()])

  async function refresh() {
    note.value = await apiRequest('notes/show', { noteId: note.value.id })
    await loadOthers()
  }

  /** Answers that this window hears of anyway: the own ones, those of people one follows, and what one is notified of. */
  function takeAnswer(answer: Note | null | undefined) {
    if (!answer)
      return
    takeCountsFrom(answer)
    if (isPureRenote(answer))
      return
    const known = [shown.value, ...replies.value].map(({ id }) => id)
    if (!known.includes(answer.id) && [answer.replyId, answer.renoteId].some(id => id && known.includes(id)))
      replies.value = [...replies.value, answer]
  }

  const report = (error: unknown) => console.error('A part of the thread could not be loaded:', error)

  if ($i) {
    const connections = [
      appStream.useChannel('homeTimeline').on('note', takeAnswer),
      appStream.useChannel('main').on('notification', ({ note }) => takeAnswer(note)),
    ]
    onScopeDispose(() => connections.forEach(connection => connection.dispose()))
  }

  loadOthers().catch(report)
  onDoubt(() => loadOthers().catch(report))
  // In the page cache it hears of reactions, but not of how often it was answered.
  onReturn(() => bringUpToDate(shown.value.id))

  return { conversation, replies, directReplies, hasMoreReplies, loadMoreReplies, refresh }
}
