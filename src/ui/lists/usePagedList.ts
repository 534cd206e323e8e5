import type { ItemOf, PagedEndpoint, PagedList, PaginationOptions } from './pagination'
import type { Present } from './requestPresent'
import type { ReaderView } from './useListItems'
import { readonly, ref, shallowRef, unref, watch } from 'vue'
import { uniqueBy } from '@/core/lists'
import { afterNextFrame } from '@/core/nextFrame'
import { appStream } from '@/core/stream/appStream'
import { useRuns } from '@/core/useRuns'
import { mergeItems, newerThan } from './mergeItems'
import { inOrder, isAmong, itemKey } from './pagination'
import { requestFirstPage } from './requestPage'
import { requestNewest, requestRest } from './requestPresent'
import { useFurtherPages } from './useFurtherPages'
import { useListItems } from './useListItems'

type Status = 'loading' | 'failed' | 'ready'

/**
 * The items of a paged list: the pages that the server hands out, and the live items between them.
 * Every item stands there once, whatever comes twice, late or in between.
 *
 * `useListItems` holds them, `useFurtherPages` goes on at their end, and `requestPresent.ts` asks what has become of them.
 * After a first page, answers to what was asked before it come too late.
 */
export function usePagedList<E extends PagedEndpoint>(options: PaginationOptions<E>, view: ReaderView) {
  type Item = ItemOf<E>

  const status = ref<Status>('loading')
  /** why it has failed */
  const failure = shallowRef<unknown>()
  const items = useListItems<Item>(options, view, () => ask(false))
  const pages = useFurtherPages(options, { items, isReady: () => status.value === 'ready', addAbove: view.addAbove })
  const starts = useRuns()
  const updates = useRuns()
  /** What is being asked for, until the server has answered. */
  const asked = shallowRef<{ isWhole: boolean, wasTop: boolean }>()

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
    const isLate = starts.begin()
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
    forgetAsked()
    items.set([])
    items.set(inOrder(options, uniqueBy([...newerThan(page, live), ...page], itemKey)))
    pages.begin(more)
    status.value = 'ready'
    items.setAbove('nothing')
  }

  /** The list begins anew: what was asked for the old one doesn't count. */
  function forgetAsked() {
    updates.begin()
    asked.value = undefined
  }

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
    const isLate = updates.begin()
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

  async function requestPresent(before: readonly Item[], { isWhole, wasTop }: { isWhole: boolean, wasTop: boolean }) {
    const newest = await requestNewest(options, before, {
      hasGap: items.above.value === 'more',
      // Whoever reads at the top, or not at all.
      wantsNewest: () => !view.isRead() || (wasTop && view.showsNewest()),
    })
    return isWhole && !newest.isAlone ? requestRest(options, before, newest) : newest
  }

  function take(before: readonly Item[], { found, more, hasNewer, isAlone }: Present<Item>, live: readonly Item[], isWhole: boolean) {
    if (isAlone)
      return startWith(found, more, live)
    asked.value = undefined
    // Otherwise only what stands above the others is new.
    const part = isWhole ? found : found.slice(0, found.findIndex(isAmong(before)) + 1 || undefined)
    const merged = mergeItems(items.all, before, part, isWhole)
    const awaitsPage = isWhole && pages.next.value === 'loading'
    // A further page may have come meanwhile.
    if (isWhole)
      pages.begin(items.all.at(-1) === before.at(-1) ? more : pages.next.value !== 'none')
    // Those couldn't go in as long as others were to come before them.
    const newer = hasNewer || items.above.value === 'nothing' ? [] : newerThan(merged, live)
    items.set([...newer, ...merged])
    items.setAbove(hasNewer ? 'more' : 'nothing')
    // The one under way follows on the list as it was.
    if (awaitsPage)
      void pages.loadMore()
  }

  /** Shows what was there before the page was loaded anew, and asks for what has become of it. */
  function goOn(kept: readonly Item[]): void {
    items.set(kept)
    pages.begin(true)
    status.value = 'ready'
    items.setAbove('unknown')
    void ask(true)
  }

  function prepend(item: Item) {
    if (items.all.some(other => itemKey(other) === itemKey(item)))
      return
    const limit = view.displayLimit()
    const isHeld = !options.reversed && !view.showsNewest()
    if (isHeld && items.queue.length >= limit - 1)
      items.setAbove('more')
    items.hear(item)
    // Before a gap nothing goes in: it comes with what closes that.
    if (items.above.value !== 'nothing')
      return
    if (isHeld)
      return items.hold(item)
    // A long list lets go of as many at its other end, unless something is on its way that continues there.
    const surplus = items.all.length + 1 - (options.reversed ? limit : limit - 1)
    const dropped = surplus > 0 && pages.next.value !== 'loading' && !asked.value && view.showsNewest() ? surplus : 0
    if (dropped)
      pages.begin(true)
    items.setSoon(options.reversed ? [...items.all.slice(dropped), item] : [item, ...items.all.slice(0, items.all.length - dropped)])
  }

  function removeItem(fits: (item: Item) => boolean): boolean {
    const index = items.all.findIndex(fits)
    if (index < 0)
      return false
    items.set(items.all.toSpliced(index, 1))
    // The server has more than what was taken away here.
    if (!items.all.length && pages.next.value !== 'none' && status.value === 'ready')
      void loadFirst()
    return true
  }

  function updateItem(id: string, replace: (item: Item) => Item): boolean {
    const isHere = items.all.some(item => item.id === id)
    if (isHere)
      items.set(items.all.map(item => item.id === id ? replace(item) : item))
    return isHere
  }

  watch(() => unref(options.params), () => void loadFirst())

  const list: Omit<PagedList<Item>, 'items' | 'queue' | 'backed'> = {
    renew: () => status.value === 'ready' ? begin() : loadFirst(),
    update: () => ask(true),
    catchUp: () => ask(false),
    showNewest: async () => items.above.value === 'more' ? begin().catch(console.warn) : undefined,
    prepend,
    removeItem,
    updateItem,
  }

  return { list, items, pages, asked, status: readonly(status), failure: readonly(failure), loadFirst, goOn }
}
