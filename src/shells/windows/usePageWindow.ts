import type { MenuItem } from '@/core/popups/menuItem'
import { computed, provide, ref } from 'vue'
import { clientUrl } from '@/core/instance/address'
import { mainRouter } from '@/core/router/mainRouter'
import { useShownPageMetadata } from '@/core/router/pageMetadata'
import { Router } from '@/core/router/Router'
import { routerKey } from '@/core/router/useRouter'
import { copyTextToClipboard } from '@/core/text/clipboard'
import { i18n } from '@/locales/i18n'
import { useCarefulLeave } from '@/ui/overlays/useCarefulLeave'
import { shouldHeaderThinKey, shouldOmitHeaderTitleKey, stickyTopKey } from '@/ui/surroundings'
import { popout } from './popout'

/** A window that shows pages of its own: links inside it leave the main page where it is. */
export function usePageWindow(
  initialPath: string,
  element: () => HTMLElement | null | undefined,
  close: () => void,
  flag?: 'forcePage',
) {
  const router = new Router(mainRouter.routes, initialPath)
  provide(routerKey, router)
  provide(shouldOmitHeaderTitleKey, true)
  provide(shouldHeaderThinKey, true)
  provide(stickyTopKey, ref(0))

  const path = () => router.getCurrentPath()
  const address = () => clientUrl + path()

  const visited = ref([{ path: path(), key: router.getCurrentKey() }])
  router.on('push', ({ path, key }) => visited.value.push({ path, key }))
  // A page may give way to another one, such as the editor of something new to that of what has been made.
  router.on('replace', place => visited.value.splice(-1, 1, place))
  const canGoBack = computed(() => visited.value.length > 1)
  function back(): void {
    visited.value.pop()
    const { path, key } = visited.value.at(-1)!
    router.replace(path, key)
  }

  const { leave } = useCarefulLeave()
  /** The page is loaded anew there. */
  const moveTo = (open: () => void) => () => void leave(() => {
    open()
    close()
  })
  const showInPage = moveTo(() => mainRouter.push(path(), flag))
  const popOut = moveTo(() => popout(path(), element()))
  const openInNewTab = moveTo(() => window.open(address(), '_blank', 'noopener'))

  /** other places for the page */
  const placeMenu: MenuItem[] = [
    { icon: 'ph-arrows-out-simple-bold ph-lg', text: i18n.ts.showInPage, action: showInPage },
    { icon: 'ph-arrow-square-out-bold ph-lg', text: i18n.ts.popout, action: popOut },
  ]
  const linkMenu: MenuItem[] = [
    { icon: 'ph-arrow-square-out-bold ph-lg', text: i18n.ts.openInNewTab, action: openInNewTab },
    { icon: 'ph-link-simple-bold ph-lg', text: i18n.ts.copyLink, action: () => copyTextToClipboard(address()) },
  ]

  return { router, metadata: useShownPageMetadata(), canGoBack, back, showInPage, placeMenu, linkMenu }
}
