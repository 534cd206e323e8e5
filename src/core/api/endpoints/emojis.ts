/*
 * Types the requests that list, add, change, copy, import and export custom emoji, one at a time
 * or in bulk. The bulk requests share `Ids`, and three of them `Aliases` as well.
 */
import type { CustomEmoji } from '../records/instance'
import type { None, Paging } from './paging'

/**
 * The emoji that a bulk request is about; what it sends besides holds for all of them.
 */
interface Ids { ids: string[] }
/**
 * Adding, removing and setting take exactly the same parameters, so only the path tells them
 * apart.
 */
interface Aliases { aliases: string[] }

/** How the staff keeps the custom emoji. */
export interface EmojiEndpoints {
  'admin/emoji/list': { params: Paging & { query?: string | null }, result: CustomEmoji[] }
  'admin/emoji/list-remote': { params: Paging & { query?: string | null, host?: string | null }, result: (CustomEmoji & { host: string })[] }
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
