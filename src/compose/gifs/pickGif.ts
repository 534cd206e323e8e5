import type { DriveFile } from '@/core/api/records/drive'
import { elementOf, openPopup } from '@/core/popups/popupLayer'

/** Nothing comes of it when people choose none. */
export function pickGif(anchor: EventTarget | null): Promise<DriveFile> {
  return new Promise((done) => {
    openPopup(() => import('./PfGifPickerDialog.vue'), { src: elementOf(anchor) }, { done }, 'closed')
  })
}
