import type { MaybeRef } from 'vue'
import type { Endpoint, Endpoints, Params } from '@/core/api/endpoints'
import { unref } from 'vue'

/** What lists rely on: an id, and the marks of notes that the server puts in a second time. */
export interface ListItem {
  id: string
  _featuredId_?: string
  _prId_?: string
}

type AnswerItem<Answer> = Answer extends readonly (infer Item)[] ? Item
  : Answer extends { notes: readonly (infer Item)[] } ? Item
    : never

/** Endpoints that hand out a list page by page. */
export type PagedEndpoint = {
  [E in Endpoint]: [AnswerItem<Endpoints[E]['result']>] extends [never] ? never
    : AnswerItem<Endpoints[E]['result']> extends { id: string } ? E : never
}[Endpoint]

export type ItemOf<E extends PagedEndpoint> = AnswerItem<Endpoints[E]['result']> & ListItem

/** What a paged list shows. When `params` changes, the first page is loaded again. */
export interface PaginationOptions<E extends PagedEndpoint = PagedEndpoint> {
  endpoint: E
  /** size of the first page, 10 when absent; further pages hold 30 */
  limit?: number
  params?: MaybeRef<Partial<Params<E>> | null | undefined>
  /** the first answer is all there is */
  noPaging?: boolean
  /** shown oldest first; older pages are added at the top and live items at the bottom */
  reversed?: boolean
  /** further pages are asked for by position instead of by id */
  offsetMode?: boolean
}

/** What an `OvPagination` offers to the one who holds its template ref. */
export interface PagedList<Item extends ListItem = ListItem> {
  readonly items: readonly Item[]
  /** live items held back while somebody reads further down */
  readonly queue: readonly Item[]
  /** whether further pages have been asked for at the bottom */
  readonly backed: boolean
  /** Begins anew, and keeps the list until the answer is there. Rejects when none comes. */
  renew: () => Promise<void>
  /** For whoever comes back, or has changed something: brings what is new and takes away what has gone, and moves nothing that is being read. */
  update: () => Promise<void>
  /** Brings the live items that came while none could. */
  catchUp: () => Promise<void>
  /** For whoever wants the newest at once: begins anew if more has come than waits above. */
  showNewest: () => Promise<void>
  /** Adds a live item at the newest end, or holds it back. */
  prepend: (item: Item) => void
  /** Removes the first item that fits; tells whether there was one. */
  removeItem: (fits: (item: Item) => boolean) => boolean
  /** Replaces an item, shown or held back; tells whether there was one. */
  updateItem: (id: string, replace: (item: Item) => Item) => boolean
}

/** What makes an item one of its list: a promoted note may stand beside its ordinary self. */
export function itemKey(item: ListItem): string {
  return item._featuredId_ ?? item._prId_ ?? item.id
}

export function isAmong(items: readonly ListItem[]): (item: ListItem) => boolean {
  const keys = new Set(items.map(itemKey))
  return item => keys.has(itemKey(item))
}

/** The server answers newest first. */
export function inOrder<Item>({ reversed }: { reversed?: boolean }, page: readonly Item[]): readonly Item[] {
  return reversed ? page.toReversed() : page
}

export const sizeOfFirstPage = ({ limit }: { limit?: number }): number => limit || 10

/** The request for a list's first page, or for as many of its first items. One more than it shows tells whether there are others. */
export function firstPageParams<E extends PagedEndpoint>(options: PaginationOptions<E>, size = sizeOfFirstPage(options)): Params<E> {
  return { ...unref(options.params), limit: options.noPaging ? size : size + 1 } as Params<E>
}
