import type { ItemOf, PagedEndpoint, PaginationOptions } from './pagination'
import type { ListItems } from './useListItems'
import { ref } from 'vue'
import { useRuns } from '@/core/useRuns'
import { inOrder } from './pagination'
import { pageSize, placeBehind, requestPage } from './requestPage'

/** The pages after the first: whether there are more, and where the next one begins. */
export function useFurtherPages<E extends PagedEndpoint>(options: PaginationOptions<E>, { items, isReady, addAbove }: {
  items: ListItems<ItemOf<E>>
  isReady: () => boolean
  addAbove: (add: () => void) => void
}) {
  const runs = useRuns()
  /** What has become of the next one. */
  const next = ref<'none' | 'there' | 'loading' | 'failed'>('none')
  const backed = ref(false)
  /** How many items the server has handed out that were here already. */
  let repeated = 0

  async function loadMore(): Promise<void> {
    if (next.value === 'none' || next.value === 'loading' || !isReady() || !items.shown.length)
      return
    const isLate = runs.join()
    next.value = 'loading'
    backed.value ||= !options.reversed
    try {
      const start = placeBehind(options, inOrder(options, items.shown), items.all.length + repeated)
      const answer = await requestPage(options, start, pageSize, () => items.all)
      if (isLate())
        return
      if (options.reversed)
        addAbove(() => items.set([...answer.page.toReversed(), ...items.all]))
      else
        items.set([...items.all, ...answer.page])
      repeated += answer.repeated
      // Without anything new the next answer would be the same: it isn't asked for without end.
      next.value = !answer.more ? 'none' : answer.page.length ? 'there' : 'failed'
    }
    catch (error) {
      if (isLate())
        return
      console.warn(error)
      next.value = 'failed'
    }
  }

  return {
    next,
    backed,
    loadMore,
    /** The list holds the server's first items: forgets a page that is under way, or that failed. */
    begin(more: boolean) {
      runs.begin()
      repeated = 0
      next.value = more ? 'there' : 'none'
    },
  }
}
