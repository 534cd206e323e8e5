import type { Ref } from 'vue'
import type { ListView } from './usePagedList'
import { nextTick, onActivated, onDeactivated } from 'vue'
import { lastPageScrollTop } from '@/core/router/pageScroll'
import { getScrollContainer, isTopVisible, onScrollTop } from '@/core/router/scroll'

function isAtBottom(element: HTMLElement): boolean {
  const container = getScrollContainer(element)
  return !!container && container.scrollTop + container.clientHeight > container.scrollHeight - 32
}

/** Where in a list somebody reads, by what stands on the screen. */
export function useReaderView(root: Readonly<Ref<HTMLElement | null>>, isReversed: boolean): Pick<ListView, 'showsNewest' | 'whenNewestShows' | 'addOlder'> {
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

  /** Older items come in above what is being read, which must not move. */
  async function addOlder(add: () => void) {
    const container = isReversed && root.value && (getScrollContainer(root.value) ?? document.scrollingElement)
    if (!container)
      return add()
    const fromBottom = container.scrollHeight - container.scrollTop
    add()
    await nextTick()
    container.scrollTop = container.scrollHeight - fromBottom
  }

  return {
    showsNewest,
    whenNewestShows: callback => root.value?.isConnected ? onScrollTop(root.value, callback) : () => {},
    addOlder,
  }
}
