/*
 * Types the requests about gallery posts: lists of them, single posts, and likes. Most requests
 * about one post build on `OfPost`.
 */
import type { GalleryLike, GalleryPost } from '../records/gallery'
import type { Paging } from './paging'

interface OfPost { postId: string }

/** What people decide about a post. */
interface PostSettings { title: string | null, description: string | null, fileIds: string[], isSensitive: boolean }

/**
 * An update sends all settings, `fileIds` included, and gives no post back, unlike a creation.
 * `i/gallery/likes` lists likes, not posts.
 */
export interface GalleryEndpoints {
  'gallery/posts': { params: Paging, result: GalleryPost[] }
  'gallery/featured': { params: Paging, result: GalleryPost[] }
  'i/gallery/posts': { params: Paging, result: GalleryPost[] }
  'i/gallery/likes': { params: Paging, result: GalleryLike[] }
  'users/gallery/posts': { params: Paging & { userId: string }, result: GalleryPost[] }
  'gallery/posts/show': { params: OfPost, result: GalleryPost }
  'gallery/posts/create': { params: PostSettings, result: GalleryPost }
  'gallery/posts/update': { params: OfPost & PostSettings, result: void }
  'gallery/posts/delete': { params: OfPost, result: void }
  'gallery/posts/like': { params: OfPost, result: void }
  'gallery/posts/unlike': { params: OfPost, result: void }
}
