import type { ItemOf, PagedEndpoint, PaginationOptions } from './pagination'
import { isAmong, sizeOfFirstPage } from './pagination'
import { pageSize, placeAbove, placeBehind, requestPage } from './requestPage'

/** What the server has now where a list stands. */
export interface Present<Item> {
  found: readonly Item[]
  /** below these */
  more: boolean
  /** More has come above these than a page holds. */
  hasGap?: boolean
  /** Nothing else is to stay. */
  isAlone?: boolean
}

/** Asks for what is new above these items, and for as many as there are, if wanted. */
export async function requestPresent<E extends PagedEndpoint>(options: PaginationOptions<E>, known: readonly ItemOf<E>[], { isWhole, hasGap, wantsNewest, isLate }: {
  isWhole: boolean
  hasGap: boolean
  wantsNewest: () => boolean
  isLate: () => boolean
}): Promise<Present<ItemOf<E>>> {
  const withRest = (present: Present<ItemOf<E>>) => isWhole ? requestRest(options, known, present, isLate) : present
  if (!hasGap || wantsNewest()) {
    const { page: found, more } = await requestPage(options, {}, Math.max(sizeOfFirstPage(options), Math.min(known.length, pageSize)))
    // Where the order is the server's own, nothing follows on anything.
    if (known.length && (options.offsetMode || found.some(isAmong(known))))
      return withRest({ found, more })
    if (!known.length || !more || wantsNewest())
      return { found, more, isAlone: true }
  }
  const { page, more } = await requestPage(options, placeAbove(known), pageSize, () => known)
  return withRest({ found: page.toReversed(), more: true, hasGap: more && page.length > 0 })
}

/** Goes on until there are as many as there were, below what has come above them. */
async function requestRest<E extends PagedEndpoint>(options: PaginationOptions<E>, known: readonly ItemOf<E>[], { found, more, hasGap }: Present<ItemOf<E>>, isLate: () => boolean): Promise<Present<ItemOf<E>>> {
  const above = found.findIndex(isAmong(known))
  const end = (above < 0 && !options.offsetMode ? found.length : Math.max(0, above)) + Math.max(known.length, sizeOfFirstPage(options))
  while (more && found.length < end && !isLate()) {
    const next = await requestPage(options, placeBehind(options, found, found.length), pageSize, () => found)
    found = [...found, ...next.page]
    // Some servers hand out the same again and again.
    more = next.more && next.page.length > 0
  }
  return { found: found.slice(0, end), more: more || found.length > end, hasGap }
}
