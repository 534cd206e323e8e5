import { i18n } from '@/locales/i18n'
import { allFinished, reloadApp } from '../client'
import { askConfirm } from '../popups/dialogs'
import { $store } from '../stores/preferences'
import { appStream } from '../stream/appStream'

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
    if (behavior === 'reload') {
      isReacting = true
      // In a tunnel the browser would have nothing to show in place of the page.
      await new Promise<void>(resolve => appStream.once('_connected_', resolve))
      await allFinished()
      location.reload()
    }
    else if (behavior === 'dialog') {
      isReacting = true
      const { canceled } = await askConfirm({
        type: 'warning',
        title: i18n.ts.disconnectedFromServer,
        text: i18n.ts.reloadConfirm,
      })
      isReacting = false
      if (!canceled)
        reloadApp()
    }
  })
}
