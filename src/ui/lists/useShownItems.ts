import type { ShallowRef } from 'vue'
import { onScopeDispose, shallowRef } from 'vue'

/** The items of a list, and those of them that stand on the screen already. */
export interface ShownItems<Item> {
  readonly items: readonly Item[]
  readonly drawn: Readonly<ShallowRef<readonly Item[]>>
  set: (items: readonly Item[]) => void
  /** Live items may come by the dozen: those of one frame cost one redraw. */
  setSoon: (items: readonly Item[]) => void
}

export function useShownItems<Item>(): ShownItems<Item> {
  let items: readonly Item[] = []
  const drawn = shallowRef<readonly Item[]>(items)
  let frame = 0

  function draw() {
    cancelAnimationFrame(frame)
    frame = 0
    drawn.value = items
  }

  onScopeDispose(() => cancelAnimationFrame(frame))

  return {
    get items() { return items },
    drawn,
    set(next) {
      items = next
      draw()
    },
    setSoon(next) {
      items = next
      frame ||= requestAnimationFrame(draw)
    },
  }
}
