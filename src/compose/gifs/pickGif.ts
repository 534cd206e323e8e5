/*
 * Opens the GIF picker as a popup and turns its done event into a promise.
 */
import type { DriveFile } from '@/core/api/records/drive'
import { elementOf, openPopup } from '@/core/popups/popupLayer'

/** Gives null when the picker was finished without a GIF. */
export function pickGif(
  anchor: EventTarget | null,
  options: { manualShowing?: boolean | null } = {},
  onPicked?: (file: DriveFile) => void,
): Promise<DriveFile | null> {
  return new Promise((resolve) => {
    openPopup(() => import('./PfGifPickerDialog.vue'), { src: elementOf(anchor), ...options }, {
      done: (file) => {
        // A promise settles once, so if done comes again, only onPicked hears of the further file.
        if (file)
          onPicked?.(file)
        resolve(file ?? null)
      },
    }, 'closed')
  })
}
