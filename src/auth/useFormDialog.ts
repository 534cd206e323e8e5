import type { ShallowRef } from 'vue'
import type { Credential } from '@/core/api/endpoints/account'

interface Emit {
  (event: 'done', reply: Credential): void
  /** closed without a sign-in, in whatever way */
  (event: 'cancelled'): void
  (event: 'closed'): void
}

/** What the windows around forms have in common that end with a sign-in. */
export function useFormDialog(window: Readonly<ShallowRef<{ close: () => void } | null>>, emit: Emit) {
  const close = () => window.value?.close()
  let isDone = false

  function finish(reply: Credential) {
    isDone = true
    // Nothing in it is unsaved any more: whoever hears of the account may reload the page.
    close()
    emit('done', reply)
  }

  function onClosed() {
    if (!isDone)
      emit('cancelled')
    emit('closed')
  }

  return { close, finish, onClosed }
}
