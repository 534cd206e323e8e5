import type { Outbox } from './Outbox'
import type { DriveFile } from '@/core/api/records/drive'
import { showAlert } from '@/core/popups/dialogs'
import { $store } from '@/core/stores/preferences'
import { taskQueue } from '@/core/taskQueue'
import { uploading } from '@/drive/attachments'
import { uploadChosen } from '@/drive/uploader'
import { i18n } from '@/locales/i18n'

const inTurn = taskQueue(1)

/** Puts pasted pictures into the drive, one after the other, and into the message that is being written. */
export function pastePictures(event: ClipboardEvent, outbox: Outbox): void {
  // The clipboard can only be read during the event.
  const pictures = [...event.clipboardData?.items ?? []].flatMap(item => item.type.startsWith('image/') ? item.getAsFile() ?? [] : [])
  if (!pictures.length)
    return
  event.preventDefault()
  outbox.attach(pictures.map(picture => uploading(picture.name, inTurn(() => upload(picture)))))
}

async function upload(picture: File): Promise<DriveFile | null> {
  const uploaded = await uploadChosen(picture, $store.state.uploadFolder).arrival ?? null
  if (!uploaded)
    showAlert({ type: 'error', text: i18n.ts._messaging.cannotUpload })
  return uploaded
}
