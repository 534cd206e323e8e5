import type { PopupProps } from '@/core/popups/popupLayer'
import { openPopup, untilClosed } from '@/core/popups/popupLayer'

const tokenWindow = () => import('./OvTokenGenerateWindow.vue')

export interface TokenDraft {
  name: string | null
  permissions: string[]
}

/** Lets people name a new access token and choose its rights. Undefined when they close the window instead. */
export async function askForToken(options: PopupProps<typeof tokenWindow> = {}): Promise<TokenDraft | undefined> {
  let draft: TokenDraft | undefined
  await untilClosed(closed => openPopup(tokenWindow, options, { done: answer => draft = answer, closed }))
  return draft
}
