import type { Ref, ShallowRef } from 'vue'
import type { Note } from '@/core/api/records/note'
import { computed, ref, shallowRef } from 'vue'
import { isPureRenote, shownNote, withShownNote } from '../noteRecord'
import { useNoteCapture } from './useNoteCapture'

export interface LiveNote {
  /** the note as it was handed over: for an echo, the echo */
  note: ShallowRef<Note>
  /** the note that is read, reacted to and kept live */
  shown: Ref<Note>
  isDeleted: Ref<boolean>
}

/** A note with all that happens to it from now on. */
export function useLiveNote(given: Note, rootEl: Readonly<Ref<HTMLElement | null>>): LiveNote {
  const note = shallowRef(given)
  // Only what holds another note can be an echo of it.
  const shown: Ref<Note> = given.renote
    ? computed({
        get: () => shownNote(note.value),
        set: value => note.value = withShownNote(note.value, value),
      })
    : note
  const isDeleted = ref(false)
  useNoteCapture({ rootEl, note: shown, isDeletedRef: isDeleted })
  // An echo can be taken back while the note that it shows stays.
  if (isPureRenote(given))
    useNoteCapture({ rootEl, note, isDeletedRef: isDeleted })
  return { note, shown, isDeleted }
}
