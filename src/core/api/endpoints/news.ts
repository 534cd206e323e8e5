import type { Announcement } from '../records/collections'
import type { Ad, CustomEmoji } from '../records/instance'
import type { None, Page } from './paging'

export interface AnnouncementBody extends Omit<Announcement, 'id' | 'isRead'> {
  /** how many people have read it */
  reads?: number
}

export interface AdBody extends Omit<Ad, 'id' | 'imageUrl'> {
  imageUrl: string | null
  priority: string
  /** written in milliseconds; 0 for no end */
  expiresAt: string | number | null
  memo: string | null
}

type Saved<T> = T & { id: string }
interface Ids { ids: string[] }
interface Aliases { aliases: string[] }

/** What the staff keeps for everybody: announcements, ads and emoji. */
export interface NewsEndpoints {
  'admin/announcements/list': { params: None, result: Saved<AnnouncementBody>[] }
  'admin/announcements/create': { params: AnnouncementBody, result: { id: string } | void }
  'admin/announcements/update': { params: Saved<AnnouncementBody>, result: void }
  'admin/announcements/delete': { params: { id: string }, result: void }

  'admin/ad/list': { params: None, result: Saved<AdBody>[] }
  'admin/ad/create': { params: AdBody, result: { id: string } | void }
  'admin/ad/update': { params: Saved<AdBody>, result: void }
  'admin/ad/delete': { params: { id: string }, result: void }

  'admin/emoji/list': { params: Page & { query?: string | null }, result: CustomEmoji[] }
  'admin/emoji/list-remote': { params: Page & { query?: string | null, host?: string | null }, result: (CustomEmoji & { host: string })[] }
  'admin/emoji/add': { params: { fileId: string }, result: void }
  'admin/emoji/update': { params: { id: string, name: string, category: string | null, aliases: string[] }, result: void }
  'admin/emoji/delete': { params: { id: string }, result: void }
  'admin/emoji/copy': { params: { emojiId: string }, result: void }
  'admin/emoji/set-category-bulk': { params: Ids & { category: string | null }, result: void }
  'admin/emoji/add-aliases-bulk': { params: Ids & Aliases, result: void }
  'admin/emoji/remove-aliases-bulk': { params: Ids & Aliases, result: void }
  'admin/emoji/set-aliases-bulk': { params: Ids & Aliases, result: void }
  'admin/emoji/delete-bulk': { params: Ids, result: void }
  'admin/emoji/import-zip': { params: { fileId: string }, result: void }
  'export-custom-emojis': { params: None, result: void }
}
