import type { Shelf } from '@/core/OpenDraft'
import { onScopeDispose, watch } from 'vue'
import { OpenDraft } from '@/core/OpenDraft'

/** Keeps what isn't saved, for when the component goes or the page does. `open` gives what was left unfinished. */
export function useDraft<Content extends object>(shelf: Shelf<Content>, purpose: string, changes: () => Content | undefined): Pick<OpenDraft<Content>, 'open' | 'save' | 'delete'> {
  const draft = new OpenDraft(shelf, purpose, changes)
  watch(() => JSON.stringify(changes()), () => draft.scheduleSave())

  let isGone = false
  onScopeDispose(() => {
    isGone = true
    // Also when the last change has just been made, such as by saving.
    draft.scheduleSave()
    draft.letGo()
    draft.stop()
  })

  return {
    async open() {
      const left = await draft.open()
      if (isGone)
        draft.letGo()
      return left
    },
    save: () => draft.save(),
    delete: () => draft.delete(),
  }
}
