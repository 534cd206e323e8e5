/*
 * Answers the requests on the drive: listing, uploading, changing and deleting files and folders.
 * ownFile and ownFolder check who may touch a record and hand out the stored one, which is then
 * changed in place. After a change, the owner's open drives hear of it through the stream, with
 * the new view or, for a deletion, just the id. New files leave that to addFile.
 */
import type { Answers } from '../endpoint'
import type { UploadedFile } from '../http/requests'
import type { Person } from '../users/records'
import type { World } from '../world'
import type { DriveEndpoints } from '@/core/api/endpoints/drive'
import type { DriveFile } from '@/core/api/records/drive'
import { member } from '../endpoint'
import { fail } from '../errors'
import { parseAddress } from '../http/http'
import { newId } from '../ids'
import { page } from '../paging'
import { optional, orNull, paged, requireName, shortText, text, uploadedFile, yesOrNo } from '../parameters'
import { addressOf } from '../world'
import { addFile, folderFor, ownFile, ownFolder, storeUpload } from './drive'
import { fileFor } from './fileView'
import { samplePictures } from './samplePictures'

export { tables } from './records'

/** The one request that isn't JSON, but a form with a file. */
interface UploadEndpoint {
  'drive/files/create': { params: { file: UploadedFile, name?: string, folderId?: string }, result: DriveFile }
}

/**
 * Without a folderId, drive/files lists the root alone, because files there have null as their
 * folder. drive/stream goes through all folders.
 */
export const endpoints: Answers<DriveEndpoints & UploadEndpoint> = {
  'drive/files/create': member({ file: uploadedFile, name: optional(text), folderId: optional(text) }, ({ file, name, folderId }, { me, ...world }) =>
    storeUpload(world, me, { ...file, name: name || file.name, folderId })),
  'drive/files': member({ ...paged, folderId: optional(orNull(text)), type: optional(orNull(text)) }, ({ folderId = null, type, ...paging }, { me, ...world }) =>
    page(world.db.files, paging, file => file.userId === me.id && file.folderId === folderId && isOfType(file.type, type))
      .map(file => fileFor(world, file))),
  'drive/stream': member({ ...paged, type: optional(text) }, ({ type, ...paging }, { me, ...world }) =>
    page(world.db.files, paging, file => file.userId === me.id && isOfType(file.type, type)).map(file => fileFor(world, file))),
  'drive/files/show': member({ fileId: text }, ({ fileId }, { me, ...world }) => fileFor(world, ownFile(world.db, me, fileId))),
  'drive/files/update': member({ folderId: optional(orNull(text)), fileId: text, name: optional(shortText), isSensitive: optional(yesOrNo), comment: optional(orNull(text)) }, ({ fileId, ...changes }, { me, ...world }) => {
    // All checks come before Object.assign, so a refused request leaves the file as it was.
    const file = ownFile(world.db, me, fileId)
    if (changes.name !== undefined)
      requireName(changes.name)
    if (changes.folderId)
      ownFolder(world.db, me, changes.folderId)
    Object.assign(file, changes)
    // An empty caption is none.
    file.comment ||= null
    const updated = fileFor(world, file)
    // A moderator may be the one who changes the file, so the event goes to its owner and not to
    // the caller.
    world.stream.tell(file.userId, 'drive', 'fileUpdated', updated)
    return updated
  }),
  'drive/files/delete': member({ fileId: text }, ({ fileId }, { me, db, stream }) => {
    const { userId } = ownFile(db, me, fileId)
    db.files.delete(fileId)
    stream.tell(userId, 'drive', 'fileDeleted', fileId)
  }),
  'drive/files/upload-from-url': member({ folderId: optional(orNull(text)), url: text, marker: optional(orNull(text)), name: optional(shortText), comment: optional(orNull(text)) }, ({ url, marker = null, ...given }, { me, ...world }) => {
    // What can be refused is refused before the timer starts, while the caller can still get an
    // error.
    if (!/^https?:/.test(url) || !parseAddress(url, world.url))
      fail('INVALID_PARAM', { param: 'url' })
    if (given.folderId)
      ownFolder(world.db, me, given.folderId)
    // The file comes when it comes: the answer is out before.
    setTimeout(() => {
      try {
        const file = fetchedFile(world, me, url, given)
        // This comes on top of the events from addFile. The marker goes back as it came, so that
        // the client can tell which of its requests is done.
        world.stream.tell(me.id, 'main', 'urlUploadFinished', { marker, file })
      }
      catch (error) {
        // The drive is full, or the folder has been deleted since: nobody waits for an answer any more.
        console.warn(`${url} was not stored:`, error)
      }
    }, 100)
  }),
  'drive/files/caption-image': member({ url: text }, ({ url }) => {
    const name = url.split('/').pop()!.replace(/\.\w+$/, '')
    return samplePictures[name]?.description ?? 'A picture without people'
  }),

  'drive/folders': member({ ...paged, folderId: optional(orNull(text)) }, ({ folderId = null, ...paging }, { me, db }) =>
    page(db.folders, paging, ({ userId, parentId }) => userId === me.id && parentId === folderId)
      .map(({ userId, ...folder }) => folder)),
  'drive/folders/show': member({ folderId: text }, ({ folderId }, { me, db }) => folderFor(db, ownFolder(db, me, folderId))),
  'drive/folders/create': member({ name: optional(shortText), parentId: optional(orNull(text)) }, ({ name, parentId = null }, { me, db, stream }) => {
    if (parentId)
      ownFolder(db, me, parentId)
    const folder = folderFor(db, db.folders.add({ id: newId(), createdAt: new Date().toISOString(), name: name?.trim() || 'Untitled', parentId, userId: me.id }))
    stream.tell(me.id, 'drive', 'folderCreated', folder)
    return folder
  }),
  'drive/folders/update': member({ folderId: text, name: optional(shortText), parentId: optional(orNull(text)) }, ({ folderId, name, parentId }, { me, db, stream }) => {
    const folder = ownFolder(db, me, folderId)
    // Walks from the new parent up to the root. With C in B and B in A, moving A into C meets C, B
    // and then A itself, and fails. Such a ring would keep this loop and folderFor going without
    // end.
    for (let above = parentId ? ownFolder(db, me, parentId) : undefined; above; above = db.folders.get(above.parentId)) {
      if (above.id === folder.id)
        fail('RECURSIVE_NESTING')
    }
    // A blank name keeps the old one. For the parent, undefined means no change, while null moves
    // the folder to the root.
    folder.name = name?.trim() || folder.name
    if (parentId !== undefined)
      folder.parentId = parentId
    const updated = folderFor(db, folder)
    stream.tell(me.id, 'drive', 'folderUpdated', updated)
    return updated
  }),
  'drive/folders/delete': member({ folderId: text }, ({ folderId }, { me, db, stream }) => {
    ownFolder(db, me, folderId)
    // Looking one level down is enough, since a folder within already counts as content. So no
    // file or folder is left pointing to a parent that is gone.
    if (db.files.find(file => file.folderId === folderId) || db.folders.find(({ parentId }) => parentId === folderId))
      fail('FOLDER_NOT_EMPTY')
    db.folders.delete(folderId)
    stream.tell(me.id, 'drive', 'folderDeleted', folderId)
  }),
}

/** "image/*" takes every picture, "image/png" only these. */
function isOfType(type: string, wanted: string | null | undefined): boolean {
  return !wanted || type === wanted || (wanted.endsWith('/*') && type.startsWith(wanted.slice(0, -1)))
}

/** Nothing is fetched from outside: every address gives one of the sample pictures, the same one each time. */
function fetchedFile(world: World, me: Person, url: string, { folderId = null, name, comment = null }: { folderId?: string | null, name?: string, comment?: string | null }) {
  // The address of a file in this instance gives a copy of its content, which counts as a new
  // upload. Sample pictures have no content and go on below.
  const own = world.db.files.find(file => addressOf(world, file.url) === url)
  if (own?.content)
    return storeUpload(world, me, { content: own.content, type: own.type, name: name ?? own.name, folderId, comment })
  const names = Object.keys(samplePictures)
  const asked = names.find(picture => url.includes(`/${picture}.`))
  // An address that names no sample is reduced to a number: a sum of 1000 with 12 pictures gives
  // index 4. Adding or reordering samples changes which picture an address gets.
  const picture = asked ?? names[[...url].reduce((sum, character) => sum + character.charCodeAt(0), 0) % names.length]!
  // The sample's record comes first, so that the new id, name, folder and caption replace its own.
  return addFile(world, me, { ...samplePictures[picture]!.file, id: newId(), name: name || url.split('/').pop() || 'untitled', folderId, comment })
}
