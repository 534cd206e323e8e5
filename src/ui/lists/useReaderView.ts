import type { Ref } from 'vue'
import type { ReaderView } from './useListItems'
import { nextTick, onActivated, onDeactivated } from 'vue'
import { onResize } from '@/core/input/elementObservers'
import { afterNextFrame } from '@/core/nextFrame'
import { lastPageScrollTop } from '@/core/router/pageScroll'
import { heightInSight, rowsInSight } from '@/core/router/place'
import { getScrollContainer, isTopVisible, onScrollTop } from '@/core/router/scroll'

function isAtBottom(element: HTMLElement): boolean {
  const container = getScrollContainer(element)
  return !!container && container.scrollTop + container.clientHeight > container.scrollHeight - 32
}

/** Where in a list somebody reads, by what stands on the screen. */
export function useReaderView(root: Readonly<Ref<HTMLElement | null>>, isReversed: boolean): Omit<ReaderView, 'displayLimit'> {
  /** Set while the page lies in the page cache, where nothing can be measured: was the page at its very top? */
  let leftAtTop: boolean | undefined
  onDeactivated(() => leftAtTop = lastPageScrollTop() === 0)
  onActivated(() => leftAtTop = undefined)

  let topVisible: boolean | undefined

  function showsNewest(): boolean {
    if (leftAtTop !== undefined)
      return leftAtTop
    // Between its views the list isn't drawn yet: there is nobody to disturb.
    if (!root.value)
      return true
    if (!root.value.isConnected)
      return false
    // One look at the layout serves all live items of a frame.
    if (topVisible === undefined) {
      topVisible = isReversed ? isAtBottom(root.value) : isTopVisible(root.value)
      requestAnimationFrame(() => topVisible = undefined)
    }
    return topVisible
  }

  const findScroller = () => (getScrollContainer(root.value) ?? document.scrollingElement) as HTMLElement

  async function addAbove(add: () => void) {
    const scroller = findScroller()
    const row = root.value?.isConnected ? rowsInSight(scroller, root.value)[0] : undefined
    if (!row)
      return add()
    const heightAbove = () => scroller.scrollTop + row.getBoundingClientRect().top
    let before = heightAbove()
    const hold = () => {
      const now = row.isConnected ? heightAbove() : before
      // Whoever scrolls smoothly would be stopped by it.
      if (now !== before)
        scroller.scrollTop += now - before
      before = now
    }
    // Most browsers do so themselves, but not always: both together would go too far.
    scroller.style.overflowAnchor = 'none'
    // How high the new rows are shows when they are first drawn.
    const stop = onResize(root.value!, hold)
    add()
    await nextTick()
    hold()
    await afterNextFrame()
    stop()
    scroller.style.overflowAnchor = ''
  }

  return {
    showsNewest,
    whenNewestShows: callback => root.value?.isConnected ? onScrollTop(root.value, callback) : () => {},
    // In the page cache nothing can be measured: what was read there is still being read.
    isRead: () => (root.value?.getBoundingClientRect().top ?? 0) < heightInSight(findScroller(), 0.5),
    addAbove,
  }
}
