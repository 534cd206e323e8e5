import { getCurrentInstance } from 'vue'
import { mayLose } from '@/core/popups/mayLose'
import { hasUnsaved, silenceFields } from '@/core/unsaved'

/** For a window or dialog that people close: they are asked first when something was typed in it. */
export function useCarefulLeave() {
  const dialog = getCurrentInstance()!
  let isAsking = false

  /** Tells whether it happens at once. */
  function leave(close: () => void): boolean {
    if (!hasUnsaved(dialog)) {
      close()
      return true
    }
    if (!isAsking) {
      isAsking = true
      mayLose(dialog).then(mayClose => mayClose && close()).finally(() => isAsking = false)
    }
    return false
  }

  return {
    leave,
    /** For a dialog that fades away: whoever asked for what was typed has it. */
    letGo: () => silenceFields(dialog),
    /** Escape in a field leaves the field first. */
    escape(close: () => void): void {
      const field = document.activeElement
      if (field?.matches('input, textarea') && hasUnsaved(dialog))
        field.parentElement!.closest<HTMLElement>('[tabindex="-1"]')?.focus({ preventScroll: true })
      else
        leave(close)
    },
  }
}
