import type { EffectScope } from 'vue'
import type { Note } from '@/core/api/records/note'
import type { PagedList } from '@/ui/lists/pagination'
import { effectScope, onScopeDispose, ref, watch } from 'vue'
import { useLiveNote } from '@/notes/card/live/useLiveNote'

/** Notes that wait for the reader to come back to the top change too, and must not be found as they once were. */
export function useHeldNotes(list: () => PagedList<Note> | null | undefined): void {
  const followed = new Map<string, EffectScope>()

  function follow(held: Note) {
    const scope = effectScope(true)
    followed.set(held.id, scope)
    scope.run(() => {
      const { note, isDeleted } = useLiveNote(held, ref(null))
      watch(note, current => list()?.updateItem(held.id, () => current), { flush: 'sync' })
      watch(isDeleted, () => list()?.removeItem(({ id }) => id === held.id), { flush: 'sync' })
    })
  }

  function followHeld(held: readonly Note[]) {
    // On a busy day most of those that came will never be shown.
    for (const [id, scope] of followed) {
      if (!held.some(note => note.id === id)) {
        scope.stop()
        followed.delete(id)
      }
    }
    held.filter(({ id }) => !followed.has(id)).forEach(follow)
  }

  watch(() => list()?.queue ?? [], followHeld, { flush: 'sync' })
  onScopeDispose(() => followHeld([]))
}
