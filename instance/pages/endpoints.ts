/*
 * Answers the requests about pages: showing, listing, writing and liking them. Reading goes
 * through `isOpenTo`, which hides private pages from all but their author, while changes go
 * through `ownPage`. `pageFor` then builds the answer from the stored page, its likes and the
 * files of its author. Likes stand in a table of their own and are counted when asked for, so
 * whatever deletes a page must delete its likes too.
 */
import type { Database } from '../database'
import type { Answers } from '../endpoint'
import type { Person } from '../users/records'
import type { World } from '../world'
import type { StoredPage } from './records'
import type { PageEndpoints } from '@/core/api/endpoints/pages'
import type { PageDocument, PageSettings } from '@/core/api/records/page'
import { parseAcct } from '@/core/text/acct'
import { now } from '../clock'
import { ownFile } from '../drive/drive'
import { fileFor } from '../drive/fileView'
import { member, visitor } from '../endpoint'
import { fail } from '../errors'
import { newId } from '../ids'
import { page, rankedPage } from '../paging'
import { anything, listOf, oneOf, optional, orNull, paged, shortText, text, yesOrNo } from '../parameters'
import { findPerson, userLite } from '../users/people'
import { ownPage } from './records'

export { tables } from './records'
export { addSamples } from './samplePages'

/**
 * Shared by creating and updating. None of these may be left out, so an update sends the whole set
 * again, with null for no summary or picture.
 */
const settings = {
  title: shortText,
  name: shortText,
  summary: orNull(shortText),
  font: oneOf(['serif', 'sans-serif']),
  script: text,
  content: listOf(anything),
  variables: listOf(anything),
  alignCenter: yesOrNo,
  hideTitleWhenPinned: yesOrNo,
  isPublic: yesOrNo,
  eyeCatchingImageId: orNull(text),
}

export const endpoints: Answers<PageEndpoints> = {
  'pages/show': visitor([{ pageId: text }, { name: text, username: text }], (params, { me, ...world }) => {
    const { db } = world
    // The form that fits was chosen by its first name, so `pageId` is there or else both `name`
    // and `username` are.
    if ('pageId' in params)
      return pageFor(world, requirePage(db, me, params.pageId), me)
    const { username, host } = parseAcct(params.username)
    // An unknown author or name hands on an undefined id, which ends in the same refusal as a
    // private page.
    const author = findPerson(db, username, host)
    return pageFor(world, requirePage(db, me, author && pageNamed(db, author, params.name)?.id), me)
  }),

  'pages/featured': visitor(paged, (paging, { me, ...world }) => {
    const likes = ({ id }: StoredPage) => likesOf(world.db, id).length
    // Goes by `isPublic` alone: authors don't find their own private pages here, unlike in the
    // lists that use `isOpenTo`.
    const popular = world.db.pages.filter(({ isPublic }) => isPublic).sort((a, b) => likes(b) - likes(a))
    return rankedPage(popular, paging).map(found => pageFor(world, found, me))
  }),
  'users/pages': visitor({ ...paged, userId: text }, ({ userId, ...paging }, { me, ...world }) =>
    page(world.db.pages, paging, found => found.userId === userId && isOpenTo(found, me)).map(found => pageFor(world, found, me))),
  'i/pages': member(paged, (paging, { me, ...world }) =>
    page(world.db.pages, paging, ({ userId }) => userId === me.id).map(found => pageFor(world, found, me))),
  'i/page-likes': member(paged, (paging, { me, ...world }) =>
    page(world.db.pageLikes, paging, ({ userId, pageId }) => userId === me.id && isOpenTo(world.db.pages.get(pageId)!, me))
      .map(({ id, pageId }) => ({ id, page: pageFor(world, world.db.pages.get(pageId)!, me) }))),

  'pages/create': member(settings, (given, { me, ...world }) => {
    checkSettings(world.db, me, given)
    // One moment for both dates, so a page that was never changed has equal ones.
    const createdAt = now().toISOString()
    return pageFor(world, world.db.pages.add({ ...given, id: newId(), userId: me.id, createdAt, updatedAt: createdAt }), me)
  }),
  'pages/update': member({ pageId: text, ...settings }, ({ pageId, ...given }, { me, db }) => {
    const changed = ownPage(db, me, pageId)
    // The id of the page goes along so that it may keep its own name. Both checks come before the
    // assignment, so a refused update changes nothing.
    checkSettings(db, me, given, pageId)
    Object.assign(changed, given, { updatedAt: now().toISOString() })
  }),
  'pages/delete': member({ pageId: text }, ({ pageId }, { me, db }) => {
    // `ownPage` refuses before anything is deleted. The likes have to follow, because
    // 'i/page-likes' takes it for granted that each liked page exists; a pin would point to
    // nothing as well.
    db.pages.delete(ownPage(db, me, pageId).id)
    db.pageLikes.deleteWhere(like => like.pageId === pageId)
    if (me.pinnedPageId === pageId)
      me.pinnedPageId = null
  }),

  'pages/like': member({ pageId: text }, ({ pageId }, { me, db }) => {
    // Liking needs a page that is open to the person. Taking a like back doesn't, so it still
    // works after the author has made the page private.
    const { id } = requirePage(db, me, pageId)
    if (likesOf(db, id).some(({ userId }) => userId === me.id))
      fail('ALREADY_DONE')
    db.pageLikes.add({ id: newId(), userId: me.id, pageId: id })
  }),
  'pages/unlike': member({ pageId: text }, ({ pageId }, { me, db }) => {
    if (!db.pageLikes.deleteWhere(like => like.pageId === pageId && like.userId === me.id))
      fail('NOT_DONE_YET')
  }),
  // Nobody listens to these events here.
  'page-push': member({ pageId: text, event: text, var: optional(anything) }, ({ pageId }, { me, db }) => void requirePage(db, me, pageId)),
}

function pageFor(world: World, page: StoredPage, me: Person | null): PageDocument {
  const { db } = world
  const likes = likesOf(db, page.id)
  const image = db.files.get(page.eyeCatchingImageId)
  // A block can name any file id. Ids without a file drop out, and so do files that aren't the
  // author's, or else a page could show a stranger's file. `isLiked` is missing for visitors, who
  // can't like anything.
  return {
    ...page,
    user: userLite(world, db.people.get(page.userId)!),
    eyeCatchingImage: image ? fileFor(world, image) : null,
    attachedFiles: [...new Set(fileIdsIn(page.content))]
      .flatMap(id => db.files.get(id) ?? [])
      .filter(({ userId }) => userId === page.userId)
      .map(file => fileFor(world, file)),
    likedCount: likes.length,
    ...(me && { isLiked: likes.some(({ userId }) => userId === me.id) }),
  }
}

/** Authors send any blocks that they like, also some that nobody has heard of. */
function fileIdsIn(content: unknown): string[] {
  const ids: string[] = []
  // A copy, because the loop appends to it and the content of the page must stay as it is.
  // Children come after all blocks that are already waiting: a section that holds image a,
  // followed by image b, gives b, then a.
  const blocks: any[] = Array.isArray(content) ? [...content] : []
  // The list grows while it's read.
  for (const block of blocks) {
    if (block?.type === 'image' && typeof block.fileId === 'string')
      ids.push(block.fileId)
    if (Array.isArray(block?.children))
      block.children.forEach((child: unknown) => blocks.push(child))
  }
  return ids
}

/**
 * Refuses a blank name, a second page of the same name by the same author, and a picture that
 * isn't the author's. Names are compared as they were sent, so spaces at the ends make a different
 * name; two authors may use the same one.
 */
function checkSettings(db: Database, me: Person, { name, eyeCatchingImageId }: PageSettings, pageId?: string) {
  if (!name.trim())
    fail('INVALID_PAGE_NAME', { param: 'name' })
  const namesake = pageNamed(db, me, name)
  // A new page has no id yet, so any namesake is in its way.
  if (namesake && namesake.id !== pageId)
    fail('NAME_ALREADY_EXISTS')
  if (eyeCatchingImageId)
    ownFile(db, me, eyeCatchingImageId)
}

function pageNamed(db: Database, author: Person, name: string) {
  return db.pages.find(page => page.userId === author.id && page.name === name)
}

function likesOf(db: Database, id: string) {
  return db.pageLikes.filter(({ pageId }) => pageId === id)
}

/**
 * For a visitor `me?.id` is undefined and equals no `userId`, which leaves the public pages.
 */
function isOpenTo({ isPublic, userId }: StoredPage, me: Person | null) {
  return isPublic || userId === me?.id
}

/**
 * A private page is refused just like a missing one, so the answer doesn't give away that it
 * exists.
 */
function requirePage(db: Database, me: Person | null, pageId: string | undefined) {
  const found = db.pages.get(pageId)
  return found && isOpenTo(found, me) ? found : fail('NO_SUCH_PAGE')
}
