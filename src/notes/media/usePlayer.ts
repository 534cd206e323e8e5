import type Plyr from 'plyr'
import type { Ref } from 'vue'
import { watch } from 'vue'
import { whenNear } from '@/core/input/elementObservers'

/**
 * Gives a video or audio element the app's player as it comes near the view, and only then lets it load:
 * all recordings of a timeline at once would keep everything else waiting.
 * Until the player's code is there, the browser's own controls serve.
 */
export function usePlayer(target: Readonly<Ref<HTMLMediaElement | null>>, preload: 'auto' | 'metadata', options: () => Plyr.Options): void {
  watch(target, (element, _, onCleanup) => {
    if (!element)
      return
    let isGone = false
    let player: Plyr | undefined
    const stopWaiting = whenNear(element, async () => {
      element.preload = preload
      const { createPlayer } = await import('./player')
      if (!isGone)
        player = createPlayer(element, options())
    })
    onCleanup(() => {
      isGone = true
      stopWaiting()
      player?.destroy()
    })
  }, { flush: 'post' })
}
