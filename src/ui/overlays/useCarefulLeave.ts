import { hasUnsaved, useFieldsOfDialog } from '@/core/drafts/unsaved'
import { mayLose } from '@/core/popups/mayLose'

/** For a window or dialog that people close: they are asked first when something was typed in it. */
export function useCarefulLeave() {
  const owner = useFieldsOfDialog()
  let isAsking = false

  /** Tells whether it happens at once. */
  function leave(close: () => void): boolean {
    if (!hasUnsaved(owner.component)) {
      close()
      return true
    }
    if (!isAsking) {
      isAsking = true
      mayLose(owner.component).then(mayClose => mayClose && close()).finally(() => isAsking = false)
    }
    return false
  }

  return {
    leave,
    /** For a dialog that fades away: whoever asked for what was typed has it. */
    letGo: () => void (owner.asksForFields = false),
    /** Escape in a field leaves the field first. */
    escape(close: () => void): void {
      const field = document.activeElement
      if (field?.matches('input, textarea') && hasUnsaved(owner.component))
        field.parentElement!.closest<HTMLElement>('[tabindex="-1"]')?.focus({ preventScroll: true })
      else
        leave(close)
    },
  }
}
