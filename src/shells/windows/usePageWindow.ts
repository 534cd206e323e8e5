import { provide, ref } from 'vue'
import { instanceUrl } from '@/core/instance/address'
import { useShownPageMetadata } from '@/core/router/pageMetadata'
import { Router } from '@/core/router/Router'
import { routes } from '@/core/router/routes'
import { copyTextToClipboard } from '@/core/text/clipboard'
import { popout } from './popout'

/** A window that shows pages of its own: links inside it leave the main page where it is. */
export function usePageWindow(initialPath: string, element: () => HTMLElement | null | undefined, close: () => void) {
  const router = new Router(routes, initialPath)
  provide('router', router)
  provide('shouldOmitHeaderTitle', true)
  provide('shouldHeaderThin', true)
  provide('CURRENT_STICKY_TOP', ref(0))

  const path = () => router.getCurrentPath()
  const address = () => instanceUrl + path()

  return {
    router,
    metadata: useShownPageMetadata(),
    popOut() {
      popout(path(), element())
      close()
    },
    openInNewTab() {
      window.open(address(), '_blank', 'noopener')
      close()
    },
    copyLink: () => void copyTextToClipboard(address()),
  }
}
