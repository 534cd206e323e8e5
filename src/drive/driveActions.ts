/*
 * Holds what people can do with a single file or folder of the drive, and the two menus that offer
 * it. An action asks where it needs an answer, sends its request and shows a failure itself, so
 * callers needn't catch the server's refusals. They learn the outcome from the result where it
 * matters: false from `deleteFolder`, nothing from `moveFile` and `moveFolder`. No list is touched
 * here.
 */
import type { DriveFile, DriveFolder } from '@/core/api/records/drive'
import type { DialogResult } from '@/core/popups/dialogs'
import type { MenuItem } from '@/core/popups/menuItem'
import { apiRequest } from '@/core/api/request'
import { requestDeletion } from '@/core/api/requestDeletion'
import { askConfirm, askText, showError, showSuccess } from '@/core/popups/dialogs'
import { openPopup } from '@/core/popups/popupLayer'
import { $store } from '@/core/stores/preferences'
import { copyTextToClipboard } from '@/core/text/clipboard'
import { plain } from '@/core/text/plain'
import { i18n } from '@/locales/i18n'

// The browser's lists follow the server's events: what is changed here shows there without more ado.

const folderNotEmpty = 'b0fc8a17-963c-405d-bfbc-859a487295e1'

/**
 * Resolves after a failure too, once `showError` is through. That suits renaming and marking, but
 * not `describeFile`, whose `save` has to reject for the text to be offered again; its menu entry
 * therefore calls `apiRequest` directly.
 */
function updateFile(file: DriveFile, changes: { name?: string, isSensitive?: boolean }) {
  return apiRequest('drive/files/update', { fileId: file.id, ...changes }).catch(showError)
}

async function renameFile(file: DriveFile) {
  const { canceled, result: name } = await askText({
    title: i18n.ts.renameFile,
    placeholder: i18n.ts.inputNewFileName,
    default: file.name,
  })
  // An emptied name counts like a cancelled dialog: the file keeps the one it has.
  if (!canceled && name)
    await updateFile(file, { name })
}

/** Asks for a picture's text alternative and has it saved. Where that fails, people find their text again. */
export function describeFile(file: DriveFile, save: (comment: string | null) => Promise<unknown>, text = file.comment ?? '') {
  openPopup(() => import('./OvMediaCaption.vue'), {
    title: i18n.ts.describeFile,
    input: { placeholder: i18n.ts.inputNewDescription, default: text },
    image: file,
  }, {
    async done(answer: DialogResult<string>) {
      if (answer.canceled)
        return
      try {
        // An emptied text is saved as null, which leaves the file without a description.
        await save(answer.result || null)
      }
      catch (error) {
        // Awaited, so that the dialog opens anew only after the error has been dealt with. It then
        // starts from the text just typed instead of `file.comment`, and goes round again for as
        // long as saving fails and people don't cancel.
        await showError(error)
        describeFile(file, save, answer.result)
      }
    },
  }, 'closed')
}

async function deleteFile(file: DriveFile) {
  const { canceled } = await askConfirm({
    type: 'warning',
    text: i18n.t('driveFileDeleteConfirm', { name: plain(file.name) }),
  })
  if (!canceled)
    await requestDeletion('drive/files/delete', { fileId: file.id }).catch(showError)
}

export function fileMenu(file: DriveFile): MenuItem[] {
  return [
    { text: i18n.ts.rename, icon: 'ph-cursor-text-bold ph-lg', action: () => renameFile(file) },
    {
      text: file.isSensitive ? i18n.ts.unmarkAsSensitive : i18n.ts.markAsSensitive,
      icon: file.isSensitive ? 'ph-eye-bold ph-lg' : 'ph-eye-slash-bold ph-lg',
      // Sends the opposite of what the record says at the press, whereas the entry's words and
      // icon were chosen when the menu was built.
      action: () => updateFile(file, { isSensitive: !file.isSensitive }),
    },
    { text: i18n.ts.describeFile, icon: 'ph-cursor-text-bold ph-lg', action: () => describeFile(file, comment => apiRequest('drive/files/update', { fileId: file.id, comment })) },
    null,
    {
      text: i18n.ts.copyUrl,
      icon: 'ph-link-simple-bold ph-lg',
      action: () => {
        if (copyTextToClipboard(file.url))
          showSuccess()
      },
    },
    { type: 'a', href: file.url, target: '_blank', download: file.name, text: i18n.ts.download, icon: 'ph-download-simple-bold ph-lg' },
    null,
    { text: i18n.ts.delete, icon: 'ph-trash-bold ph-lg', danger: true, action: () => deleteFile(file) },
  ]
}

export async function renameFolder(folder: DriveFolder): Promise<void> {
  const { canceled, result: name } = await askText({
    title: i18n.ts.renameFolder,
    placeholder: i18n.ts.inputNewFolderName,
    default: folder.name,
  })
  if (!canceled && name)
    await apiRequest('drive/folders/update', { folderId: folder.id, name }).catch(showError)
}

/** Resolves with whether the folder is gone. */
export async function deleteFolder(folder: DriveFolder): Promise<boolean> {
  try {
    await requestDeletion('drive/folders/delete', { folderId: folder.id })
  }
  catch (error) {
    // Not awaited: the caller gets its false while the message is still showing. A folder that
    // isn't empty has an error id of its own, and so a message that tells people what to do about
    // it.
    showError(error, (error as { id?: string }).id === folderNotEmpty
      ? { title: i18n.ts.unableToDelete, text: i18n.ts.hasChildFilesOrFolders }
      : { text: i18n.ts.unableToDelete })
    return false
  }
  // The preference would otherwise go on naming a folder that is gone, and uploads that follow it
  // would be sent there. Null stands for the root.
  if ($store.state.uploadFolder === folder.id)
    $store.set('uploadFolder', null)
  return true
}

export function folderMenu(folder: DriveFolder): MenuItem[] {
  return [
    {
      text: i18n.ts.openInWindow,
      icon: 'ph-copy-bold ph-lg',
      action: () => openPopup(() => import('./OvDriveWindow.vue'), { initialFolder: folder }, {}, 'closed'),
    },
    null,
    { text: i18n.ts.rename, icon: 'ph-cursor-text-bold ph-lg', action: () => renameFolder(folder) },
    null,
    { text: i18n.ts.delete, icon: 'ph-trash-bold ph-lg', danger: true, action: () => deleteFolder(folder) },
  ]
}

/** Resolves with the file at its new place, or with nothing when it stays where it is. */
export function moveFile(file: DriveFile, folderId: string | null): Promise<DriveFile | void> {
  // The handler returns nothing, so a failed move resolves with undefined, which callers can tell
  // from a moved file.
  return apiRequest('drive/files/update', { fileId: file.id, folderId }).catch((error) => {
    showError(error)
  })
}

export function moveFolder(folder: DriveFolder, parentId: string | null): Promise<DriveFolder | void> {
  return apiRequest('drive/folders/update', { folderId: folder.id, parentId }).catch((error) => {
    if (isCircular(error))
      showError(error, { title: i18n.ts.unableToProcess, text: i18n.ts.circularReferenceFolder })
    else
      showError(error, { text: i18n.ts.somethingHappened })
  })
}

/**
 * Looks through every text directly in the error record, whichever field has the marker. Nested
 * objects aren't searched.
 */
function isCircular(error: object) {
  return Object.values(error).some(text => typeof text === 'string' && text.includes('detected-circular-definition'))
}
