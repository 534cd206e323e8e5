import type { PageDocument, PageSettings } from '../records/page'
import type { None, Paging } from './paging'

export interface PageEndpoints {
  /** `username` is the author's handle, with a host for somebody elsewhere */
  'pages/show': { params: { pageId: string } | { name: string, username: string }, result: PageDocument }
  'pages/create': { params: PageSettings, result: PageDocument }
  'pages/update': { params: { pageId: string } & PageSettings, result: void }
  'pages/delete': { params: { pageId: string }, result: void }
  'pages/like': { params: { pageId: string }, result: void }
  'pages/unlike': { params: { pageId: string }, result: void }
  'pages/featured': { params: None | Paging, result: PageDocument[] }
  'users/pages': { params: Paging & { userId: string }, result: PageDocument[] }
  'i/pages': { params: None | Paging, result: PageDocument[] }
  'i/page-likes': { params: None | Paging, result: { id: string, page: PageDocument }[] }
  /** tells a Page's author that a reader has pressed a button there */
  'page-push': { params: { pageId: string, event: string, var?: unknown }, result: void }
}
