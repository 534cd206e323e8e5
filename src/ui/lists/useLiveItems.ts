import type { Ref } from 'vue'
import type { ItemOf, PagedEndpoint, PaginationOptions } from './pagination'
import type { FurtherPages } from './useFurtherPages'
import type { ReaderView } from './useHeldBack'
import type { ShownItems } from './useShownItems'
import type { Runs } from '@/core/useRuns'
import { uniqueBy } from '@/core/lists'
import { afterNextFrame } from '@/core/nextFrame'
import { itemKey } from './pagination'
import { requestPage } from './requestPage'
import { useHeldBack } from './useHeldBack'

/** Items that come by themselves: they go in at the newest end, or wait there while somebody reads further down. */
export function useLiveItems<E extends PagedEndpoint>(options: PaginationOptions<E>, { shown, pages, runs, status, isBeginning, view, loadFirst }: {
  shown: ShownItems<ItemOf<E>>
  pages: FurtherPages<E>
  runs: Runs
  status: Readonly<Ref<'loading' | 'failed' | 'ready'>>
  /** whether a first page is under way */
  isBeginning: () => boolean
  view: ReaderView
  loadFirst: () => Promise<void>
}) {
  type Item = ItemOf<E>

  const { queue, hold, awaitNewest, clearQueue, removeQueued } = useHeldBack<Item>(view, takeHeldBack)
  /** those that came while the first page was under way */
  const early = new Set<string>()

  function prepend(item: Item) {
    const key = itemKey(item)
    if (shown.items.some(shown => itemKey(shown) === key) || queue.value.some(held => itemKey(held) === key))
      return
    if (isBeginning())
      early.add(key)
    if (options.reversed)
      insertReversed(item)
    else if (status.value !== 'ready' || !shown.items.length)
      shown.setSoon([item, ...shown.items])
    else if (view.showsNewest())
      insert([item])
    else
      hold([item])
  }

  /** Puts live items, oldest first, on top; a long list lets go of as many at its end. */
  function insert(live: readonly Item[]) {
    const next = uniqueBy([...live.toReversed(), ...shown.items], itemKey)
    const limit = view.displayLimit()
    // A page on its way continues at the present end: that end has to stay until it is here.
    if (next.length < limit || pages.loadingMore.value)
      return shown.setSoon(next)
    pages.letGo(next.length - limit + 1)
    shown.setSoon(next.slice(0, limit - 1))
  }

  function insertReversed(item: Item) {
    const surplus = shown.items.length - view.displayLimit() + 1
    if (surplus <= 0 || pages.loadingMore.value || !view.showsNewest())
      return shown.setSoon([...shown.items, item])
    pages.letGo(surplus)
    shown.setSoon([...shown.items.slice(surplus), item])
  }

  function takeHeldBack(live: readonly Item[], areAll: boolean) {
    if (!areAll) {
      // What came before these, and all that was shown until now, follows with the next page.
      runs.begin()
      pages.stop()
      pages.beginAfter(live.length, true)
      shown.setSoon([])
    }
    insert(live)
  }

  /** Begins anew, without what was held back. */
  function forget() {
    early.clear()
    clearQueue()
  }

  /** What came while this first page was under way and isn't on it. */
  function missingOn(page: readonly Item[]): readonly Item[] {
    const paged = new Set(page.map(itemKey))
    return shown.items.filter(item => early.has(itemKey(item)) && !paged.has(itemKey(item)))
  }

  /**
   * Asks for live items that came while nobody could hear of them, until the server has answered. They end at the newest
   * one that was `known` before: what comes live meanwhile tells nothing about them.
   */
  async function catchUp(known: readonly Item[] = [...shown.items, ...queue.value], limit = view.displayLimit() + 1): Promise<void> {
    // What failed without a connection comes by itself once there is one.
    if (status.value === 'failed')
      return loadFirst()
    if (status.value !== 'ready' || options.reversed)
      return
    const isLate = runs.join()
    const before = new Set(known.map(itemKey))
    // What is there already comes first.
    await afterNextFrame()
    for (let pause = 5000; !isLate(); pause *= 2) {
      try {
        const { page } = await requestPage(options, { limit })
        return isLate() ? undefined : await addMissed(page, before)
      }
      catch (error) {
        // A busy server refuses, too.
        console.warn(error)
        await new Promise(resolve => setTimeout(resolve, pause))
      }
    }
  }

  async function addMissed(page: readonly Item[], known: ReadonlySet<string>): Promise<void> {
    const end = page.findIndex(item => known.has(itemKey(item)))
    // So many that there would be a gap before what is shown: start over, unless somebody is reading that.
    if (end < 0 && page.length && view.showsNewest())
      return loadFirst()
    insertMissed(page.slice(0, end < 0 ? undefined : end).reverse(), known)
  }

  /**
   * Puts items that were missed, oldest first, above those known then and below what has come since. Another answer may
   * have brought some of them already: all stand in the server's order.
   */
  function insertMissed(page: readonly Item[], known: ReadonlySet<string>) {
    const places = new Map(page.map((item, index) => [itemKey(item), index]))
    const placeOf = (item: Item) => places.get(itemKey(item)) ?? (known.has(itemKey(item)) ? -1 : page.length)
    const present = new Map([...shown.items, ...queue.value].map(item => [itemKey(item), item]))
    const missed = page.filter(item => !present.has(itemKey(item)))
    if (!missed.length)
      return
    if (queue.value.length || !view.showsNewest())
      missed.forEach(item => hold([item], queue.value.findIndex(held => placeOf(held) > placeOf(item))))
    else
      insert([...page.map(item => present.get(itemKey(item)) ?? item), ...shown.items.filter(item => placeOf(item) === page.length).reverse()])
  }

  return { queue, prepend, catchUp, awaitNewest, forget, missingOn, removeQueued }
}
