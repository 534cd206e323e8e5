import type { EffectScope } from 'vue'
import type { Note } from '@/core/api/records/note'
import type { PagedList } from '@/ui/lists/pagination'
import { effectScope, onScopeDispose, ref, watch } from 'vue'
import { useLiveNote } from '@/notes/card/useLiveNote'

/** Notes that wait for the reader to come back to the top change too, and must not be found as they once were. */
export function useHeldNotes(list: () => PagedList<Note> | null | undefined) {
  let scope: EffectScope | undefined

  function follow(held: Note) {
    scope ??= effectScope(true)
    scope.run(() => {
      const { note, isDeleted } = useLiveNote(held, ref(null))
      watch(note, current => list()?.updateItem(held.id, () => current), { flush: 'sync' })
      watch(isDeleted, () => list()?.removeItem(({ id }) => id === held.id), { flush: 'sync' })
    })
  }

  function release() {
    scope?.stop()
    scope = undefined
  }

  onScopeDispose(release)
  return { follow, release }
}
