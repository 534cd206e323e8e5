import type { Ref, ShallowRef, VNode } from 'vue'
import type { ItemGroup } from './groupRows'
import { watch } from 'vue'
import { onResize } from '@/core/input/elementObservers'
import { $store } from '@/core/stores/preferences'

const timing = { duration: 700, easing: 'cubic-bezier(0.23, 1, 0.32, 1)' }

/** What has happened to the rows since the last frame. */
interface RowChange {
  /** the upper edges of those that may have moved, as they were */
  places: Map<unknown, number>
  entered: Set<unknown>
}

/**
 * Lets the rows of a list slide to their new places, and new ones fade in from the side they come from.
 * Only rows in view are measured, so a long list costs no more than a short one.
 */
export function animateRows(list: Readonly<ShallowRef<HTMLElement | null>>, groups: Ref<readonly ItemGroup<unknown>[]>, direction: () => 'up' | 'down') {
  let change: RowChange | undefined

  watch(groups, (groups, before) => {
    if (!$store.state.animation || !list.value?.isConnected)
      return
    change ??= awaitLayout(list.value)
    // A further page below leaves all rows where they are.
    const mayMove = before.some((group, index) => group !== groups[index])
    if (mayMove && !change.places.size)
      change.places = new Map(rowsInView(list.value))
  })

  /** The browser makes the layout once for each frame: whoever asks for it earlier makes it do that twice. */
  function awaitLayout(list: HTMLElement): RowChange {
    const stop = onResize(list, () => {
      stop()
      move(rowsInView(list), change!)
      change = undefined
    })
    return { places: new Map(), entered: new Set() }
  }

  function move(rows: [Element, number][], { places, entered }: RowChange) {
    for (const [row, top] of rows) {
      const place = places.get(row) ?? top
      if (entered.has(row))
        row.animate([{ opacity: 0, transform: `translateY(${direction() === 'down' ? -64 : 64}px)` }, {}], timing)
      else if (Math.abs(place - top) >= 1)
        row.animate([{ transform: `translateY(${place - top}px)` }, {}], timing)
    }
  }

  return {
    rowMounted: ({ el }: VNode) => void change?.entered.add(el),
  }
}

/** The rows on the screen with their upper edges. Their groups are found by halving, since they lie one under the other. */
function rowsInView(list: Element): [Element, number][] {
  const groups = list.children
  let low = 0
  let high = groups.length
  while (low < high) {
    const middle = (low + high) >> 1
    if (groups[middle]!.getBoundingClientRect().bottom <= 0)
      low = middle + 1
    else
      high = middle
  }
  const rows: [Element, number][] = []
  for (let index = low; index < groups.length; index++) {
    for (const row of groups[index]!.children) {
      const { top, bottom } = row.getBoundingClientRect()
      if (top >= window.innerHeight)
        return rows
      if (bottom > 0)
        rows.push([row, top])
    }
  }
  return rows
}
