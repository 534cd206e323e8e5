import type Plyr from 'plyr'
import type { Ref } from 'vue'
import { watch } from 'vue'

/** Gives a video or audio element the app's player. Until its code is there, the browser's own controls serve. */
export function usePlayer(target: Readonly<Ref<HTMLMediaElement | null>>, options: Plyr.Options): void {
  watch(target, async (element, _, onCleanup) => {
    if (!element)
      return
    let isGone = false
    let player: Plyr | undefined
    onCleanup(() => {
      isGone = true
      player?.destroy()
    })
    const { createPlayer } = await import('./player')
    if (!isGone)
      player = createPlayer(element, options)
  }, { flush: 'post' })
}
