import type { ItemOf, PagedEndpoint, PaginationOptions } from './pagination'
import type { ListItems } from './useListItems'
import { ref } from 'vue'
import { uniqueBy } from '@/core/lists'
import { useRuns } from '@/core/useRuns'
import { inOrder, isAmong, itemKey } from './pagination'
import { placeBehind, requestPage } from './requestPage'

/** The pages after the first: whether there are more, and where the next one begins. */
export function useFurtherPages<E extends PagedEndpoint>(options: PaginationOptions<E>, { items, isReady, addAbove }: {
  items: ListItems<ItemOf<E>>
  isReady: () => boolean
  addAbove: (add: () => void) => void
}) {
  const runs = useRuns()
  const hasMore = ref(false)
  const loadingMore = ref(false)
  const moreFailed = ref(false)
  const backed = ref(false)
  /** How many items the server has handed out. */
  let received = 0

  async function loadMore(): Promise<void> {
    if (!hasMore.value || !isReady() || loadingMore.value || !items.shown.length)
      return
    const isLate = runs.join()
    loadingMore.value = true
    moreFailed.value = false
    backed.value ||= !options.reversed
    try {
      const { page, more } = await requestPage(options, placeBehind(options, inOrder(options, items.shown), received))
      if (isLate())
        return
      const isHere = isAmong(items.all)
      const fresh = uniqueBy(page, itemKey).filter(item => !isHere(item))
      if (options.reversed)
        addAbove(() => items.set([...fresh.toReversed(), ...items.all]))
      else
        items.set([...items.all, ...fresh])
      hasMore.value = more
      // Without anything new the next answer would be the same: it isn't asked for without end.
      moreFailed.value = more && !fresh.length
      received += page.length
    }
    catch (error) {
      if (isLate())
        return
      console.warn(error)
      moreFailed.value = true
    }
    loadingMore.value = false
  }

  return {
    hasMore,
    loadingMore,
    moreFailed,
    backed,
    loadMore,
    /** The list begins anew: forgets a page that is under way, or that failed. */
    beginRun() {
      loadingMore.value = false
      moreFailed.value = false
      return runs.begin()
    },
    /** The list holds that many of the server's first items. */
    beginAfter(count: number, more: boolean) {
      received = count
      hasMore.value = more
    },
    /** That many items are dropped at the end, and come back with the next page. */
    letGo(count: number) {
      received = Math.max(received - count, 0)
      hasMore.value = true
    },
    /** An item is gone, from the server's list as well. */
    forgetOne() {
      received = Math.max(received - 1, 0)
    },
  }
}
