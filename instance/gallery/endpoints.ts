/*
 * Holds the gallery: posts with pictures, and the likes that people give them, in two tables
 * joined by postId. Requests pass through the forms first, then through the checks for existence
 * and ownership, and only then touch the tables. What goes out is built by postFor, which works
 * out likes, files and author anew at each answer, so that no count is stored with a post. New
 * posts, changed posts and samples all have their settings checked by readSettings.
 */
import type { Database } from '../database'
import type { Answers } from '../endpoint'
import type { Forms } from '../parameters'
import type { Samples } from '../sampleWorld'
import type { Person } from '../users/records'
import type { World } from '../world'
import type { GalleryEndpoints } from '@/core/api/endpoints/gallery'
import type { GalleryPost } from '@/core/api/records/gallery'
import { at, now } from '../clock'
import { ownFile } from '../drive/drive'
import { fileFor } from '../drive/fileView'
import { member, visitor } from '../endpoint'
import { fail } from '../errors'
import { newId } from '../ids'
import { page, rankedPage } from '../paging'
import { listOf, orNull, paged, requireName, shortText, text, yesOrNo } from '../parameters'
import { Table } from '../table'
import { userLite } from '../users/people'
import { samplePosts } from './samplePosts'

type Settings = GalleryEndpoints['gallery/posts/create']['params']

/**
 * The title is taken from GalleryPost because a request may leave it null, while a stored one has
 * been through requireName.
 */
interface StoredPost extends Omit<Settings, 'title'>, Pick<GalleryPost, 'id' | 'createdAt' | 'title'> {
  userId: string
}

export function tables() {
  return {
    galleryPosts: new Table<StoredPost>(),
    galleryLikes: new Table<{ id: string, userId: string, postId: string }>(),
  }
}

export function addSamples({ db }: World, { personNamed, ago, addPicture }: Samples) {
  for (const { by, hoursAgo, pictures, likes, ...post } of samplePosts) {
    const owner = personNamed(by)
    // addPost dates a post by now(), so it has to run inside this callback for the post to be as
    // old as the sample says.
    at(ago(hoursAgo), () => {
      const { id: postId } = addPost(db, owner, { ...post, isSensitive: false, fileIds: pictures.map(picture => addPicture(owner, picture)) })
      likes.forEach(username => db.galleryLikes.add({ id: newId(), userId: personNamed(username).id, postId }))
    })
  }
}

const ofPost = { postId: text }
const settings: Forms<Settings> = { title: orNull(shortText), description: orNull(text), fileIds: listOf(text), isSensitive: yesOrNo }
const mostFiles = 32

export const endpoints: Answers<GalleryEndpoints> = {
  'gallery/posts': visitor(paged, (paging, { me, ...world }) => page(world.db.galleryPosts, paging).map(post => postFor(world, post, me))),
  // What most people like comes first.
  'gallery/featured': visitor(paged, (paging, { me, ...world }) => {
    // Counts the likes once for each post before sorting, since likesOf goes through the whole
    // table. Every post gets a key, which is why the lookups below can do without a check for
    // undefined.
    const likes = new Map([...world.db.galleryPosts].map(({ id }) => [id, likesOf(world.db, id).length]))
    // Posts that nobody likes are left out: counts of 3, 0 and 5 give a list of two, 5 before 3.
    const ranked = [...world.db.galleryPosts].filter(({ id }) => likes.get(id)! > 0).sort((a, b) => likes.get(b.id)! - likes.get(a.id)!)
    return rankedPage(ranked, paging).map(post => postFor(world, post, me))
  }),
  'i/gallery/posts': member(paged, (paging, { me, ...world }) => postsBy(world, me.id, paging, me)),
  'users/gallery/posts': visitor({ ...paged, userId: text }, ({ userId, ...paging }, { me, ...world }) => postsBy(world, userId, paging, me)),
  'i/gallery/likes': member(paged, (paging, { me, ...world }) =>
    page(world.db.galleryLikes, paging, ({ userId }) => userId === me.id)
      .map(({ id, postId }) => ({ id, post: postFor(world, requirePost(world.db, postId), me) }))),

  'gallery/posts/show': visitor(ofPost, ({ postId }, { me, ...world }) => postFor(world, requirePost(world.db, postId), me)),
  'gallery/posts/create': member(settings, (given, { me, ...world }) => {
    // Goes through the files before anything is stored, so a failure here leaves no post behind.
    given.fileIds.forEach(id => ownFile(world.db, me, id))
    return postFor(world, addPost(world.db, me, given), me)
  }),
  'gallery/posts/update': member({ ...ofPost, ...settings }, ({ postId, ...given }, { me, db }) => {
    const post = ownPost(db, postId, me)
    given.fileIds.forEach(id => ownFile(db, me, id))
    // readSettings runs before the assignment starts, so settings that it refuses leave the stored
    // post as it was. The record is changed in place and keeps its id, author and likes.
    Object.assign(post, readSettings(given))
  }),
  'gallery/posts/delete': member(ofPost, ({ postId }, { me, db }) => {
    db.galleryPosts.delete(ownPost(db, postId, me).id)
    // The likes have to go with their post: the list of somebody's likes calls requirePost for
    // each, and one left over would make it fail with NO_SUCH_POST.
    db.galleryLikes.deleteWhere(like => like.postId === postId)
  }),
  'gallery/posts/like': member(ofPost, ({ postId }, { me, db }) => {
    const { id } = requirePost(db, postId)
    // One like for each person and post, which keeps likedCount a number of people.
    if (likesOf(db, id).some(({ userId }) => userId === me.id))
      fail('ALREADY_DONE')
    db.galleryLikes.add({ id: newId(), userId: me.id, postId: id })
  }),
  'gallery/posts/unlike': member(ofPost, ({ postId }, { me, db }) => {
    // Removing and checking are one step: if nothing was removed, there was no like. An unknown
    // post therefore gives NOT_DONE_YET here, not NO_SUCH_POST.
    if (!db.galleryLikes.deleteWhere(like => like.postId === postId && like.userId === me.id))
      fail('NOT_DONE_YET')
  }),
}

function readSettings({ title, ...others }: Settings) {
  const settings = { title: requireName(title), ...others }
  // A post holds 1 to 32 files. None gives PICTURE_MISSING, and 33 give INVALID_PARAM.
  if (!others.fileIds.length)
    fail('PICTURE_MISSING')
  if (others.fileIds.length > mostFiles)
    fail('INVALID_PARAM', { param: 'fileIds' })
  return settings
}

function addPost(db: Database, { id: userId }: Person, given: Settings): StoredPost {
  return db.galleryPosts.add({ id: newId(), createdAt: now().toISOString(), userId, ...readSettings(given) })
}

function likesOf(db: Database, postId: string) {
  return db.galleryLikes.filter(like => like.postId === postId)
}

function postsBy(world: World, userId: string, paging: Parameters<typeof page>[1], me: Person | null) {
  return page(world.db.galleryPosts, paging, post => post.userId === userId).map(post => postFor(world, post, me))
}

/**
 * Takes userId and fileIds out of the record and gives the person and the files in their place. An
 * id whose file is gone is skipped, so a post may show fewer pictures than it lists. For a visitor
 * me?.id is undefined, which matches no like, so isLiked is false.
 */
function postFor(world: World, { userId, fileIds, ...post }: StoredPost, me: Person | null): GalleryPost {
  const likes = likesOf(world.db, post.id)
  return {
    ...post,
    files: fileIds.flatMap(id => world.db.files.get(id) ?? []).map(file => fileFor(world, file)),
    user: userLite(world, world.db.people.get(userId)!),
    isLiked: likes.some(like => like.userId === me?.id),
    likedCount: likes.length,
  }
}

function requirePost(db: Database, postId: string): StoredPost {
  return db.galleryPosts.get(postId) ?? fail('NO_SUCH_POST')
}

function ownPost(db: Database, postId: string, me: Person): StoredPost {
  // Existence is checked first, so a missing post gives NO_SUCH_POST and somebody else's gives
  // ACCESS_DENIED.
  const post = requirePost(db, postId)
  return post.userId === me.id ? post : fail('ACCESS_DENIED')
}
