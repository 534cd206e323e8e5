import type { ShallowRef } from 'vue'
import type { NoteView } from './useNoteView'
import type { Note } from '@/core/api/records/note'
import { computed, shallowRef } from 'vue'
import { apiRequest } from '@/core/api/request'

interface NoteThread {
  /** what the note's reply target answers, oldest first */
  conversation: ShallowRef<Note[]>
  /** every note below, answers to answers too */
  replies: ShallowRef<Note[]>
  directReplies: Readonly<ShallowRef<Note[]>>
  /** asks for the note itself again, too; rejects at the first step that fails */
  refresh: () => Promise<void>
}

/** Loads what stands above and below a note. */
export function useNoteThread({ note, shown }: NoteView): NoteThread {
  const conversation = shallowRef<Note[]>([])
  const replies = shallowRef<Note[]>([])
  const directReplies = computed(() => replies.value.filter(({ replyId, renoteId }) =>
    replyId === shown.value.id || renoteId === shown.value.id))

  async function loadReplies() {
    replies.value = await apiRequest('notes/children', { noteId: shown.value.id, limit: 30, depth: 6 })
  }

  async function loadConversation() {
    const { replyId } = shown.value
    if (replyId)
      conversation.value = (await apiRequest('notes/conversation', { noteId: replyId })).reverse()
  }

  async function refresh() {
    note.value = await apiRequest('notes/show', { noteId: note.value.id })
    await loadReplies()
    await loadConversation()
  }

  const report = (error: unknown) => console.error('A part of the thread could not be loaded:', error)
  loadReplies().catch(report)
  loadConversation().catch(report)

  return { conversation, replies, directReplies, refresh }
}
