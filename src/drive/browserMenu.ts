/*
 * Builds the menu for the folder that is open in the drive browser. The entries mix two moments:
 * the label, renaming and deletion hold on to the folder that was open when the menu was built,
 * while uploading from a URL and creating a folder read `folderId` when they are pressed.
 */
import type { Ref } from 'vue'
import type { useDriveFolder } from './useDriveFolder'
import type { DriveFolder } from '@/core/api/records/drive'
import type { MenuItem } from '@/core/popups/menuItem'
import { apiRequest } from '@/core/api/request'
import { i18n } from '@/locales/i18n'
import { giveName } from '@/ui/form/giveName'
import { makeOnce } from '@/ui/form/makeOnce'
import { deleteFolder, renameFolder } from './driveActions'
import { askForUrlUpload } from './urlUpload'

/** What can be done with the open folder, and put into it. */
export function browserMenu(
  { folderId, folder, open, putFolder }: ReturnType<typeof useDriveFolder>,
  keepOriginal: Ref<boolean>,
  chooseFiles: () => void,
): MenuItem[] {
  async function createFolder() {
    // Read before the name is asked for, so the new folder goes where the dialog was opened, even
    // if another folder is open by the time of the answer. The root's null becomes undefined.
    const parentId = folderId.value ?? undefined
    const make = makeOnce(
      (settings: { name: string }) => apiRequest('drive/folders/create', { ...settings, parentId }),
      () => apiRequest('drive/folders', { folderId: parentId }),
    )
    await giveName({ title: i18n.ts.createFolder, placeholder: i18n.ts.folderName }, name => make({ name }).then(putFolder))
  }

  async function deleteOpenFolder(opened: DriveFolder) {
    // The server's event may have led out of it already.
    if (await deleteFolder(opened) && folderId.value === opened.id)
      open(opened.parentId)
  }

  // Empty at the root: then the label is the drive's own name, and there is nothing to rename or
  // delete.
  const opened = folder.value
  return [
    { type: 'switch', text: i18n.ts.keepOriginalUploading, ref: keepOriginal },
    null,
    { type: 'label', text: i18n.ts.addFile },
    { text: i18n.ts.upload, icon: 'ph-upload-simple-bold ph-lg', action: chooseFiles },
    { text: i18n.ts.fromUrl, icon: 'ph-link-simple-bold ph-lg', action: () => askForUrlUpload(folderId.value) },
    null,
    { type: 'label', text: opened?.name ?? i18n.ts.drive },
    ...opened
      ? [
          { text: i18n.ts.renameFolder, icon: 'ph-cursor-text-bold ph-lg', action: () => renameFolder(opened) },
          { text: i18n.ts.deleteFolder, icon: 'ph-trash-bold ph-lg', action: () => deleteOpenFolder(opened) },
        ]
      : [],
    { text: i18n.ts.createFolder, icon: 'ph-folder-notch-plus-bold ph-lg', action: createFolder },
  ]
}
