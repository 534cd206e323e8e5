import type { Ref, ShallowRef } from 'vue'
import type { ItemOf, PagedEndpoint, PagedList, PaginationOptions } from './pagination'
import type { ReaderView } from './useHeldBack'
import type { Params } from '@/core/api/endpoints'
import { isRef, onScopeDispose, readonly, ref, shallowRef, unref, watch } from 'vue'
import { takeAskedAhead } from '@/core/api/askedAhead'
import { apiRequest } from '@/core/api/request'
import { uniqueBy } from '@/core/lists'
import { firstContent } from '@/core/startup/firstContent'
import { appStream } from '@/core/stream/appStream'
import { firstPageParams, itemKey, sizeOfFirstPage } from './pagination'
import { useHeldBack } from './useHeldBack'

/** What a list must know of its place on the screen. */
export interface ListView extends ReaderView {
  /** Adds older items, which in a reversed list stand above what is being read. */
  addOlder: (add: () => void) => void
}

type Status = 'loading' | 'failed' | 'ready'

const furtherPageSize = 30

/**
 * The items of a paged list: the pages that the server hands out, and the live items between them.
 * Every item stands there once, whatever comes twice, late or in between.
 */
export function usePagedList<E extends PagedEndpoint>(options: PaginationOptions<E>, view: ListView): {
  list: Omit<PagedList<ItemOf<E>>, 'items' | 'queue' | 'backed'>
  current: () => readonly ItemOf<E>[]
  drawn: Readonly<ShallowRef<readonly ItemOf<E>[]>>
  queue: Readonly<ShallowRef<readonly ItemOf<E>[]>>
  status: Readonly<Ref<Status>>
  hasMore: Readonly<Ref<boolean>>
  loadingMore: Readonly<Ref<boolean>>
  moreFailed: Readonly<Ref<boolean>>
  backed: Readonly<Ref<boolean>>
  loadFirst: () => Promise<void>
  loadMore: () => Promise<void>
  awaitNewest: () => void
} {
  type Item = ItemOf<E>

  const firstPageSize = sizeOfFirstPage(options)
  const reversed = !!options.reversed

  let items: readonly Item[] = []
  const drawn = shallowRef<readonly Item[]>(items)
  let frame = 0

  const { queue, hold, awaitNewest, clearQueue, removeQueued } = useHeldBack<Item>(view, takeHeldBack)

  const status = ref<Status>('loading')
  const hasMore = ref(false)
  const loadingMore = ref(false)
  const moreFailed = ref(false)
  const backed = ref(false)

  /** Counts the first pages asked for: answers that belong to an earlier one come too late. */
  let run = 0
  let refreshRun = 0
  /** How many items the server has handed out. */
  let received = 0
  /** Where the next page begins when that isn't the last item shown. */
  let continueAt: string | undefined
  /** Live items that came while the first page was under way. */
  const early = new Set<string>()

  function draw() {
    cancelAnimationFrame(frame)
    frame = 0
    drawn.value = items
  }

  function setItems(next: readonly Item[]) {
    items = next
    draw()
  }

  /** Live items may come by the dozen: those of one frame cost one redraw. */
  function setItemsSoon(next: readonly Item[]) {
    items = next
    frame ||= requestAnimationFrame(draw)
  }

  type Answer = Item[] | { notes?: Item[] | null, hasMore?: boolean } | null

  async function request(fields: { limit: number, offset?: number, untilId?: string, sinceId?: string }) {
    const params = { ...unref(options.params), ...fields } as Params<E>
    return await apiRequest(options.endpoint, params) as Answer
  }

  /** Servers answer a plain list, whose one item too many only tells that there are more, or say so themselves. */
  function readPage(answer: Answer, size: number): { page: Item[], more: boolean } {
    if (answer && !Array.isArray(answer))
      return { page: answer.notes ?? [], more: !!answer.hasMore }
    const page = answer ?? []
    return page.length > size ? { page: page.slice(0, size), more: true } : { page, more: false }
  }

  const inOrder = (page: readonly Item[]) => reversed ? [...page].reverse() : page

  /** The last item that stands in the order of time: the server puts others in where it likes. */
  const lastOrdinary = (page: readonly Item[]) =>
    page.findLast(item => !item._featuredId_ && !item._prId_) ?? page.at(-1)

  /** The shown item at the end where further pages go. */
  const furthest = () => lastOrdinary(inOrder(items))

  function rememberEnd(page: readonly Item[]) {
    const end = lastOrdinary(page)?.id
    continueAt = end === furthest()?.id ? undefined : end ?? continueAt
  }

  async function loadFirst(): Promise<void> {
    const mine = ++run
    early.clear()
    clearQueue()
    status.value = 'loading'
    loadingMore.value = false
    moreFailed.value = false
    try {
      const params = firstPageParams(options)
      const ask = () => apiRequest(options.endpoint, params)
      const askedAhead = takeAskedAhead(options.endpoint, params)
      const answer = await (askedAhead?.catch(ask) ?? ask()) as Answer
      if (mine !== run)
        return
      const { page, more } = readPage(answer, options.noPaging ? Infinity : firstPageSize)
      const live = items.filter(item => early.has(itemKey(item)))
      // The page is the newer account of what both hold.
      const paged = new Set(page.map(itemKey))
      const missing = live.filter(item => !paged.has(itemKey(item)))
      setItems(uniqueBy(reversed ? [...inOrder(page), ...missing] : [...missing, ...page], itemKey))
      hasMore.value = more
      received = page.length
      continueAt = undefined
      status.value = 'ready'
      // What came after this answer and before the live channel was open has been heard by nobody.
      // A stream that opens only now lets every list catch up.
      if (askedAhead && appStream.state === 'connected')
        void firstContent.then(() => mine === run ? catchUp(firstPageSize) : undefined)
    }
    catch (error) {
      if (mine !== run)
        return
      console.warn(error)
      status.value = 'failed'
    }
  }

  function startOfNextPage() {
    if (options.offsetMode)
      return { offset: received }
    const id = continueAt ?? furthest()!.id
    const params = unref(options.params) as { sinceId?: string } | null | undefined
    return reversed && params?.sinceId ? { sinceId: id } : { untilId: id }
  }

  async function loadMore(): Promise<void> {
    if (!hasMore.value || status.value !== 'ready' || loadingMore.value || !items.length)
      return
    const mine = run
    loadingMore.value = true
    moreFailed.value = false
    backed.value ||= !reversed
    try {
      const answer = await request({ limit: furtherPageSize + 1, ...startOfNextPage() })
      if (mine !== run)
        return
      const { page, more } = readPage(answer, furtherPageSize)
      const shown = new Set(items.map(itemKey))
      const fresh = uniqueBy(page, itemKey).filter(item => !shown.has(itemKey(item)))
      view.addOlder(() => setItems(reversed ? [...fresh.reverse(), ...items] : [...items, ...fresh]))
      hasMore.value = more
      // Without anything new the next answer would be the same: it isn't asked for without end.
      moreFailed.value = !page.length
      received += page.length
      rememberEnd(page)
    }
    catch (error) {
      if (mine !== run)
        return
      console.warn(error)
      moreFailed.value = true
    }
    loadingMore.value = false
  }

  async function refresh(): Promise<void> {
    const mine = run
    const myRefresh = ++refreshRun
    const before = new Set(items.map(itemKey))
    const limit = items.length + 1
    try {
      const answer = await request({ limit, offset: 0 })
      if (mine !== run || myRefresh !== refreshRun)
        return
      const { page, more } = readPage(answer, Infinity)
      const fresh = new Map(page.map(item => [itemKey(item), item]))
      const kept = items
        // What came in meanwhile, live or as a further page, isn't for this answer to judge.
        .filter(item => fresh.has(itemKey(item)) || !before.has(itemKey(item)))
        .map(item => fresh.get(itemKey(item)) ?? item)
      const queued = new Set(queue.value.map(itemKey))
      const added = inOrder(page).filter(item => !queued.has(itemKey(item)))
      setItems(uniqueBy([...kept, ...added], itemKey))
      // As many as asked for: what no longer fits must stay within reach.
      hasMore.value ||= more || (!options.noPaging && page.length >= limit)
      rememberEnd(page)
    }
    catch (error) {
      if (mine !== run || myRefresh !== refreshRun)
        return
      console.warn(error)
      status.value = 'failed'
    }
  }

  /** Asks for live items that came while nobody could hear of them. */
  async function catchUp(limit = view.displayLimit() + 1): Promise<void> {
    // What failed without a connection comes by itself once there is one.
    if (status.value === 'failed')
      return loadFirst()
    if (status.value !== 'ready' || reversed)
      return
    const mine = run
    const known = new Set([...items, ...queue.value].map(itemKey))
    try {
      const { page } = readPage(await request({ limit }), Infinity)
      if (mine !== run)
        return
      const end = page.findIndex(item => known.has(itemKey(item)))
      // So many that there would be a gap before what is shown: start over, unless somebody is reading that.
      if (end < 0 && page.length && view.showsNewest())
        return await loadFirst()
      insertMissed(page.slice(0, end < 0 ? undefined : end).reverse(), known)
    }
    catch (error) {
      console.warn(error)
    }
  }

  /** Puts items that were missed, oldest first, above those known then and below what has come since. */
  function insertMissed(page: readonly Item[], known: ReadonlySet<string>) {
    const isNew = (item: Item) => !known.has(itemKey(item))
    const shown = new Set([...items, ...queue.value].map(itemKey))
    const missed = page.filter(item => !shown.has(itemKey(item)))
    if (!missed.length)
      return
    if (queue.value.length || !view.showsNewest())
      hold(missed, queue.value.findIndex(isNew))
    else
      insert([...missed, ...items.filter(isNew).reverse()])
  }

  /** Puts live items, oldest first, on top; a long list lets go of as many at its end. */
  function insert(live: readonly Item[]) {
    const next = uniqueBy([...live.toReversed(), ...items], itemKey)
    const limit = view.displayLimit()
    // A page on its way continues at the present end: that end has to stay until it is here.
    if (next.length < limit || loadingMore.value)
      return setItemsSoon(next)
    const kept = next.slice(0, limit - 1)
    received = Math.max(received - (next.length - kept.length), 0)
    continueAt = undefined
    hasMore.value = true
    setItemsSoon(kept)
  }

  function insertReversed(item: Item) {
    const limit = view.displayLimit()
    if (items.length >= limit && !loadingMore.value && view.showsNewest()) {
      const surplus = items.length - limit + 1
      received = Math.max(received - surplus, 0)
      continueAt = undefined
      hasMore.value = true
      return setItemsSoon([...items.slice(surplus), item])
    }
    setItemsSoon([...items, item])
  }

  function takeHeldBack(live: readonly Item[], areAll: boolean) {
    if (!areAll) {
      // What came before these, and all that was shown until now, follows with the next page.
      run++
      loadingMore.value = false
      items = []
      received = live.length
      continueAt = undefined
      hasMore.value = true
    }
    insert(live)
  }

  function prepend(item: Item) {
    const key = itemKey(item)
    if (items.some(shown => itemKey(shown) === key) || queue.value.some(held => itemKey(held) === key))
      return
    if (status.value === 'loading')
      early.add(key)
    if (reversed)
      insertReversed(item)
    else if (status.value !== 'ready' || !items.length)
      setItemsSoon([item, ...items])
    else if (view.showsNewest())
      insert([item])
    else
      hold([item])
  }

  function append(item: Item) {
    setItems(uniqueBy([...items, item], itemKey))
  }

  function removeItem(fits: (item: Item) => boolean): boolean {
    const index = items.findIndex(fits)
    if (index >= 0) {
      setItems(items.toSpliced(index, 1))
      received = Math.max(received - 1, 0)
      // The server has more than what was taken away here.
      if (!items.length && hasMore.value && status.value === 'ready')
        void loadFirst()
      return true
    }
    return removeQueued(fits)
  }

  function updateItem(id: string, replace: (item: Item) => Item): boolean {
    let found = false
    const update = (item: Item) => {
      if (item.id !== id)
        return item
      found = true
      return replace(item)
    }
    const updated = items.map(update)
    if (found)
      setItems(updated)
    const inItems = found
    found = false
    const updatedQueue = queue.value.map(update)
    if (found)
      queue.value = updatedQueue
    return inItems || found
  }

  if (isRef(options.params))
    watch(options.params, () => void loadFirst(), { deep: true })

  onScopeDispose(() => {
    run++
    cancelAnimationFrame(frame)
  })

  return {
    list: {
      reload() {
        setItems([])
        return loadFirst()
      },
      refresh,
      catchUp: () => catchUp(),
      prepend,
      append,
      removeItem,
      updateItem,
    },
    current: () => items,
    drawn,
    queue,
    status: readonly(status),
    hasMore: readonly(hasMore),
    loadingMore: readonly(loadingMore),
    moreFailed: readonly(moreFailed),
    backed: readonly(backed),
    loadFirst,
    loadMore,
    awaitNewest,
  }
}
