import type { ItemOf, PagedEndpoint, PaginationOptions } from './pagination'
import { isAmong, sizeOfFirstPage } from './pagination'
import { pageSize, placeAbove, placeBehind, requestPage } from './requestPage'

/** What the server has now where a list stands. */
export interface Present<Item> {
  found: readonly Item[]
  more: boolean
  hasNewer?: boolean
  /** Nothing else is to stay. */
  isAlone?: boolean
}

/**
 * Asks for what is above these items, down to the first of them that the server still has. Where so much has come that
 * there's a gap, it's the newest or what follows on these.
 */
export async function requestNewest<E extends PagedEndpoint>(options: PaginationOptions<E>, before: readonly ItemOf<E>[], { hasGap, wantsNewest }: {
  hasGap: boolean
  wantsNewest: () => boolean
}): Promise<Present<ItemOf<E>>> {
  if (!hasGap || wantsNewest()) {
    const { page, more } = await requestPage(options, {}, Math.max(sizeOfFirstPage(options), Math.min(before.length, pageSize)))
    if (page.some(isAmong(before)) || (options.offsetMode && before.length))
      return { found: page, more }
    if (!more || !before.length || wantsNewest())
      return { found: page, more, isAlone: true }
  }
  const { page, more } = await requestPage(options, placeAbove(before))
  return { found: page.toReversed(), more: true, hasNewer: more && !page.every(isAmong(before)) }
}

/** Goes on to the last of these that the server still has. */
export async function requestRest<E extends PagedEndpoint>(options: PaginationOptions<E>, before: readonly ItemOf<E>[], { found, more, hasNewer }: Present<ItemOf<E>>): Promise<Present<ItemOf<E>>> {
  const isKnown = isAmong(before)
  const isLast = isAmong(before.slice(-1))
  let isPast = false
  while (more && !isPast && !found.some(isLast)) {
    const next = await requestPage(options, placeBehind(options, found, found.length))
    found = [...found, ...next.page]
    more = next.more
    isPast = !next.page.some(isKnown) && (!options.offsetMode || found.some(isKnown))
  }
  // Where some have gone, others move up.
  const end = Math.max(found.findLastIndex(isKnown) + 1, before.length, sizeOfFirstPage(options))
  return { found: found.slice(0, end), more: more || found.length > end, hasNewer }
}
