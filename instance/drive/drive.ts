import type { Database } from '../database'
import type { Person } from '../users/records'
import type { World } from '../world'
import type { StoredFile, StoredFolder } from './records'
import type { DriveFile, DriveFolder } from '@/core/api/records/drive'
import { createHash } from 'node:crypto'
import { randomText } from '../account/credentials'
import { now } from '../clock'
import { fail } from '../errors'
import { newId } from '../ids'
import { fileFor } from './fileView'
import { pictureSize, typeOfContent } from './pictureFormat'

/** All uploads stand in memory, and together in one file. */
const mostBytesOfAll = 1_000_000_000

export interface Upload {
  content: Uint8Array
  name: string
  /** as the sender calls it; pictures are looked at */
  type: string
  folderId?: string | null
  isSensitive?: boolean
  comment?: string | null
}

/** Stores an upload and shows it in every open drive of its owner. */
export function storeUpload(world: World, owner: Person, { content, name, type, folderId, isSensitive, comment }: Upload): DriveFile {
  const { db } = world
  const bytesOf = (files: StoredFile[]) => files.reduce((sum, { size }) => sum + size, 0)
  const used = bytesOf(db.files.filter(({ userId }) => userId === owner.id))
  const capacityMb = db.moderationNotes.get(owner.id)?.overrideMb ?? world.meta.driveCapacityPerLocalUserMb
  if (used + content.length > capacityMb * 1024 * 1024 || bytesOf([...db.files]) + content.length > mostBytesOfAll)
    fail('NO_FREE_SPACE')
  // Whoever has the address sees the file, so nobody may guess it.
  const url = `/files/${randomText()}`
  const realType = typeOfContent(content) ?? type
  const isPicture = realType.startsWith('image/')
  return addFile(world, owner, {
    id: newId(),
    name: name.trim().slice(0, 200) || 'untitled',
    type: realType,
    size: content.length,
    md5: createHash('md5').update(content).digest('hex'),
    isSensitive: isSensitive ?? false,
    blurhash: null,
    properties: pictureSize(content) ?? {},
    url,
    thumbnailUrl: isPicture ? url : null,
    comment: comment || null,
    folderId: folderId ? ownFolder(db, owner, folderId).id : null,
    content,
  })
}

export function addFile(world: World, owner: Person, file: Omit<StoredFile, 'userId' | 'createdAt'>): DriveFile {
  const added = fileFor(world, world.db.files.add({ ...file, userId: owner.id, createdAt: now().toISOString() }))
  world.stream.tell(owner.id, 'drive', 'fileCreated', added)
  world.stream.tell(owner.id, 'main', 'driveFileCreated', added)
  return added
}

/** Moderators look after everybody's files. */
export function ownFile(db: Database, me: Person, fileId: string): StoredFile {
  const file = db.files.get(fileId)
  return file && (file.userId === me.id || me.isAdmin || me.isModerator) ? file : fail('NO_SUCH_FILE')
}

export function ownFolder(db: Database, me: Person, folderId: string): StoredFolder {
  const folder = db.folders.get(folderId)
  return folder?.userId === me.id ? folder : fail('NO_SUCH_FOLDER')
}

/** A folder with all that it stands in, up to the root. */
export function folderFor(db: Database, { userId, ...folder }: StoredFolder): DriveFolder {
  const parent = db.folders.get(folder.parentId)
  return { ...folder, ...(parent ? { parent: folderFor(db, parent) } : {}) }
}
