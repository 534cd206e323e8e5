import type { DriveFile } from '@/core/api/records/drive'
import { apiRequest } from '@/core/api/request'
import { refusalText, uploadToDrive } from '@/drive/uploader'
import { i18n } from '@/locales/i18n'

/** By credential and file, as people have it: a note that is refused is sent again with the same copies. */
const copies = new Map<string, Promise<DriveFile>>()

/** A note takes only files of its own author. Another account of this device gets copies of them. */
export function filesForAccount(files: DriveFile[], credential: string): Promise<DriveFile[]> {
  return Promise.all(files.map((file) => {
    const key = JSON.stringify([credential, file.id, file.name, file.comment, file.isSensitive])
    const copy = copies.get(key) ?? copyFile(file, credential)
    copies.set(key, copy)
    copy.catch(() => copies.delete(key))
    return copy
  }))
}

async function copyFile({ url, name, comment, isSensitive }: DriveFile, credential: string): Promise<DriveFile> {
  const answer = await fetch(url).catch(() => undefined)
  if (!answer?.ok)
    throw new Error(i18n.ts.failedToUpload)
  const copy = await uploadToDrive(await answer.blob(), null, name, true, credential).catch((error) => {
    throw new Error(refusalText(error))
  })
  return comment || isSensitive
    ? apiRequest('drive/files/update', { fileId: copy.id, comment, isSensitive }, credential)
    : copy
}
