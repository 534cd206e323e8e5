import { isStillSignedIn } from '@/core/account/account'
import { allFinished, reloadApp } from '@/core/client'
import { askToLose } from '@/core/popups/mayLose'
import { readStored, writeStored } from '@/core/storage'
import { $store } from '@/core/stores/preferences'
import { appStream, staysLost } from '@/core/stream/appStream'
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

  /** Lists catch up by themselves: a reload isn't worth anything that people have done here, nor another account. */
  const isFreeToReload = () => !isLeaving && isStillSignedIn() && !navigator.userActivation.hasBeenActive
    && ![...document.querySelectorAll('*')].some(({ scrollTop }) => scrollTop)

  appStream.on('_disconnected_', async () => {
    const behavior = $store.state.serverDisconnectedBehavior
    if (isReacting)
      return
    isReacting = true
    // Whatever keeps cutting the connection would reload the page without end.
    if (behavior === 'reload' && Date.now() - Number(readStored('lastReload') ?? 0) > tenMinutes) {
      // In a tunnel the browser would have nothing to show in place of the page.
      await new Promise<void>(resolve => appStream.once('_connected_', resolve))
      await allFinished()
      if (isFreeToReload()) {
        writeStored('lastReload', Date.now().toString())
        location.reload()
      }
    }
    else if (behavior === 'dialog' && !isLeaving && await staysLost() && isStillSignedIn()) {
      const mayReload = await askToLose({
        type: 'warning',
        title: i18n.ts.disconnectedFromServer,
        text: i18n.ts.reloadConfirm,
      })
      if (mayReload)
        reloadApp()
    }
    isReacting = false
  })
}
