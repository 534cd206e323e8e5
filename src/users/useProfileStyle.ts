import type { Ref } from 'vue'
import type { UserDetailed } from '@/core/api/records/user'
import type { Router } from '@/core/router/Router'
import { onUnmounted, watchEffect } from 'vue'
import { usePageShown } from '@/core/router/pageMetadata'
import { $store } from '@/core/stores/preferences'
import { addScopedStyle } from './scopedStyle'

/** Dresses what is the shown person's own within `scope` in their style sheet, while their page is in front. */
export function useProfileStyle(user: Readonly<Ref<UserDetailed | undefined>>, scope: string, router: Router): void {
  const isShown = usePageShown()
  let element: HTMLStyleElement | undefined

  // At once, so that no other person's page is ever drawn in it.
  watchEffect(() => {
    const { id, profileCss } = user.value ?? {}
    const isAtUser = router.currentRoute.value.path.startsWith('/@')
    remove()
    if (!profileCss || !isShown.value || !isAtUser || !$store.reactiveState.renderProfileCSS.value)
      return
    element = addScopedStyle(profileCss, scope, id!)
    element.dataset.userCss = id
  }, { flush: 'sync' })
  onUnmounted(remove)

  function remove() {
    element?.remove()
    element = undefined
  }
}
