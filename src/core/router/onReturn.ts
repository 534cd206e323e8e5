import { onActivated, onDeactivated } from 'vue'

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
