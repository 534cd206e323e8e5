/*
 * Shows a menu of sources and turns whichever is pressed into attachments. Local files, photos and
 * URLs have yet to get into the drive, while files picked from the drive are wrapped by `attached`
 * as already there. Cancelling, or closing the menu, gives an empty list rather than a rejection.
 */
import type { Attachment } from './attachments'
import { ref } from 'vue'
import { choosePhonePhotos, takePhonePhoto } from '@/core/platform/camera'
import { isNativePlatform } from '@/core/platform/platform'
import { openPopupMenu, showAlert } from '@/core/popups/dialogs'
import { $store } from '@/core/stores/preferences'
import { i18n } from '@/locales/i18n'
import { attached } from './attachments'
import { chooseLocalFiles } from './chooseLocalFiles'
import { pickDriveFiles } from './pickDriveItems'
import { uploadChosen } from './uploader'
import { askForUrlUpload } from './urlUpload'

/** A menu of the places that a file can come from. Gives what has been chosen, which may be nothing, or still on its way. */
export async function pickFileFromSources(anchor: EventTarget | null, label?: string, multiple = false): Promise<Attachment[]> {
  // A copy of the preference: the switch in the menu counts for this choice alone and isn't
  // written back here.
  const keepOriginal = ref($store.state.keepOriginalUploading)

  // Runs once the files are chosen, so it sees the switch as people left it. The undefined name
  // lets `uploadChosen` take the file's own.
  const upload = (files: File[]) =>
    files.map(file => uploadChosen(file, $store.state.uploadFolder, undefined, keepOriginal.value))

  async function fromGallery() {
    const photos = await choosePhonePhotos(multiple).catch((error) => {
      if (String(error?.message).includes('User cancelled'))
        return []
      console.error('Error selecting from gallery:', error)
      showAlert({ type: 'error', text: i18n.ts.somethingHappened })
      return []
    })
    return upload(photos)
  }

  async function fromCamera() {
    // A failure and a cancelled shot are treated alike: logged, without an alert, and nothing is
    // chosen.
    const photos = await takePhonePhoto().then(photo => [photo], (error) => {
      console.error('Error capturing photo:', error)
      return []
    })
    return upload(photos)
  }

  return new Promise((resolve) => {
    // The source is called within the press itself, as the file chooser requires. Resolving with
    // its promise settles the matter at once: the empty list that follows when the menu closes is
    // ignored, even while the source is still waiting for people.
    const from = (source: () => Promise<Attachment[]>) => () => resolve(source())
    openPopupMenu([
      label ? { type: 'label', text: label } : undefined,
      { type: 'switch', text: i18n.ts.keepOriginalUploading, ref: keepOriginal },
      ...isNativePlatform
        ? [
            { text: i18n.ts.gallery, icon: 'ph-device-mobile-bold ph-lg', action: from(fromGallery) },
            { text: i18n.ts.capturePhoto, icon: 'ph-camera-bold ph-lg', action: from(fromCamera) },
          ]
        : [{ text: i18n.ts.upload, icon: 'ph-upload-simple-bold ph-lg', action: from(() => chooseLocalFiles(multiple).then(upload)) }],
      { text: i18n.ts.fromDrive, icon: 'ph-cloud-bold ph-lg', action: from(async () => (await pickDriveFiles(multiple)).map(attached)) },
      { text: i18n.ts.uploadFromUrl, icon: 'ph-link-simple-bold ph-lg', action: from(() => askForUrlUpload($store.state.uploadFolder)) },
    ], anchor).then(() => resolve([]))
  })
}
