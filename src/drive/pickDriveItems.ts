import type { DriveFile, DriveFolder } from '@/core/api/records/drive'
import { openPopup, untilClosed } from '@/core/popups/popupLayer'

/** Gives nothing when the dialog is left without a choice. */
function pickDriveItems<Item extends DriveFile | DriveFolder>(type: 'file' | 'folder', multiple = false): Promise<Item[] | undefined> {
  return new Promise((resolve) => {
    untilClosed(closed => openPopup(() => import('./OvDriveSelectDialog.vue'), { type, multiple }, {
      done: items => resolve(items as Item[] | undefined),
      closed,
    })).then(() => resolve(undefined))
  })
}

export const pickDriveFiles = async (multiple?: boolean): Promise<DriveFile[]> => await pickDriveItems<DriveFile>('file', multiple) ?? []

/** Null is the root; nothing, when none was chosen. */
export async function pickDriveFolder(): Promise<DriveFolder | null | undefined> {
  const folders = await pickDriveItems<DriveFolder>('folder')
  return folders && (folders[0] ?? null)
}
