import type { ItemOf, PagedEndpoint } from '@/ui/lists/pagination'

export interface CataloguePicture {
  id: string
  name: string
  url: string
  category?: string | null
}

/** Endpoints that list pictures which moderators keep for everybody. */
export type PictureEndpoint = {
  [E in PagedEndpoint]: E extends `admin/${string}` ? ItemOf<E> extends CataloguePicture ? E : never : never
}[PagedEndpoint]
