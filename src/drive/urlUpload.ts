import type { DriveFile } from '@/core/api/records/drive'
import { apiRequest } from '@/core/api/request'
import { askText, showAlert, showError } from '@/core/popups/dialogs'
import { appStream } from '@/core/stream/appStream'
import { i18n } from '@/locales/i18n'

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

/** Asks for an address and has it fetched. Resolves with the file once it is there, or with an empty list. */
export async function askForUrlUpload(folderId: string | null, onUpload?: (upload: Promise<DriveFile[]>) => void): Promise<DriveFile[]> {
  const { canceled, result: url } = await askText({
    title: i18n.ts.uploadFromUrl,
    type: 'url',
    placeholder: i18n.ts.uploadFromUrlDescription,
  })
  if (canceled || !url)
    return []
  try {
    const { file } = await uploadFromUrl(url, folderId)
    const upload = file.then(file => [file])
    onUpload?.(upload)
    showAlert({ title: i18n.ts.uploadFromUrlRequested, text: i18n.ts.uploadFromUrlMayTakeTime })
    return await upload
  }
  catch (error) {
    showError(error)
    return []
  }
}
