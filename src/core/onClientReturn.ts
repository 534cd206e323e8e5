import { onActivated, onDeactivated, onScopeDispose } from 'vue'

const waiting = new Set<() => void>()

// A view that tells of a failure may have to wait until another one has faded.
window.addEventListener('pageshow', ({ persisted }) => {
  if (persisted)
    setTimeout(() => [...waiting].forEach(tell => tell()), 300)
})

/**
 * Calls back when the browser's own Back has brought the whole client as it was left. Its requests have broken off then:
 * whoever shows that something has failed asks for it again.
 */
export function onClientReturn(callback: () => void): void {
  let isShown = true
  onActivated(() => isShown = true)
  onDeactivated(() => isShown = false)
  const tell = () => isShown && callback()
  waiting.add(tell)
  onScopeDispose(() => waiting.delete(tell))
}
