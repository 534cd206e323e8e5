import type { ComputedRef, Ref } from 'vue'
import type { Note } from '@/core/api/records/note'
import { computed, ref, shallowRef, watch } from 'vue'
import { withoutContent } from './noteUpdates'
import { useNoteCapture } from './useNoteCapture'

/** A note inside another view, as it is now: its poll counts votes, and a deleted one leaves an empty place. */
export function useInnerNote(given: () => Note, rootEl: Readonly<Ref<HTMLElement | null>>): ComputedRef<Note> {
  const note = shallowRef(given())
  const isDeletedRef = ref(false)
  watch(given, newer => note.value = newer)
  useNoteCapture({ rootEl, note, isDeletedRef })
  return computed(() => isDeletedRef.value ? withoutContent(note.value) : note.value)
}
