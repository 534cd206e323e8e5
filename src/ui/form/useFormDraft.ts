import type { TakenDraft } from '@/core/DraftShelf'
import { inject, onScopeDispose, watch } from 'vue'
import { DraftShelf } from '@/core/DraftShelf'
import { LateSaver } from '@/core/LateSaver'
import { useUnsaved } from '@/core/unsaved'
import { pageIdentityKey } from '../surroundings'

const drafts = new DraftShelf<object>('formDrafts')

/**
 * Keeps on this device what somebody has changed in a form and not saved, for when the page goes. `form` tells the
 * forms of a page apart. Gives the function that takes up what was left unfinished, for when the form has its values.
 */
export function useFormDraft<Changes extends object>(form: string, { changes, restore }: {
  /** what the server doesn't have; nothing when it has all */
  changes: () => Changes | undefined
  restore: (changes: Changes) => void
}): () => Promise<void> {
  const purpose = encodeURIComponent(`${inject(pageIdentityKey, '')} ${form}`)
  let draft: TakenDraft<object> | undefined
  const saver = new LateSaver(() => void save())

  /** Tells whether it will be there again after a reload. */
  function save(): boolean {
    const changed = changes()
    if (changed)
      return !!draft && drafts.write(draft.key, changed)
    if (draft)
      drafts.delete(draft.key)
    return true
  }

  watch(() => JSON.stringify(changes()), () => saver.schedule())

  let isGone = false
  function letGo() {
    draft?.letGo()
    draft = undefined
  }
  onScopeDispose(() => {
    isGone = true
    // Also when the last change has just been made, such as by saving.
    saver.schedule()
    saver.stop()
    letGo()
  })

  useUnsaved({
    isUnsaved: () => !!changes(),
    keep: save,
    discard() {
      if (draft)
        drafts.delete(draft.key)
      letGo()
    },
  })

  return async () => {
    if (draft)
      return
    draft = await drafts.open(purpose)
    if (isGone)
      letGo()
    else if (draft.content)
      restore(draft.content as Changes)
  }
}
