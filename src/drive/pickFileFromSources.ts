import type { DriveFile } from '@/core/api/records/drive'
import { ref } from 'vue'
import { choosePhonePhotos, takePhonePhoto } from '@/core/platform/camera'
import { isNativePlatform } from '@/core/platform/platform'
import { openPopupMenu, showAlert } from '@/core/popups/dialogs'
import { $store } from '@/core/stores/preferences'
import { i18n } from '@/locales/i18n'
import { chooseLocalFiles } from './chooseLocalFiles'
import { pickDriveFile } from './pickDriveItems'
import { uploadToDrive } from './uploader'
import { askForUrlUpload } from './urlUpload'

export function pickFileFromSources(anchor: EventTarget | null, label: string | null | undefined, multiple: true, onUpload?: (upload: Promise<unknown>) => void): Promise<DriveFile[]>
export function pickFileFromSources(anchor: EventTarget | null, label: string | null | undefined, multiple: false): Promise<DriveFile>
/** A menu of the places that a file can come from. The promise never settles when none gives one. */
export function pickFileFromSources(anchor: EventTarget | null, label: string | null | undefined, multiple: boolean, onUpload?: (upload: Promise<unknown>) => void): Promise<DriveFile | DriveFile[]> {
  const keepOriginal = ref($store.state.keepOriginalUploading)

  return new Promise((resolve) => {
    const done = (files: DriveFile[]) => resolve(multiple ? files : files[0])

    /** What has gone up counts, even when another file is refused. */
    async function upload(files: File[]) {
      const uploads = files.map(file => uploadToDrive(file, $store.state.uploadFolder, undefined, keepOriginal.value))
      onUpload?.(Promise.all(uploads))
      const ends = await Promise.allSettled(uploads)
      const uploaded = ends.flatMap(end => end.status === 'fulfilled' ? [end.value] : [])
      if (uploaded.length)
        done(uploaded)
    }

    async function fromGallery() {
      const photos = await choosePhonePhotos(multiple).catch((error) => {
        if (String(error?.message).includes('User cancelled'))
          return []
        console.error('Error selecting from gallery:', error)
        showAlert({ type: 'error', text: i18n.ts.somethingHappened })
        return []
      })
      if (photos.length)
        await upload(photos)
    }

    async function fromCamera() {
      try {
        await upload([await takePhonePhoto()])
      }
      catch (error) {
        console.error('Error capturing photo:', error)
      }
    }

    async function fromUrl() {
      const file = await askForUrlUpload($store.state.uploadFolder, onUpload)
      if (file)
        done([file])
    }

    openPopupMenu([
      label ? { type: 'label', text: label } : undefined,
      { type: 'switch', text: i18n.ts.keepOriginalUploading, ref: keepOriginal },
      ...isNativePlatform
        ? [
            { text: i18n.ts.gallery, icon: 'ph-device-mobile-bold ph-lg', action: fromGallery },
            { text: i18n.ts.capturePhoto, icon: 'ph-camera-bold ph-lg', action: fromCamera },
          ]
        : [{ text: i18n.ts.upload, icon: 'ph-upload-simple-bold ph-lg', action: () => chooseLocalFiles(multiple, upload) }],
      { text: i18n.ts.fromDrive, icon: 'ph-cloud-bold ph-lg', action: () => (multiple ? pickDriveFile(true) : pickDriveFile().then(file => [file])).then(done) },
      { text: i18n.ts.uploadFromUrl, icon: 'ph-link-simple-bold ph-lg', action: fromUrl },
    ], anchor)
  })
}
