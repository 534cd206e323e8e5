import type { ItemOf, PagedEndpoint, PaginationOptions } from './pagination'
import type { ShownItems } from './useShownItems'
import type { Runs } from '@/core/useRuns'
import { ref, unref } from 'vue'
import { uniqueBy } from '@/core/lists'
import { inOrder, itemKey, sizeOfFirstPage } from './pagination'
import { requestPage } from './requestPage'

const pageSize = 30

export type FurtherPages<E extends PagedEndpoint> = ReturnType<typeof useFurtherPages<E>>

/** The pages after the first: whether there are more, and where the next one begins. */
export function useFurtherPages<E extends PagedEndpoint>(options: PaginationOptions<E>, { shown, runs, isReady, addOlder }: {
  shown: ShownItems<ItemOf<E>>
  runs: Runs
  isReady: () => boolean
  /** Adds older items, which in a reversed list stand above what is being read. */
  addOlder: (add: () => void) => void
}) {
  type Item = ItemOf<E>

  const hasMore = ref(false)
  const loadingMore = ref(false)
  const moreFailed = ref(false)
  const backed = ref(false)

  /** How many items the server has handed out. */
  let received = 0
  /** Where the next page begins when that isn't the last item shown. */
  let continueAt: string | undefined

  /** The last item that stands in the order of time: the server puts others in where it likes. */
  const lastOrdinary = (page: readonly Item[]) =>
    page.findLast(item => !item._featuredId_ && !item._prId_) ?? page.at(-1)

  /** The shown item at the end where further pages go. */
  const furthest = () => lastOrdinary(inOrder(options, shown.items))

  /** Where the page behind an item begins, which is the last of `count`. */
  function placeBehind(id: string, count: number) {
    if (options.offsetMode)
      return { offset: count }
    const params = unref(options.params) as { sinceId?: string } | null | undefined
    return options.reversed && params?.sinceId ? { sinceId: id } : { untilId: id }
  }

  /** As many of the first items, as the server has them now. It may refuse to hand out more than a page at once. */
  async function requestAnew(count: number): Promise<Item[]> {
    const items: Item[] = []
    let isEnd = false
    while (!isEnd && items.length < count) {
      const limit = Math.min(count - items.length, Math.max(pageSize, sizeOfFirstPage(options)) + 1)
      const { page } = await requestPage(options, { limit, ...items.length ? placeBehind(lastOrdinary(items)!.id, items.length) : { offset: 0 } })
      items.push(...page)
      isEnd = page.length < limit
    }
    return items
  }

  async function loadMore(): Promise<void> {
    if (!hasMore.value || !isReady() || loadingMore.value || !shown.items.length)
      return
    const isLate = runs.join()
    loadingMore.value = true
    moreFailed.value = false
    backed.value ||= !options.reversed
    try {
      const { page, more } = await requestPage(options, { limit: pageSize + 1, ...placeBehind(continueAt ?? furthest()!.id, received) }, pageSize)
      if (isLate())
        return
      const known = new Set(shown.items.map(itemKey))
      const fresh = uniqueBy(page, itemKey).filter(item => !known.has(itemKey(item)))
      addOlder(() => shown.set(options.reversed ? [...fresh.reverse(), ...shown.items] : [...shown.items, ...fresh]))
      hasMore.value = more
      // Without anything new the next answer would be the same: it isn't asked for without end.
      moreFailed.value = !page.length
      received += page.length
      continueBehind(page)
    }
    catch (error) {
      if (isLate())
        return
      console.warn(error)
      moreFailed.value = true
    }
    loadingMore.value = false
  }

  /** The next page follows on these items. */
  function continueBehind(page: readonly Item[]) {
    const end = lastOrdinary(page)?.id
    continueAt = end === furthest()?.id ? undefined : end ?? continueAt
  }

  return {
    hasMore,
    loadingMore,
    moreFailed,
    backed,
    loadMore,
    requestAnew,
    continueBehind,
    /** Forgets a page that is under way, or that failed. */
    stop() {
      loadingMore.value = false
      moreFailed.value = false
    },
    /** The list holds that many of the server's first items. */
    beginAfter(count: number, more: boolean) {
      received = count
      continueAt = undefined
      hasMore.value = more
    },
    /** That many items are dropped at the end, and come back with the next page. */
    letGo(count: number) {
      received = Math.max(received - count, 0)
      continueAt = undefined
      hasMore.value = true
    },
    /** An item is gone, from the server's list as well. */
    forgetOne() {
      received = Math.max(received - 1, 0)
    },
  }
}
