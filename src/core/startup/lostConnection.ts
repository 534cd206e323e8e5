import { i18n } from '@/locales/i18n'
import { askConfirm } from '../popups/dialogs'
import { $store } from '../stores/preferences'
import { appStream } from '../stream/appStream'

/** Does what the preference says when the stream is lost. "quiet" is the layouts' business. */
export function followLostConnections(): void {
  let isLeaving = false
  let isAsking = false
  // Some browsers close the socket before they leave the page: reloading would call the reader back.
  window.addEventListener('beforeunload', () => {
    isLeaving = true
    setTimeout(() => isLeaving = false, 5000)
  })

  appStream.on('_disconnected_', async () => {
    const behavior = $store.state.serverDisconnectedBehavior
    if (isLeaving || isAsking)
      return
    if (behavior === 'reload') {
      location.reload()
    }
    else if (behavior === 'dialog') {
      isAsking = true
      const { canceled } = await askConfirm({
        type: 'warning',
        title: i18n.ts.disconnectedFromServer,
        text: i18n.ts.reloadConfirm,
      })
      isAsking = false
      if (!canceled)
        location.reload()
    }
  })
}
