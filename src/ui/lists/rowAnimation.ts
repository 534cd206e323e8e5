import type { ShallowRef } from 'vue'
import { onBeforeUpdate, onMounted, onUpdated } from 'vue'

const timing = { duration: 700, easing: 'cubic-bezier(0.23, 1, 0.32, 1)' }

/**
 * Lets the rows of a list slide to their new places, and new ones fade in from the side they come from.
 * Only rows in view are measured, so a long list costs no more than a short one.
 */
export function animateRows(list: Readonly<ShallowRef<HTMLElement | null>>, options: {
  enabled: () => boolean
  from: () => 'above' | 'below'
}): void {
  const known = new WeakSet<Element>()
  const places = new Map<Element, number>()

  function learnRows() {
    for (const row of list.value?.children ?? [])
      known.add(row)
  }

  onMounted(learnRows)

  onBeforeUpdate(() => {
    places.clear()
    if (options.enabled() && list.value) {
      for (const [row, top] of rowsInView(list.value))
        places.set(row, top)
    }
  })

  onUpdated(() => {
    if (options.enabled() && list.value && places.size) {
      for (const [row, top] of rowsInView(list.value)) {
        const place = places.get(row)
        if (!known.has(row))
          row.animate([{ opacity: 0, transform: `translateY(${options.from() === 'above' ? -64 : 64}px)` }, {}], timing)
        else if (place !== undefined && Math.abs(place - top) >= 1)
          row.animate([{ transform: `translateY(${place - top}px)` }, {}], timing)
      }
    }
    learnRows()
  })
}

/** The children that are on the screen, with their upper edges: found by halving, since they lie one under the other. */
function rowsInView(list: Element): [Element, number][] {
  const { children } = list
  let low = 0
  let high = children.length
  while (low < high) {
    const middle = (low + high) >> 1
    if (children[middle].getBoundingClientRect().bottom <= 0)
      low = middle + 1
    else
      high = middle
  }
  const rows: [Element, number][] = []
  for (let index = low; index < children.length; index++) {
    const { top } = children[index].getBoundingClientRect()
    if (top >= window.innerHeight)
      break
    rows.push([children[index], top])
  }
  return rows
}
