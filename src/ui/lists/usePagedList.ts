import type { ItemOf, PagedEndpoint, PagedList, PaginationOptions } from './pagination'
import type { ReaderView } from './useListItems'
import { isRef, readonly, ref, shallowRef, watch } from 'vue'
import { uniqueBy } from '@/core/lists'
import { appStream } from '@/core/stream/appStream'
import { useRuns } from '@/core/useRuns'
import { newerThan } from './mergeItems'
import { inOrder, itemKey } from './pagination'
import { requestFirstPage } from './requestPage'
import { useFurtherPages } from './useFurtherPages'
import { useListItems } from './useListItems'
import { useUpdates } from './useUpdates'

type Status = 'loading' | 'failed' | 'ready'

/**
 * The items of a paged list: the pages that the server hands out, and the live items between them.
 * Every item stands there once, whatever comes twice, late or in between.
 *
 * `useListItems` holds them, `useFurtherPages` goes on at their ends, and `useUpdates` asks what has changed meanwhile.
 * A first page begins a run (`useRuns`): answers to what was asked before it come too late.
 */
export function usePagedList<E extends PagedEndpoint>(options: PaginationOptions<E>, view: ReaderView) {
  type Item = ItemOf<E>

  const status = ref<Status>('loading')
  /** why it has failed */
  const failure = shallowRef<unknown>()
  const runs = useRuns()
  const items = useListItems<Item>(options, view, catchUp)
  const pages = useFurtherPages(options, { items, runs, isReady: () => status.value === 'ready', addAbove: view.addAbove })
  const { asked, ask, forgetAsked } = useUpdates(options, { items, pages, status, view, loadFirst, startWith })

  function catchUp(): Promise<void> {
    return ask(false)
  }

  async function loadFirst(): Promise<void> {
    status.value = 'loading'
    forgetAsked()
    await begin().catch((error) => {
      console.warn(error)
      failure.value = error
      status.value = 'failed'
    })
  }

  /** Takes the first page in place of what is shown. Rejects when there is none. */
  async function begin(): Promise<void> {
    const isLate = pages.beginRun()
    try {
      const first = requestFirstPage(options)
      // What is there already is drawn at once, without a word of loading.
      const [{ page, more, wasAskedAhead }, live] = first instanceof Promise ? await items.hearDuring(first) : [first, []]
      if (isLate())
        return
      // What came after this answer and before the live channel was open has been heard by nobody: it's asked for, with
      // what came live since. A stream that opens only now lets live lists catch up by itself.
      const later = asked.value
      startWith(page, more, wasAskedAhead ? [] : live)
      if (later || (wasAskedAhead && appStream.state === 'connected'))
        void ask(!!later?.isWhole)
    }
    catch (error) {
      if (!isLate())
        throw error
    }
  }

  /** Shows a first page in place of what was there. */
  function startWith(page: readonly Item[], more: boolean, live: readonly Item[]) {
    pages.beginRun()
    forgetAsked()
    items.set([])
    items.set(inOrder(options, uniqueBy([...newerThan(page, live), ...page], itemKey)))
    pages.beginAfter(page.length, more)
    status.value = 'ready'
    items.setAbove('nothing')
  }

  /** Shows what was there before the page was loaded anew, and asks for what has become of it. */
  function goOn(kept: readonly Item[]): void {
    items.set(kept)
    pages.beginAfter(kept.length, true)
    status.value = 'ready'
    items.setAbove('unknown')
    void ask(true)
  }

  function prepend(item: Item) {
    if (items.all.some(other => itemKey(other) === itemKey(item)))
      return
    const limit = view.displayLimit()
    const isHeld = !options.reversed && status.value === 'ready' && items.shown.length > 0 && !view.showsNewest()
    if (isHeld && items.queue.value.length >= limit - 1)
      items.setAbove('more')
    items.hear(item)
    // Before a gap nothing goes in: it comes with what closes that.
    if (items.above.value !== 'nothing')
      return
    if (isHeld)
      return items.hold(item)
    // A long list lets go of as many at its other end, unless something is on its way that continues there.
    const surplus = items.all.length + 1 - (options.reversed ? limit : limit - 1)
    const dropped = surplus > 0 && !items.queue.value.length && !pages.loadingMore.value && !asked.value && view.showsNewest() ? surplus : 0
    if (dropped)
      pages.letGo(dropped)
    items.setSoon(options.reversed ? [...items.all.slice(dropped), item] : [item, ...items.all.slice(0, items.all.length - dropped)])
  }

  function removeItem(fits: (item: Item) => boolean): boolean {
    const index = items.all.findIndex(fits)
    if (index < 0)
      return false
    items.set(items.all.toSpliced(index, 1))
    pages.forgetOne()
    // The server has more than what was taken away here.
    if (!items.all.length && pages.hasMore.value && status.value === 'ready')
      void loadFirst()
    return true
  }

  function updateItem(id: string, replace: (item: Item) => Item): boolean {
    const isHere = items.all.some(item => item.id === id)
    if (isHere)
      items.set(items.all.map(item => item.id === id ? replace(item) : item))
    return isHere
  }

  if (isRef(options.params))
    watch(options.params, () => void loadFirst(), { deep: true })

  const list: Omit<PagedList<Item>, 'items' | 'queue' | 'backed'> = {
    reload() {
      items.set([])
      return loadFirst()
    },
    renew: () => status.value === 'ready' ? begin() : loadFirst(),
    update: () => ask(true),
    catchUp,
    showNewest: async () => items.above.value === 'more' ? begin().catch(console.warn) : undefined,
    prepend,
    append: item => items.set([...items.all, item]),
    removeItem,
    updateItem,
  }

  return { list, items, pages, asked, status: readonly(status), failure: readonly(failure), loadFirst, goOn }
}
