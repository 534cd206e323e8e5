import type { Attachment } from './attachments'
import type { DriveFile, DriveFolder } from '@/core/api/records/drive'
import type { UploadEntry } from '@/core/uploads'
import { reactive } from 'vue'
import { $i } from '@/core/account/account'
import { announce } from '@/core/announce'
import { errorText } from '@/core/api/errorText'
import { finishBeforeReload } from '@/core/client'
import { showAlert } from '@/core/popups/dialogs'
import { $store } from '@/core/stores/preferences'
import { taskQueue } from '@/core/taskQueue'
import { plain } from '@/core/text/plain'
import { uploads } from '@/core/uploads'
import { i18n } from '@/locales/i18n'
import { uploading } from './attachments'
import { sendToDrive } from './sendToDrive'
import { shrinkPicture } from './shrinkPicture'

// A holiday's photos, all decoded at once, fill the memory of a phone.
const shrinkInTurn = taskQueue(1)
// A browser has six connections to a server: some are left for everything else.
const sendInTurn = taskQueue(4)

/** For a file that people have chosen: they are told when it's refused. */
export function uploadChosen(file: File, folder?: DriveFolder | string | null, name = file.name, keepOriginal?: boolean): Attachment {
  return uploading(name, uploadToDrive(file, folder, name, keepOriginal).catch((error) => {
    showUploadFailure(error)
    return null
  }))
}

/** Puts a file into the drive, in the root unless a folder is given, and into that of another account with its credential. */
export function uploadToDrive(...args: Parameters<typeof prepareAndSend>): Promise<DriveFile> {
  const upload = prepareAndSend(...args)
  finishBeforeReload(upload)
  return upload
}

async function prepareAndSend(
  file: Blob,
  folder?: DriveFolder | string | null,
  name?: string,
  keepOriginal = $store.state.keepOriginalUploading,
  credential = $i?.token,
): Promise<DriveFile> {
  const entry: UploadEntry = reactive({
    id: String(Math.random()),
    name: name || (file instanceof File && file.name) || 'untitled',
    img: URL.createObjectURL(file),
  })
  uploads.value.push(entry)
  try {
    // A file that is gone or locked would fail in the middle of the request, for no visible reason.
    await file.slice(0, 1).arrayBuffer()
    const content = keepOriginal ? file : await prepare(file, entry)
    const form = new FormData()
    form.append('force', 'true')
    form.append('file', content)
    form.append('name', entry.name)
    const folderId = typeof folder === 'string' ? folder : folder?.id
    if (folderId)
      form.append('folderId', folderId)
    const uploaded = await sendInTurn(() => sendToDrive(form, (sent, total) =>
      Object.assign(entry, { progressValue: sent, progressMax: total }), credential))
    announce(i18n.ts._notification.fileUploaded)
    return uploaded
  }
  finally {
    uploads.value = uploads.value.filter(({ id }) => id !== entry.id)
    URL.revokeObjectURL(entry.img)
  }
}

/** How a picture is encoded anew before it goes up, by its MIME type. */
const uploadCompressionTable: Record<string, { quality: number, type: string } | undefined> = {
  'image/jpeg': { quality: 0.85, type: 'image/jpeg' },
  'image/webp': { quality: 0.85, type: 'image/png' },
  'image/svg+xml': { quality: 1, type: 'image/png' },
}

const mimeTypeExtensions: Record<string, string | undefined> = {
  'image/webp': 'webp',
  'image/jpeg': 'jpg',
  'image/png': 'png',
  'image/avif': 'avif',
}

/** Pictures go up smaller and encoded anew, most other files as they are. */
async function prepare(file: Blob, entry: UploadEntry): Promise<Blob> {
  const encoding = uploadCompressionTable[file.type]
  if (!encoding)
    return file
  try {
    const picture = await shrinkInTurn(() => shrinkPicture(file, encoding.type, encoding.quality))
    if (encoding.type !== file.type)
      entry.name += `.${mimeTypeExtensions[encoding.type]}`
    return picture
  }
  catch (error) {
    console.error('Failed to resize image', error)
    return file
  }
}

export function showUploadFailure(error: unknown) {
  return showAlert({ type: 'error', title: i18n.ts.failedToUpload, text: plain(refusalText(error)) })
}

/** Why the server doesn't take a file, for people. */
export function refusalText(error: unknown): string {
  const { id, code, message } = error as { id?: string, code?: string, message?: string }
  if (id === 'bec5bd69-fba3-43c9-b4fb-2894b66ad5d2')
    return i18n.ts.cannotUploadBecauseInappropriate
  if (id === 'd08dbc37-a6a9-463a-8c47-96c32ab5f064')
    return i18n.ts.cannotUploadBecauseNoFreeSpace
  // The browser's own errors have a number for a code.
  return [message, code, id].filter(line => typeof line === 'string' && line).join('\n') || errorText(error)
}
