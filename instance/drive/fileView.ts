import type { World } from '../world'
import type { StoredFile } from './records'
import type { DriveFile } from '@/core/api/records/drive'
import { userLite } from '../users/people'
import { addressOf } from '../world'

/** A stored file as clients see it: with its owner, without its content. */
export function fileFor(world: World, { content, userId, ...file }: StoredFile): DriveFile {
  const owner = world.db.people.get(userId)
  return {
    ...file,
    url: addressOf(world, file.url),
    thumbnailUrl: addressOf(world, file.thumbnailUrl),
    ...(owner ? { user: userLite(world, owner) } : {}),
  }
}
