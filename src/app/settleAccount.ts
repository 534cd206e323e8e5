import { $i, isStillSignedIn } from '@/core/account/account'
import { expireCookie, getCookie } from '@/core/account/cookies'
import { loginWhileStarting, stripLoginId, switchAccountById } from '@/core/account/signIn'
import { getAccounts } from '@/core/account/storedAccounts'
import { takeWayBack } from '@/core/account/wayBack'
import { isAPIError } from '@/core/api/request'
import { discardWork, lostWith } from '@/core/drafts/unsaved'
import { whenAttended } from '@/core/input/attendance'
import { showToast } from '@/core/popups/dialogs'
import { mainRouter } from '@/core/router/mainRouter'
import { keepAsStored } from '@/core/storage'
import { i18n } from '@/locales/i18n'

/** There people answer an app: whose address brought them doesn't choose for which account. */
const asksForAccess = /^\/(?:auth|orauth|oauth)\//

const ownerKey = 'owner'
/** the account that people have last seen in this window */
const lastOwner = sessionStorage.getItem(ownerKey)

/** A page belongs to one account. When Back brings it as it was left, and that has gone, nobody sees it or writes in its name. */
export function keepToAccount(): void {
  addEventListener('pageshow', ({ persisted }) => {
    if (!persisted || isStillSignedIn())
      return
    document.body.hidden = true
    // What people had begun was kept as they left the page, or given up.
    if ($i)
      keepAsStored($i.id)
    discardWork(lostWith())
    location.reload()
  })
}

/** Takes the order to switch to a stored account out of the address, so that a reload doesn't repeat it. */
export function takeLoginId(): string | null {
  const loginId = new URLSearchParams(location.search).get('loginId')
  if (loginId === null)
    return null
  const path = stripLoginId(mainRouter.getCurrentPath())
  mainRouter.replace(path, mainRouter.getCurrentKey(), false)
  // The odd name is that of the entries which browsers have stored.
  history.replaceState({ key: mainRouter.getCurrentKey(), orvane: 'loginId' }, '', path)
  return asksForAccess.test(mainRouter.currentRoute.value.path) ? null : loginId
}

/** Switches to the account that the address asked for, or signs in with a credential that the server has left. */
export async function settleAccount(loginId: string | null): Promise<void> {
  if (loginId && loginId !== $i?.id)
    await switchAccountById(loginId, location.href, loginWhileStarting)

  const credential = getCookie('igi')
  // The settings leave there that of whoever links outside services, in any window.
  if (credential && credential !== 'null' && !($i && (await getAccounts()).some(({ token }) => token === credential)))
    await signInWithCookie(credential)
}

/** An address may have chosen another account, or another window, and not whoever reads: they hear of it once they look. */
export function tellOfSwitch(): void {
  whenAttended(() => {
    if ($i && lastOwner && lastOwner !== $i.id)
      showToast(i18n.t('signedInAs', { name: `@${$i.username}` }))
    sessionStorage.setItem(ownerKey, $i?.id ?? '')
  })
}

async function signInWithCookie(credential: string): Promise<void> {
  const notice = document.createElement('div')
  notice.style.cssText = 'position: fixed; inset: 0 0 auto; z-index: 1; padding: 16px; text-align: center; pointer-events: none'
  notice.textContent = i18n.ts.pleaseWait
  document.body.append(notice)
  try {
    await loginWhileStarting(credential, undefined, takeWayBack())
  }
  catch (error) {
    console.error('The sign-in failed:', error)
    // The server doesn't know it: every further start would fail in the same way.
    if (isAPIError(error))
      expireCookie('igi')
    notice.id = 'err'
    notice.textContent = i18n.ts.oops
    // Whoever closes the alert that says why has read it.
    document.addEventListener('click', () => notice.remove(), { once: true })
  }
}
