/*
 * Opens the cropping dialog for a file and resolves with what its `ok` event hands over.
 */
import type { DriveFile } from '@/core/api/records/drive'
import { openPopup } from '@/core/popups/popupLayer'

export function cropImage(file: DriveFile, { aspectRatio }: { aspectRatio: number }): Promise<DriveFile> {
  return new Promise((resolve) => {
    openPopup(() => import('./OvCropperDialog.vue'), { file, aspectRatio }, { ok: resolve }, 'closed')
  })
}
