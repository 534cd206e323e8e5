import type { ItemOf, ListItem, PagedEndpoint, PagedList, PaginationOptions } from './pagination'
import type { Present } from './requestPresent'
import type { ReaderView } from './useListItems'
import { readonly, ref, shallowRef, unref, watch } from 'vue'
import { isRefusedForGood } from '@/core/api/request'
import { uniqueBy } from '@/core/lists'
import { afterNextFrame } from '@/core/nextFrame'
import { retryPause } from '@/core/retryPause'
import { appStream } from '@/core/stream/appStream'
import { useRuns } from '@/core/useRuns'
import { mergeItems, newerThan } from './mergeItems'
import { inOrder, isAmong, itemKey } from './pagination'
import { requestFirstPage } from './requestPage'
import { requestPresent } from './requestPresent'
import { useFurtherPages } from './useFurtherPages'
import { useListItems } from './useListItems'

type Status = 'loading' | 'failed' | 'ready'

/** The part of a list that begins with the first of these. */
function from<Item extends ListItem>(known: readonly Item[], list: readonly Item[]): readonly Item[] {
  const start = list.findIndex(isAmong(known))
  return start < 0 ? [] : list.slice(start)
}

interface Asked<Item> {
  /** What was there when something was first missed: what has come live since tells nothing about that. */
  known: readonly Item[]
  /** what has become of these, too, not only what is new above them */
  isWhole: boolean
  /** Somebody reads on above a gap: they get the next page, and all others at the top the newest, however much has come. */
  readsOn: boolean
}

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
  const asked = shallowRef<Asked<Item>>()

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

  /** Shows a first page in place of what was there, or what stood here before the client was loaded anew. */
  function startWith(page: readonly Item[], more: boolean, live: readonly Item[] = []) {
    forgetAsked()
    items.set([], false)
    items.set(inOrder(options, uniqueBy([...newerThan(page, live), ...page], itemKey)))
    pages.begin(more)
    status.value = 'ready'
  }

  /** The list begins anew: what was asked for the old one doesn't count. */
  function forgetAsked() {
    updates.begin()
    asked.value = undefined
  }

  /** Asks until the server has answered. Settles after the first try. */
  async function ask(isWhole: boolean, readsOn = items.hasGap.value): Promise<void> {
    // What failed without a connection comes by itself once there is one.
    if (status.value === 'failed')
      return loadFirst()
    // What is live comes by itself from now on.
    if (options.reversed || (status.value === 'loading' && !isWhole))
      return
    // What was asked for before comes along with it.
    const { known, ...earlier } = asked.value ?? { known: items.all, isWhole, readsOn }
    asked.value = { known, isWhole: isWhole || earlier.isWhole, readsOn: readsOn && earlier.readsOn }
    // The first page may be older than what this is about. It's asked for once that is there.
    if (status.value === 'loading')
      return
    const isLate = updates.begin()
    // What is there already comes first.
    await afterNextFrame()
    return isLate() ? undefined : look(asked.value, isLate)
  }

  async function look({ known, isWhole, readsOn }: Asked<Item>, isLate: () => boolean, failures = 1): Promise<void> {
    const before = from(known, items.all)
    const wantsNewest = () => !view.isRead() || (!readsOn && view.showsNewest())
    try {
      const [present, live] = await items.hearDuring(requestPresent(options, before, { isWhole, hasGap: items.hasGap.value, wantsNewest, isLate }))
      if (isLate())
        return
      if (present.isAlone)
        return startWith(present.found, present.more, live)
      // A gap takes away what has come live since: whoever reads that keeps it, and gets the rest once they are at the top.
      if (!present.hasGap || items.shown.slice(0, 1).every(isAmong(before)))
        return take(present, { before, live, isWhole, isAtTop: wantsNewest() })
    }
    catch (error) {
      console.warn(error)
      // It's asked for again when somebody comes back.
      if (isRefusedForGood(error))
        return
    }
    setTimeout(() => isLate() || look({ known, isWhole, readsOn }, isLate, failures + 1), retryPause(failures))
  }

  function take({ found, more, hasGap = false }: Present<Item>, { before, live, isWhole, isAtTop }: { before: readonly Item[], live: readonly Item[], isWhole: boolean, isAtTop: boolean }) {
    asked.value = undefined
    // Otherwise only what stands above the others is new.
    const part = isWhole ? found : found.slice(0, found.findIndex(isAmong(before)) + 1 || undefined)
    const merged = mergeItems(hasGap ? from(before, items.all) : items.all, before, part, isWhole)
    // A further page that is on its way knows better.
    if (isWhole && pages.next.value !== 'loading')
      pages.begin(more)
    const closesGap = items.hasGap.value && !hasGap
    const change = () => items.set(closesGap ? [...newerThan(merged, live), ...merged] : merged, hasGap)
    // What stands there is being read, and stays in its place.
    if (hasGap || (closesGap && !isAtTop))
      view.addAbove(change)
    else
      change()
  }

  function prepend(item: Item) {
    if (items.all.some(other => itemKey(other) === itemKey(item)))
      return
    items.hear(item)
    // Before a gap nothing goes in: it comes with what closes that.
    if (items.hasGap.value)
      return
    const limit = view.displayLimit()
    if (!options.reversed && !view.showsNewest())
      return items.queue.length < limit - 1 ? items.hold(item) : view.addAbove(() => items.set(items.all, true))
    const others = inOrder(options, items.all)
    // A long list lets go of as many at its other end, unless the server is being asked about them.
    const mayShrink = !asked.value && view.showsNewest()
    const kept = mayShrink ? others.slice(0, options.reversed ? limit - 1 : limit - 2) : others
    if (kept.length < others.length)
      pages.begin(true)
    items.setSoon(inOrder(options, [item, ...kept]))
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
    showNewest: async () => items.hasGap.value || asked.value ? ask(false, false) : undefined,
    prepend,
    removeItem,
    updateItem,
  }

  /** What is shown, without what has come live above others that were missed. */
  const unbroken = () => asked.value ? from(asked.value.known, items.shown) : items.shown

  return { list, items, pages, asked, status: readonly(status), failure: readonly(failure), loadFirst, startWith, unbroken }
}
