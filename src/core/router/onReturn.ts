import { onActivated, onDeactivated, onScopeDispose } from 'vue'
import { onNews } from '../events'
import { appStream } from '../stream/appStream'
import { usePageShown } from './pageMetadata'

/** Calls back when a page is shown again that has waited in the page cache. */
export function onReturn(callback: () => void): void {
  let wasAway = false
  onDeactivated(() => wasAway = true)
  onActivated(() => {
    if (wasAway)
      callback()
    wasAway = false
  })
}

/**
 * Calls back when what a page shows may have changed without a word: as somebody comes back to it, after an answer that was
 * lost, and after a lost connection.
 */
export function onDoubt(look: () => unknown): void {
  const isShown = usePageShown()
  // What lies in the page cache can wait.
  const lookNow = () => void (isShown.value && look())
  onReturn(look)
  onNews('answerLost', lookNow)
  appStream.on('_reconnected_', lookNow)
  onScopeDispose(() => void appStream.off('_reconnected_', lookNow))
}
