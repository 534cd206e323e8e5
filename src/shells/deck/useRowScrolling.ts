import type { ShallowRef } from 'vue'
import { nextTick, onMounted, watch } from 'vue'
import { mainRouter } from '@/core/router/mainRouter'
import { setPageRow } from '@/core/router/pageScroll'
import { getScrollContainer } from '@/core/router/scroll'

/** Where the row of columns stands, and what is read in them. `order` changes when columns come, go or move. */
export function useRowScrolling(row: Readonly<ShallowRef<HTMLElement | null>>, order: () => string) {
  // What moves within the document forgets how far it was scrolled.
  watch(order, async () => {
    const scrolled = [...row.value!.querySelectorAll('.column > .body')].map(body => [body, body.scrollTop] as const)
    await nextTick()
    for (const [body, top] of scrolled) {
      if (body.scrollTop !== top)
        body.scrollTop = top
    }
  })

  // Whoever goes to a page wants to see it, and on a narrow screen its column may be far away.
  const pageColumn = () => row.value!.querySelector('.column:has(> main)')
  const show = (column: Element | null) => column?.scrollIntoView({ inline: 'nearest', block: 'nearest', behavior: 'smooth' })
  mainRouter.on('push', async () => {
    await nextTick()
    show(pageColumn())
  })
  // Without a page, home is where the row begins.
  mainRouter.on('same', () => show(pageColumn() ?? row.value!.querySelector('.column')))

  async function showEnd(): Promise<void> {
    await nextTick()
    row.value!.scroll({ left: row.value!.scrollWidth, behavior: 'smooth' })
  }

  /** Where the wheel has nothing to move up or down, also on the status bars above, it moves the row. */
  function onWheel({ deltaX, deltaY, ctrlKey, target }: WheelEvent): void {
    if (!deltaX && !ctrlKey && !getScrollContainer(target as HTMLElement))
      row.value!.scrollLeft += deltaY
  }

  onMounted(() => {
    setPageRow(row.value!)
    row.value!.parentElement!.addEventListener('wheel', onWheel, { passive: true })
  })

  return { showEnd }
}
