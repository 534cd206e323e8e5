import { allFinished, reloadApp } from '@/core/client'
import { askToLose } from '@/core/popups/mayLose'
import { hasLayers } from '@/core/router/layers'
import { pageScrollTop } from '@/core/router/pageScroll'
import { readStored, writeStored } from '@/core/storage'
import { $store } from '@/core/stores/preferences'
import { appStream } from '@/core/stream/appStream'
import { hasUnsaved } from '@/core/unsaved'
import { i18n } from '@/locales/i18n'

const tenMinutes = 10 * 60 * 1000

/** Does what the preference says when the stream is lost. "quiet" is the layouts' business. */
export function followLostConnections(): void {
  let isLeaving = false
  let isReacting = false
  // Some browsers close the socket before they leave the page: reloading would call the reader back.
  window.addEventListener('beforeunload', () => {
    isLeaving = true
    setTimeout(() => isLeaving = false, 5000)
  })

  appStream.on('_disconnected_', async () => {
    const behavior = $store.state.serverDisconnectedBehavior
    if (isLeaving || isReacting)
      return
    // Whatever keeps cutting the connection would reload the page without end.
    if (behavior === 'reload' && Date.now() - Number(readStored('lastReload') ?? 0) > tenMinutes) {
      isReacting = true
      // In a tunnel the browser would have nothing to show in place of the page.
      await new Promise<void>(resolve => appStream.once('_connected_', resolve))
      do
        await Promise.all([allFinished(), new Promise(resolve => setTimeout(resolve, 500))])
      while (!isFreeToReload())
      writeStored('lastReload', Date.now().toString())
      location.reload()
    }
    else if (behavior === 'dialog') {
      isReacting = true
      const mayReload = await askToLose({
        type: 'warning',
        title: i18n.ts.disconnectedFromServer,
        text: i18n.ts.reloadConfirm,
      })
      isReacting = false
      if (mayReload)
        reloadApp()
    }
  })
}

/** Lists catch up by themselves: a reload isn't worth a word or a window of anybody, nor that they stop reading. */
function isFreeToReload(): boolean {
  return !hasUnsaved() && !hasLayers() && !document.querySelector('[role="dialog"], input:focus, textarea:focus')
    && !pageScrollTop() && ![...document.querySelectorAll('body *')].some(({ scrollTop }) => scrollTop)
}
