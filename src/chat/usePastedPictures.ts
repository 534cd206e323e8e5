/*
 * Takes pictures out of a paste and uploads them through a queue that runs one at a time.
 * `uploads` holds an entry for a picture from the start of its upload until it ends or is hidden,
 * and `add` receives the files that come out.
 */
import type { DriveFile } from '@/core/api/records/drive'
import { v4 as uuid } from 'uuid'
import { ref } from 'vue'
import { showAlert } from '@/core/popups/dialogs'
import { $store } from '@/core/stores/preferences'
import { taskQueue } from '@/core/taskQueue'
import { uploadChosen } from '@/drive/uploader'
import { i18n } from '@/locales/i18n'

/** Puts pasted pictures into the drive, one after the other. */
export function usePastedPictures(add: (files: DriveFile[]) => void) {
  const uploads = ref<{ id: string, name: string }[]>([])
  const inTurn = taskQueue(1)

  function paste(event: ClipboardEvent): void {
    // The clipboard can only be read during the event.
    const pictures = [...event.clipboardData?.items ?? []].flatMap(item => item.type.startsWith('image/') ? item.getAsFile() ?? [] : [])
    // Without a picture the event is left alone, so pasted text still goes into the field.
    if (!pictures.length)
      return
    event.preventDefault()
    pictures.forEach(picture => inTurn(() => upload(picture)))
  }

  async function upload(picture: File): Promise<void> {
    const id = uuid()
    uploads.value.push({ id, name: picture.name })
    const uploaded = await uploadChosen(picture, $store.state.uploadFolder)
    add(uploaded)
    if (!uploaded.length)
      showAlert({ type: 'error', text: i18n.ts._messaging.cannotUpload })
    hide(id)
  }

  /** The picture still arrives. */
  function hide(id: string): void {
    // An id that is no longer there changes nothing, so the end of an upload may hide what
    // somebody has hidden before.
    uploads.value = uploads.value.filter(upload => upload.id !== id)
  }

  return { uploads, paste, hide }
}
