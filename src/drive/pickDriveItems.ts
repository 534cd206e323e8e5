import type { DriveFile, DriveFolder } from '@/core/api/records/drive'
import { openPopup } from '@/core/popups/popupLayer'

interface DriveItems {
  file: DriveFile
  folder: DriveFolder
}

function pickDriveItems<T extends keyof DriveItems>(type: T, multiple: boolean): Promise<DriveItems[T][]> {
  return new Promise((resolve) => {
    openPopup(() => import('./OvDriveSelectDialog.vue'), { type, multiple }, {
      done: items => items && resolve(items as DriveItems[T][]),
    }, 'closed')
  })
}

export function pickDriveFile(multiple: true): Promise<DriveFile[]>
export function pickDriveFile(multiple?: false): Promise<DriveFile>
export async function pickDriveFile(multiple = false): Promise<DriveFile | DriveFile[]> {
  const files = await pickDriveItems('file', multiple)
  return multiple ? files : files[0]
}

export function pickDriveFolder(multiple: true): Promise<DriveFolder[]>
/** Nothing: the root. */
export function pickDriveFolder(multiple?: false): Promise<DriveFolder | undefined>
export async function pickDriveFolder(multiple = false): Promise<DriveFolder | DriveFolder[] | undefined> {
  const folders = await pickDriveItems('folder', multiple)
  return multiple ? folders : folders[0]
}
