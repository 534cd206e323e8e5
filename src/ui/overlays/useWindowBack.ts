import { onBeforeUnmount } from 'vue'
import { isPhoneSized } from '@/core/input/deviceKind'
import { layOverPage } from '@/core/router/layers'
import { mainRouter } from '@/core/router/mainRouter'

/** On a phone a window covers the page, and Back means the topmost one: call `rise` when it comes up. */
export function useWindowBack(close: () => boolean): { rise: () => void, sink: () => void } {
  let release: (() => void) | undefined

  function sink(): void {
    release?.()
    release = undefined
  }

  function rise(): void {
    sink()
    if (isPhoneSized())
      release = layOverPage(close)
  }

  // The window stays above another page, too.
  const stay = () => release && rise()
  mainRouter.on('push', stay)
  onBeforeUnmount(() => {
    mainRouter.off('push', stay)
    sink()
  })
  return { rise, sink }
}
