import type { ItemOf, ListItem, PagedEndpoint, PaginationOptions } from './pagination'
import type { Params } from '@/core/api/endpoints'
import { unref } from 'vue'
import { apiRequest } from '@/core/api/request'
import { takeAskedAhead } from '@/core/firstScreen/askedAhead'
import { uniqueBy } from '@/core/lists'
import { firstPageParams, isAmong, itemKey, sizeOfFirstPage } from './pagination'

/** What the server hands out, in its own order. */
interface Page<Item> {
  page: readonly Item[]
  more: boolean
  /** how many of its items were there already */
  repeated: number
}

export const pageSize = 30

/** Where a page begins. */
interface PageStart { offset?: number, untilId?: string, sinceId?: string }

/** Only these stand in the order of time: the server puts others in where it likes. */
const isOrdinary = (item: ListItem) => !item._featuredId_ && !item._prId_

/** The page that follows on these items, which are the last of `count`. */
export function placeBehind({ offsetMode, reversed, params }: PaginationOptions, items: readonly ListItem[], count: number): PageStart {
  if (offsetMode)
    return { offset: count }
  const id = (items.findLast(isOrdinary) ?? items.at(-1))?.id
  return reversed && (unref(params) as { sinceId?: string } | null | undefined)?.sinceId ? { sinceId: id } : { untilId: id }
}

/** What stands directly above these items, oldest first. */
export const placeAbove = (items: readonly ListItem[]): PageStart => ({ sinceId: (items.find(isOrdinary) ?? items[0])?.id })

/** Asks for a part of a list, without what is there already when it comes. */
export async function requestPage<E extends PagedEndpoint>(options: PaginationOptions<E>, place: PageStart = {}, size = pageSize, there: () => readonly ItemOf<E>[] = () => []): Promise<Page<ItemOf<E>>> {
  const params: Params<E> = { ...firstPageParams(options, size), ...place }
  const answer = await apiRequest(options.endpoint, params)
  return readPage(options, answer, size, there())
}

interface FirstPage<Item> extends Page<Item> {
  wasAskedAhead: boolean
}

/** The first page may have been asked for before this code was there, and even have come: then it's given at once. */
export function requestFirstPage<E extends PagedEndpoint>(options: PaginationOptions<E>): FirstPage<ItemOf<E>> | Promise<FirstPage<ItemOf<E>>> {
  const size = sizeOfFirstPage(options)
  const ask = async () => ({ ...await requestPage(options, {}, size), wasAskedAhead: false })
  const readAhead = (answer: unknown) => ({ ...readPage<ItemOf<E>>(options, answer, size), wasAskedAhead: true })

  const askedAhead = takeAskedAhead(options.endpoint, firstPageParams(options))
  if (!askedAhead)
    return ask()
  if (!(askedAhead instanceof Promise))
    return readAhead(askedAhead)
  // Who has waited in vain is told so, and not made to wait once more.
  return askedAhead.then(readAhead, error => error?.name === 'TimeoutError' ? Promise.reject(error) : ask())
}

/** Servers answer a plain list, whose one item too many only tells that there are more, or say so themselves. */
function readPage<Item extends ListItem>({ noPaging }: PaginationOptions, answer: unknown, size: number, there: readonly Item[] = []): Page<Item> {
  const isPlain = Array.isArray(answer)
  const { notes, hasMore } = (isPlain ? { notes: answer } : answer ?? {}) as { notes?: Item[] | null, hasMore?: boolean }
  const isThere = isAmong(there)
  const all = notes ?? []
  const fresh = uniqueBy(all, itemKey).filter(item => !isThere(item))
  const hasProbe = isPlain && !noPaging && all.length > size
  return { page: hasProbe ? fresh.slice(0, size) : fresh, more: hasProbe || !!hasMore, repeated: all.length - fresh.length }
}
