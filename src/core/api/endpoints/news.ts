/*
 * Types the calls by which staff list, create, change and delete announcements and ads. Both kinds
 * follow one pattern: a body without an id is sent to create, and the same body wrapped in `Saved`
 * is listed and sent to update.
 */
import type { Announcement } from '../records/collections'
import type { Ad } from '../records/instance'
import type { None } from './paging'

export interface AnnouncementBody extends Omit<Announcement, 'id' | 'isRead'> {
  /** how many people have read it */
  reads?: number
}

/**
 * `imageUrl` is left out of `Ad` before it is declared again, because an interface can't widen the
 * type of a property that it inherits.
 */
export interface AdBody extends Omit<Ad, 'id' | 'imageUrl'> {
  imageUrl: string | null
  priority: string
  /** written in milliseconds; 0 for no end */
  expiresAt: string | number | null
  memo: string | null
}

type Saved<T> = T & { id: string }

/** What the staff tells everybody: announcements and ads. */
export interface NewsEndpoints {
  'admin/announcements/list': { params: None, result: Saved<AnnouncementBody>[] }
  'admin/announcements/create': { params: AnnouncementBody, result: { id: string } | void }
  'admin/announcements/update': { params: Saved<AnnouncementBody>, result: void }
  'admin/announcements/delete': { params: { id: string }, result: void }

  'admin/ad/list': { params: None, result: Saved<AdBody>[] }
  'admin/ad/create': { params: AdBody, result: { id: string } | void }
  'admin/ad/update': { params: Saved<AdBody>, result: void }
  'admin/ad/delete': { params: { id: string }, result: void }
}
