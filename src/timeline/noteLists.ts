import type { Note } from '@/core/api/records/note'
import type { ItemOf, PagedEndpoint } from '@/ui/lists/pagination'

/** Endpoints that hand out notes page by page. */
export type NotesEndpoint = {
  [E in PagedEndpoint]: ItemOf<E> extends Note ? E : never
}[PagedEndpoint]
