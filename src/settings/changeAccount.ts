import type { AccountChanges } from '@/core/api/endpoints/account'
import { renewAccount } from '@/core/account/account'
import { apiRequest } from '@/core/api/request'
import { apiRequestWithDialog, askYesNo, tellingFailure } from '@/core/popups/dialogs'
import { cropImage } from '@/drive/cropImage'
import { pickFile } from '@/drive/pickFile'
import { i18n } from '@/locales/i18n'

/** For forms, before they change it: another device may have done so. */
export const askForAccount = (): Promise<void> => renewAccount(apiRequest('i'))

/** Sends changes of the own account. When that fails, people are told before it rejects. */
export function changeAccount(changes: AccountChanges): Promise<void> {
  return renewAccount(apiRequestWithDialog('i/update', changes))
}

/** For what shows at once what it will be, and for fields in which people go on typing: only a refusal is told. */
export function changeAccountQuietly(changes: AccountChanges): Promise<void> {
  return renewAccount(tellingFailure(apiRequest('i/update', changes)))
}

const pictures = { avatar: 1, banner: 2 }

/** Lets people choose a picture, cut it to the place where it stands, and shows it there. */
export async function changePicture(place: keyof typeof pictures, anchor: EventTarget | null) {
  const file = await pickFile(anchor, i18n.ts[place])
  if (!file)
    return
  const { canceled } = await askYesNo({ type: 'question', text: i18n.ts.cropImageAsk })
  const { id } = canceled ? file : await cropImage(file, { aspectRatio: pictures[place] })
  changeAccount(place === 'avatar' ? { avatarId: id } : { bannerId: id }).catch(() => {})
}
