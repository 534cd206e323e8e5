import type { ItemOf, PagedEndpoint, PaginationOptions } from './pagination'
import type { Params } from '@/core/api/endpoints'
import { unref } from 'vue'
import { apiRequest } from '@/core/api/request'
import { takeAskedAhead } from '@/core/firstScreen/askedAhead'
import { firstPageParams, sizeOfFirstPage } from './pagination'

/** What the server hands out, in its own order. */
interface Page<Item> {
  page: readonly Item[]
  more: boolean
}

/** Asks for a part of a list. What comes beyond `size` items only tells that there are more. */
export async function requestPage<E extends PagedEndpoint>(
  options: PaginationOptions<E>,
  fields: { limit: number, offset?: number, untilId?: string, sinceId?: string },
  size = Infinity,
): Promise<Page<ItemOf<E>>> {
  const params = { ...unref(options.params), ...fields } as Params<E>
  return readPage(await apiRequest(options.endpoint, params), size)
}

interface FirstPage<Item> extends Page<Item> {
  wasAskedAhead: boolean
}

/** The first page may have been asked for before this code was there, and even have come: then it's given at once. */
export function requestFirstPage<E extends PagedEndpoint>(options: PaginationOptions<E>): FirstPage<ItemOf<E>> | Promise<FirstPage<ItemOf<E>>> {
  const params = firstPageParams(options)
  const size = options.noPaging ? Infinity : sizeOfFirstPage(options)
  const ask = async () => ({ ...readPage<ItemOf<E>>(await apiRequest(options.endpoint, params), size), wasAskedAhead: false })
  const readAhead = (answer: unknown) => ({ ...readPage<ItemOf<E>>(answer, size), wasAskedAhead: true })

  const askedAhead = takeAskedAhead(options.endpoint, params)
  if (!askedAhead)
    return ask()
  if (!(askedAhead instanceof Promise))
    return readAhead(askedAhead)
  // Who has waited in vain is told so, and not made to wait once more.
  return askedAhead.then(readAhead, error => error?.name === 'TimeoutError' ? Promise.reject(error) : ask())
}

/** Servers answer a plain list, whose one item too many only tells that there are more, or say so themselves. */
function readPage<Item>(answer: unknown, size: number): Page<Item> {
  if (answer && !Array.isArray(answer)) {
    const { notes, hasMore } = answer as { notes?: Item[] | null, hasMore?: boolean }
    return { page: notes ?? [], more: !!hasMore }
  }
  const page = (answer ?? []) as Item[]
  return page.length > size ? { page: page.slice(0, size), more: true } : { page, more: false }
}
