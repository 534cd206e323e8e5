import type { ItemOf, PagedEndpoint, PagedList, PaginationOptions } from './pagination'
import type { ReaderView } from './useHeldBack'
import { isRef, readonly, ref, shallowRef, watch } from 'vue'
import { uniqueBy } from '@/core/lists'
import { appStream } from '@/core/stream/appStream'
import { useRuns } from '@/core/useRuns'
import { inOrder, itemKey, sizeOfFirstPage } from './pagination'
import { requestFirstPage } from './requestPage'
import { useFurtherPages } from './useFurtherPages'
import { useLiveItems } from './useLiveItems'
import { useShownItems } from './useShownItems'

/** What a list must know of its place on the screen. */
export interface ListView extends ReaderView {
  /** Adds older items, which in a reversed list stand above what is being read. */
  addOlder: (add: () => void) => void
}

type Status = 'loading' | 'failed' | 'ready'

/**
 * The items of a paged list: the pages that the server hands out, and the live items between them.
 * Every item stands there once, whatever comes twice, late or in between.
 *
 * Four pieces share the work, and each alone changes what it owns: this one the first page and the list's status,
 * `useFurtherPages` where the next page begins, `useLiveItems` what comes by itself and waits for the reader, and
 * `useShownItems` what stands on the screen. A first page begins a run (`useRuns`): answers to what was asked before it
 * come too late for all of them.
 */
export function usePagedList<E extends PagedEndpoint>(options: PaginationOptions<E>, view: ListView) {
  type Item = ItemOf<E>

  const status = ref<Status>('loading')
  /** why it has failed */
  const failure = shallowRef<unknown>()
  const runs = useRuns()
  /** whether a first page is under way */
  let isBeginning = false
  const shown = useShownItems<Item>()
  const pages = useFurtherPages(options, { shown, runs, isReady: () => status.value === 'ready', addOlder: view.addOlder })
  const live = useLiveItems(options, { shown, pages, runs, status, isBeginning: () => isBeginning, view, loadFirst })

  async function loadFirst(): Promise<void> {
    status.value = 'loading'
    await begin().catch((error) => {
      console.warn(error)
      failure.value = error
      status.value = 'failed'
    })
  }

  /** Takes the first page in place of what is shown. Rejects when there is none. */
  async function begin(): Promise<void> {
    const isLate = runs.begin()
    live.forget()
    pages.stop()
    isBeginning = true
    try {
      const first = requestFirstPage(options)
      // What is there already is drawn at once, without a word of loading.
      const { page, more, wasAskedAhead } = first instanceof Promise ? await first : first
      if (isLate())
        return
      // The page is the newer account of what both hold.
      const missing = live.missingOn(page)
      shown.set(uniqueBy(options.reversed ? [...inOrder(options, page), ...missing] : [...missing, ...page], itemKey))
      pages.beginAfter(page.length, more)
      status.value = 'ready'
      isBeginning = false
      // What came after this answer and before the live channel was open has been heard by nobody.
      // A stream that opens only now lets live lists catch up by itself.
      if (wasAskedAhead && appStream.state === 'connected')
        void live.catchUp(page, sizeOfFirstPage(options))
    }
    catch (error) {
      if (isLate())
        return
      isBeginning = false
      throw error
    }
  }

  /** Shows what stood here before the page was loaded anew, and asks for what has come since. */
  function goOn(kept: readonly Item[]): void {
    shown.set(kept)
    pages.beginAfter(kept.length, true)
    status.value = 'ready'
    void live.catchUp()
  }

  let refreshes = 0

  async function refresh(): Promise<void> {
    const mine = ++refreshes
    const isOfOldRun = runs.join()
    const isLate = () => isOfOldRun() || mine !== refreshes
    const before = new Set(shown.items.map(itemKey))
    const count = options.noPaging ? sizeOfFirstPage(options) : shown.items.length + 1
    try {
      const page = await pages.requestAnew(count)
      if (isLate())
        return
      const fresh = new Map(page.map(item => [itemKey(item), item]))
      const kept = shown.items
        // What came in meanwhile, live or as a further page, isn't for this answer to judge.
        .filter(item => fresh.has(itemKey(item)) || !before.has(itemKey(item)))
        .map(item => fresh.get(itemKey(item)) ?? item)
      const queued = new Set(live.queue.value.map(itemKey))
      const added = inOrder(options, page).filter(item => !queued.has(itemKey(item)))
      shown.set(uniqueBy([...kept, ...added], itemKey))
      // As many as asked for: what no longer fits must stay within reach.
      pages.hasMore.value ||= !options.noPaging && page.length >= count
      pages.continueBehind(page)
    }
    catch (error) {
      // What is there is still worth reading.
      console.warn(error)
    }
  }

  function removeItem(fits: (item: Item) => boolean): boolean {
    const index = shown.items.findIndex(fits)
    if (index < 0)
      return live.removeQueued(fits)
    shown.set(shown.items.toSpliced(index, 1))
    pages.forgetOne()
    // The server has more than what was taken away here.
    if (!shown.items.length && pages.hasMore.value && status.value === 'ready')
      void loadFirst()
    return true
  }

  function updateItem(id: string, replace: (item: Item) => Item): boolean {
    const isMeant = (item: Item) => item.id === id
    const update = (items: readonly Item[]) => items.map(item => isMeant(item) ? replace(item) : item)
    const isShown = shown.items.some(isMeant)
    const isHeldBack = live.queue.value.some(isMeant)
    if (isShown)
      shown.set(update(shown.items))
    if (isHeldBack)
      live.queue.value = update(live.queue.value)
    return isShown || isHeldBack
  }

  if (isRef(options.params))
    watch(options.params, () => void loadFirst(), { deep: true })

  const list: Omit<PagedList<Item>, 'items' | 'queue' | 'backed'> = {
    reload() {
      shown.set([])
      return loadFirst()
    },
    renew: () => status.value === 'ready' ? begin() : loadFirst(),
    refresh,
    catchUp: () => live.catchUp(),
    prepend: live.prepend,
    append: item => shown.set(uniqueBy([...shown.items, item], itemKey)),
    removeItem,
    updateItem,
  }

  return {
    list,
    current: () => shown.items,
    drawn: shown.drawn,
    queue: live.queue,
    status: readonly(status),
    failure: readonly(failure),
    hasMore: readonly(pages.hasMore),
    loadingMore: readonly(pages.loadingMore),
    moreFailed: readonly(pages.moreFailed),
    backed: readonly(pages.backed),
    loadFirst,
    goOn,
    loadMore: pages.loadMore,
    awaitNewest: live.awaitNewest,
  }
}
