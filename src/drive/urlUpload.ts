import type { Attachment } from './attachments'
import type { DriveFile } from '@/core/api/records/drive'
import { apiRequest } from '@/core/api/request'
import { inTime } from '@/core/inTime'
import { askText, showAlert, showError } from '@/core/popups/dialogs'
import { appStream } from '@/core/stream/appStream'
import { i18n } from '@/locales/i18n'
import { uploading } from './attachments'
import { showUploadFailure } from './uploader'

/**
 * Lets the server fetch a file. Resolves when it has agreed to; the file itself comes when it is there.
 * Rejects when the server refuses.
 */
export async function uploadFromUrl(
  url: string,
  folderId?: string | null,
  description?: { name: string, comment: string },
): Promise<{ file: Promise<DriveFile> }> {
  const marker = String(Math.random())
  const connection = appStream.useChannel('main')
  const file = new Promise<DriveFile>((resolve) => {
    connection.on('urlUploadFinished', (finished) => {
      if (finished.marker !== marker)
        return
      connection.dispose()
      resolve(finished.file)
    })
  })
  try {
    await apiRequest('drive/files/upload-from-url', { url, folderId: folderId ?? undefined, marker, ...description })
  }
  catch (error) {
    connection.dispose()
    throw error
  }
  return { file }
}

/** The server says nothing when it can't get at a file. */
const longestFetch = 10 * 60_000

/** Asks for an address and has it fetched. Gives nothing when the server refuses, or people think better of it. */
export async function askForUrlUpload(folderId: string | null): Promise<Attachment[]> {
  const { canceled, result: url } = await askText({
    title: i18n.ts.uploadFromUrl,
    type: 'url',
    placeholder: i18n.ts.uploadFromUrlDescription,
  })
  if (canceled || !url)
    return []
  try {
    const { file } = await uploadFromUrl(url, folderId)
    showAlert({ title: i18n.ts.uploadFromUrlRequested, text: i18n.ts.uploadFromUrlMayTakeTime })
    return [uploading(url, inTime(file, longestFetch).catch(() => {
      showUploadFailure(new Error(i18n.ts.serverIsDead))
      return null
    }))]
  }
  catch (error) {
    showError(error)
    return []
  }
}
