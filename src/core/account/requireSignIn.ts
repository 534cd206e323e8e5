import { i18n, languageLoaded } from '@/locales/i18n'
import { openPopup } from '../popups/popupLayer'
import { $i } from './account'

/**
 * Asks a visitor to sign in. With a path, the visitor who declines is led there; without one, the action that needs
 * an account stops here with an error.
 */
export function requireSignIn(path?: string): void {
  if ($i)
    return
  askToSignIn(path)
  if (!path)
    throw new Error('signin required')
}

export async function askToSignIn(path?: string): Promise<void> {
  // A page may ask for it while the client is still starting.
  await languageLoaded
  openPopup('OvSigninDialog', { autoSet: true, message: i18n.ts.signinRequired }, {
    cancelled: () => path && location.assign(path),
  }, 'closed')
}
