import type { DriveFile } from '@/core/api/records/drive'
import { $i } from '@/core/account/account'
import { apiUrl } from '@/core/instance/address'
import { $store } from '@/core/stores/preferences'
import { i18n } from '@/locales/i18n'

/** So long nothing may move: large files take hours, and the server looks through them before it answers. */
const longestPause = 120_000

/**
 * Sends a file as a form of its own and resolves with what the server made of it.
 * Rejects with the server's error record, or with an `Error` when there was no proper answer.
 */
export function sendToDrive(form: FormData, onProgress?: (sent: number, total: number) => void, credential = $i?.token): Promise<DriveFile> {
  return new Promise((resolve, reject) => {
    // `fetch` tells no progress.
    const request = new XMLHttpRequest()
    request.open('POST', `${apiUrl}/drive/files/create`)
    request.setRequestHeader('Authorization', `Bearer ${credential}`)
    request.responseType = 'json'
    let patience: ReturnType<typeof setTimeout>
    const waitOn = () => {
      clearTimeout(patience)
      patience = setTimeout(() => request.abort(), longestPause)
    }
    waitOn()
    request.onloadend = () => clearTimeout(patience)
    request.upload.onprogress = ({ lengthComputable, loaded, total }) => {
      waitOn()
      if (lengthComputable)
        onProgress?.(loaded, total)
    }
    request.onload = () => {
      const answer = request.response
      if (request.status === 200 && answer)
        resolve(answer)
      else
        reject(answer?.error ?? new Error(withoutAnswer(request)))
    }
    request.onerror = request.onabort = request.ontimeout = () => reject(new Error(i18n.ts.serverIsDead))
    request.send(form)
  })
}

/** For a picture that was made here: it goes where people want their uploads. */
export function storePicture(picture: Blob, name: string): Promise<DriveFile> {
  const form = new FormData()
  form.append('file', picture, name)
  if ($store.state.uploadFolder)
    form.append('folderId', $store.state.uploadFolder)
  return sendToDrive(form)
}

/** A gateway says so when the server behind it is down. */
function withoutAnswer({ status, statusText }: XMLHttpRequest): string {
  const text = [502, 503, 504].includes(status) ? i18n.ts.serverIsDead : i18n.ts.somethingHappened
  return `${text}\n${status} ${statusText}`
}
