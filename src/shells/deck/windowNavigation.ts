import { computed, watch } from 'vue'
import { mainRouter } from '@/core/router/mainRouter'
import { openPageWindow } from '@/core/router/pageWindows'
import { deckStore } from '@/settings/deckStore'
import { deck, deckStatus } from './profile'

const hasMainColumn = computed(() => deck.value.columns.some(({ type }) => type === 'main'))

/** Pages come up in windows if people want that, or where no column shows them. */
export function openPagesInWindows(onOpen: () => void): void {
  mainRouter.navHook = (path, flag) => {
    if (hasMainColumn.value && (flag === 'forcePage' || !deckStore.state.navWindow))
      return false
    openPageWindow(path)
    onOpen()
    return true
  }

  // Whoever followed a link or a message to get here wants to see the page.
  const path = mainRouter.getCurrentPath()
  if (path === '/')
    return
  const stop = watch([deckStatus, hasMainColumn], ([status, hasMainColumn]) => {
    // A main column may still come, unless the device knows the deck already.
    if (status === 'loading' && (hasMainColumn || !deck.value.columns.length))
      return
    queueMicrotask(() => stop())
    if (hasMainColumn)
      return
    openPageWindow(path)
    // The same link must lead there again once the window is closed.
    mainRouter.replace('/')
  }, { immediate: true })
}
