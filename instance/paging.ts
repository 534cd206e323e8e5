import type { Paging } from '@/core/api/endpoints/paging'

/** Menus ask for everything at once, pages for one after the other. */
export const wholeOr = (paging: Paging): Paging => ({ limit: Infinity, ...paging })

/** One page of a table: newest first; oldest first where only `sinceId` is given. */
export function page<T extends { id: string }>(
  records: { newestFirst: () => Iterable<T> } | readonly T[],
  { limit = 10, untilId, sinceId, offset = 0 }: Paging,
  wanted: (record: T) => boolean = () => true,
): T[] {
  const newestFirst = 'newestFirst' in records ? records.newestFirst() : records
  const upwards = sinceId != null && untilId == null
  const found: T[] = []
  for (const record of newestFirst) {
    if (untilId != null && record.id >= untilId)
      continue
    if (sinceId != null && record.id <= sinceId)
      break
    if (wanted(record))
      found.push(record)
    if (!upwards && found.length === offset + limit)
      break
  }
  return (upwards ? found.reverse() : found).slice(offset, offset + limit)
}

/** One page of records that stand in an order of their own, such as the liveliest first. */
export function rankedPage<T extends { id: string }>(ranked: readonly T[], { limit = 10, untilId, sinceId = '', offset = 0 }: Paging): T[] {
  const wanted = ranked.filter(({ id }) => id > sinceId)
  const start = wanted.findIndex(({ id }) => id === untilId) + 1 + offset
  return wanted.slice(start, start + limit)
}
