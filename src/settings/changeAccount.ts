import type { AccountChanges } from '@/core/api/endpoints/account'
import { updateAccount } from '@/core/account/account'
import { apiRequest } from '@/core/api/request'
import { apiRequestWithDialog, askYesNo, showError } from '@/core/popups/dialogs'
import { cropImage } from '@/drive/cropImage'
import { pickFile } from '@/drive/pickFile'
import { i18n } from '@/locales/i18n'

/** Sends changes of the own account. Resolves with whether the server took them; a refusal has been shown. */
export async function changeAccount(changes: AccountChanges): Promise<boolean> {
  try {
    updateAccount(await apiRequestWithDialog('i/update', changes))
    return true
  }
  catch {
    return false
  }
}

/**
 * For switches, which show at once what they will be: only a refusal is told. The account's record follows by the
 * event `meUpdated`: of two answers the older one may come last.
 */
export function changeAccountQuietly(changes: AccountChanges): Promise<unknown> {
  return apiRequest('i/update', changes).catch(showError)
}

const pictures = { avatar: 1, banner: 2 }

/** Lets people choose a picture, cut it to the place where it stands, and shows it there. */
export async function changePicture(place: keyof typeof pictures, anchor: EventTarget | null) {
  const file = await pickFile(anchor, i18n.ts[place])
  const { canceled } = await askYesNo({ type: 'question', text: i18n.ts.cropImageAsk })
  const { id } = canceled ? file : await cropImage(file, { aspectRatio: pictures[place] })
  await changeAccount(place === 'avatar' ? { avatarId: id } : { bannerId: id })
}
