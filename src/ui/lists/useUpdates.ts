import type { Ref } from 'vue'
import type { ItemOf, PagedEndpoint, PaginationOptions } from './pagination'
import type { FurtherPages } from './useFurtherPages'
import type { ListItems, ReaderView } from './useListItems'
import { shallowRef } from 'vue'
import { afterNextFrame } from '@/core/nextFrame'
import { useRuns } from '@/core/useRuns'
import { mergeItems, newerThan } from './mergeItems'
import { isAmong, sizeOfFirstPage } from './pagination'
import { pageSize, placeAbove, placeBehind, requestPage } from './requestPage'

/** What the server has now where a list stands. */
interface Present<Item> {
  found: readonly Item[]
  more: boolean
  hasNewer?: boolean
  /** Nothing else is to stay. */
  isAlone?: boolean
}

/** How a list learns what has happened while it heard of nothing. */
export function useUpdates<E extends PagedEndpoint>(options: PaginationOptions<E>, { items, pages, status, view, loadFirst, startWith }: {
  items: ListItems<ItemOf<E>>
  pages: FurtherPages<E>
  status: Readonly<Ref<'loading' | 'failed' | 'ready'>>
  view: ReaderView
  loadFirst: () => Promise<void>
  startWith: (page: readonly ItemOf<E>[], more: boolean, live: readonly ItemOf<E>[]) => void
}) {
  type Item = ItemOf<E>

  const runs = useRuns()
  /** What is being asked for, until the server has answered. */
  const asked = shallowRef<{ isWhole: boolean, wasTop: boolean }>()

  /** Asks until the server has answered: for what is new on top, and if wanted for what has become of all the others. */
  async function ask(isWhole: boolean): Promise<void> {
    // What failed without a connection comes by itself once there is one.
    if (status.value === 'failed')
      return loadFirst()
    if (options.reversed)
      return
    // What was asked for before comes along with it.
    const mine = asked.value = { isWhole: isWhole || !!asked.value?.isWhole, wasTop: asked.value?.wasTop ?? items.above.value === 'nothing' }
    // The first page may be older than what this is about. It's asked for once that is there.
    if (status.value === 'loading')
      return
    const isLate = runs.begin()
    if (mine.wasTop && !isWhole)
      items.setAbove('unknown')
    // What is there already comes first.
    await afterNextFrame()
    for (let pause = 5000; !isLate(); pause *= 2) {
      const before = items.all
      try {
        const [present, live] = await items.hearDuring(requestPresent(before, mine))
        return isLate() ? undefined : take(before, present, live, mine.isWhole)
      }
      catch (error) {
        // A busy server refuses, too.
        console.warn(error)
        await new Promise(resolve => setTimeout(resolve, pause))
      }
    }
  }

  async function requestPresent(before: readonly Item[], { isWhole, wasTop }: { isWhole: boolean, wasTop: boolean }): Promise<Present<Item>> {
    const newest = await requestNewest(before, wasTop)
    return isWhole && !newest.isAlone ? requestRest(before, newest) : newest
  }

  /** What the server has above these, down to the first of them that it still has. */
  async function requestNewest(before: readonly Item[], wasTop: boolean): Promise<Present<Item>> {
    if (items.above.value !== 'more' || !view.isRead()) {
      const firstSize = sizeOfFirstPage(options)
      const size = Math.max(firstSize, Math.min(before.length, pageSize))
      const { page, more } = options.noPaging
        ? await requestPage(options, { limit: firstSize })
        : await requestPage(options, { limit: size + 1 }, size)
      if (page.some(isAmong(before)) || (options.offsetMode && before.length))
        return { found: page, more }
      // Else so much has come that there's a gap. Whoever reads at the top, or not at all, wants the newest.
      if (!more || !before.length || !view.isRead() || (wasTop && view.showsNewest()))
        return { found: page, more, isAlone: true }
    }
    // Anybody else wants what follows on what they read.
    const { page, more } = await requestPage(options, { limit: pageSize + 1, ...placeAbove(before) }, pageSize)
    return { found: page.toReversed(), more: true, hasNewer: more && !page.every(isAmong(before)) }
  }

  /** Goes on to the last of these that the server still has. */
  async function requestRest(before: readonly Item[], { found, more, hasNewer }: Present<Item>): Promise<Present<Item>> {
    const isKnown = isAmong(before)
    const isLast = isAmong(before.slice(-1))
    let isPast = false
    while (more && !isPast && !found.some(isLast)) {
      const next = await requestPage(options, { limit: pageSize + 1, ...placeBehind(options, found, found.length) }, pageSize)
      found = [...found, ...next.page]
      more = next.more
      isPast = !next.page.some(isKnown) && (!options.offsetMode || found.some(isKnown))
    }
    // Where some have gone, others move up.
    const end = Math.max(found.findLastIndex(isKnown) + 1, before.length, sizeOfFirstPage(options))
    return { found: found.slice(0, end), more: more || found.length > end, hasNewer }
  }

  function take(before: readonly Item[], { found, more, hasNewer, isAlone }: Present<Item>, live: readonly Item[], isWhole: boolean) {
    if (isAlone)
      return startWith(found, more, live)
    asked.value = undefined
    // Otherwise only what stands above the others is new.
    const part = isWhole ? found : found.slice(0, found.findIndex(isAmong(before)) + 1 || undefined)
    const merged = mergeItems(items.all, before, part, isWhole)
    // A further page may have come meanwhile.
    if (isWhole)
      pages.beginAfter(merged.length, items.all.at(-1) === before.at(-1) ? more : pages.hasMore.value)
    // Those couldn't go in as long as others were to come before them.
    const newer = hasNewer || items.above.value === 'nothing' ? [] : newerThan(merged, live)
    items.set([...newer, ...merged])
    items.setAbove(hasNewer ? 'more' : 'nothing')
  }

  return {
    asked,
    ask,
    /** The list begins anew: what was asked for the old one doesn't count. */
    forgetAsked() {
      runs.begin()
      asked.value = undefined
    },
  }
}
