import type { SignedInAccount } from './account'
import type { StoredAccount } from './storedAccounts'
import { ref } from 'vue'
import { i18n } from '@/locales/i18n'
import { errorText } from '../api/errorText'
import { APIClient, isAPIError, isRefusedForGood, isSignedOut } from '../api/request'
import { finishBeforeReload, reloadApp, reloadChannel } from '../client'
import { hasDrafts, removeTabDrafts } from '../drafts/leftDrafts'
import { discardWork, lostWith } from '../drafts/unsaved'
import { globalEvents } from '../events'
import { instanceUrl } from '../instance/address'
import { inTime } from '../inTime'
import { isNativePlatform } from '../platform/platform'
import { showAlert, showError, showWaiting } from '../popups/dialogs'
import { askToLose, mayLose } from '../popups/mayLose'
import { appLocalStorage, readStored, removeSignIn, removeStored, storeNothingOf, writeStored } from '../storage'
import { plain } from '../text/plain'
import { $i, renewAccount } from './account'
import { catchUpWithAccount } from './catchUp'
import { expireCookie, setCredentialCookie } from './cookies'
import { addAccount, belongsHere, bringBack, findStoredAccount, removeAccount, takeAccounts } from './storedAccounts'

const patience = 5000

const suspendedError = 'a8c724b3-6e9c-4b46-b1a8-bc3ed6258370'

/**
 * Signs in with a credential and reloads this window, or with a `redirect` (whatever it says) all windows of the app.
 * A failure is shown, and leaves the page as it was: callers have nothing left to do.
 */
export async function login(credential: string, redirect?: string): Promise<void> {
  if (!await mayLose())
    return
  waitForReload()
  const change = changeTo(credential)
  finishBeforeReload(change)
  if (!await change.then(() => true, () => false))
    return
  leaveAccount()
  if (redirect)
    reloadChannel.postMessage(null)
  await reloadApp()
}

/** Like `login`, before there is a screen that could show anything: a failure rejects. With a `path` the client goes on there. */
export async function loginWhileStarting(credential: string, redirect?: string, path?: string): Promise<void> {
  await changeTo(credential)
  if (redirect)
    reloadChannel.postMessage(null)
  await reloadApp(path)
}

const isWaiting = ref(false)

function waitForReload(): void {
  isWaiting.value = true
  showWaiting(isWaiting)
}

/** What works for the account ends, and what people have begun is kept for its next time where that's possible. */
function leaveAccount(): void {
  globalEvents.emit('accountLeft')
  discardWork(lostWith())
}

/** Makes the credential's account the one that the next load of the page begins with. A failure is shown. */
async function changeTo(credential: string): Promise<void> {
  const account = await requestAccount(credential).catch(error => showThenThrow(error, () => showFailure(error, credential)))
  await storeAccount(account).catch(error => showThenThrow(error, showError))
}

function showThenThrow(error: unknown, show: (error: unknown) => void): never {
  // Whichever dialog loads last stands above the other: the one that can't be closed has to go.
  isWaiting.value = false
  show(error)
  throw error
}

/** The account of a credential. */
async function requestAccount(credential: string): Promise<SignedInAccount> {
  const account = await new APIClient({ origin: instanceUrl, credential }).request('i')
  return { ...account, token: credential, instanceUrl }
}

async function showFailure(error: unknown, credential?: string): Promise<void> {
  if (isSignedOut(error))
    return showError(error)
  if (!isAPIError(error) || error.id !== suspendedError)
    return showAlert({ type: 'error', title: i18n.ts.failedToFetchAccountInformation, text: plain(errorText(error)) })
  await alertAccountSuspended()
  if (credential === $i?.token)
    await signout()
}

export function alertAccountSuspended(): Promise<void> {
  return showAlert({ type: 'error', title: i18n.ts.yourAccountSuspendedTitle, text: i18n.ts.yourAccountSuspendedDescription })
}

async function storeAccount(account: SignedInAccount): Promise<void> {
  removeStored(`accountNews:${account.id}`)
  if (!writeStored('account', account)) {
    // The server can tell its metadata again.
    removeStored('instance')
    appLocalStorage.setItem('account', JSON.stringify(account))
  }
  setCredentialCookie('token', account.token)
  // It has done its work. Another instance on a port of this host would find it and sign in with it.
  expireCookie('igi')
  // Where nobody seems to be signed in, nobody else gets in with them.
  if (!$i)
    await takeAccounts()
  await addAccount(account.id, account.token)
    .catch(error => console.error('The account can\'t be stored for switching:', error))
  await inTime(new APIClient({ origin: instanceUrl, credential: account.token }).request('meta'), patience)
    .then(meta => writeStored('instance', meta))
    .catch(error => console.warn('The instance does not say what it is:', error))
}

let leaving: Promise<void> | undefined

/** For whoever wants to leave: what they have begun here is removed with the account, and so they are asked first. */
export async function signOutByHand(asksAnyway = false): Promise<void> {
  const losesWork = lostWith().length > 0
  const losesDrafts = hasDrafts()
  const text = losesDrafts ? `${i18n.ts.logoutConfirm}\n\n${i18n.ts.logoutRemovesDrafts}` : i18n.ts.logoutConfirm
  if ((asksAnyway || losesWork || losesDrafts) && !await askToLose({ type: 'warning', text }))
    return
  await signout(true)
}

/**
 * Signs the account out, and in its place the first stored one whose credential still holds. Nothing that fails on the
 * way can stop it.
 * The server may order it, too, in all windows at once. Then what was begun stays here for the same account.
 */
export function signout(isByHand = false): Promise<void> {
  return leaving ??= leave(isByHand)
}

async function leave(isByHand: boolean): Promise<void> {
  leaveAccount()
  waitForReload()
  const change = endSession(isByHand)
  finishBeforeReload(change)
  if (isByHand)
    reloadChannel.postMessage({ leaver: $i!.id })
  const [isAnybodySignedIn] = await Promise.all([change, orGiveUp(endPushes())])
  await reloadApp(isAnybodySignedIn ? undefined : '/')
}

/** Tells whether anybody is signed in afterwards, or may be. */
async function endSession(isByHand: boolean): Promise<boolean> {
  const { id, token } = $i!
  // The settings leave it there for outside services, and the next start would sign in with it.
  expireCookie('igi')
  if (isByHand) {
    storeNothingOf(id)
    removeTabDrafts()
  }
  const present = readStored('account')
  if (!present || present.token === token || (isByHand && present.id === id))
    return signOutDevice()
  // Another window has switched to somebody else, who stays, or has signed in anew.
  if (present.id !== id)
    await orGiveUp(removeAccount(id))
  return true
}

/**
 * Takes all accounts off the device before anything waits. The others come back once the server has let one of them in:
 * whenever this ends halfway, nobody finds an account open that looks signed out.
 */
async function signOutDevice(): Promise<boolean> {
  removeSignIn()
  expireCookie('token')
  const accounts = await takeAccounts()
  const others = accounts.filter(({ id }) => id !== $i!.id)
  let failure: unknown
  const next = await inTime(findWelcome(others), patience).catch(error => void (failure = error))
  // Whoever has signed in meanwhile, in another window, finds nobody else there.
  if (next && !readStored('account'))
    await orGiveUp(Promise.all([storeAccount(next), bringBack(others)]))
  // When the server has told all windows at once, another one has them, and reloads this one where it is.
  if (!accounts.length)
    return true
  reloadChannel.postMessage(null)
  if (failure) {
    isWaiting.value = false
    await showFailure(failure)
  }
  return !!next
}

/** The first whose credential still holds, if there are any. */
async function findWelcome(accounts: StoredAccount[]): Promise<SignedInAccount | undefined> {
  let refusal: unknown
  for (const { token } of accounts.filter(belongsHere)) {
    try {
      return await requestAccount(token)
    }
    catch (error) {
      refusal = error
    }
  }
  if (refusal)
    throw refusal
}

/** A phone's pushes and a browser's subscription, which serves all accounts: the next start subscribes the others anew. */
async function endPushes(): Promise<unknown> {
  return isNativePlatform
    ? import('../push/pushNotifications').then(push => push.unregisterServiceWorker())
    : import('../push/webPush').then(push => push.unregisterWebPush())
}

/** Nobody is kept from signing out by a step that fails, nor for long by one that doesn't end. */
async function orGiveUp(step: Promise<unknown>): Promise<void> {
  await inTime(step, patience).catch(error => console.error('A step of signing out failed:', error))
}

/** Asks the server for the account's present state. A refusal is shown; without an answer the account stays as it was until there is one. */
export async function refreshAccount(): Promise<void> {
  // Earlier versions kept the emojis here.
  removeStored('lastEmojisFetchedAt')
  removeStored('emojis')
  const { token } = $i!
  await renewAccount(requestAccount(token)).catch((error) => {
    return isRefusedForGood(error) || isSignedOut(error) ? showFailure(error, token) : catchUpWithAccount()
  })
}

/** Switches to a stored account, if there is one with that id. For `redirect` and `signIn` see `login`. */
export async function switchAccountById(id: string, redirect?: string, signIn = login): Promise<boolean> {
  try {
    const account = await findStoredAccount(id)
    if (!account)
      return false
    if (!belongsHere(account)) {
      // Its credential is none of this server's business.
      showAlert({ type: 'error', title: i18n.ts.failedToFetchAccountInformation, text: account.instanceUrl })
      return false
    }
    console.info('Switching to account:', id)
    await signIn(account.token, redirect)
    return true
  }
  catch (error) {
    console.error('Error switching account:', error)
    return false
  }
}

/** The address without its `loginId`, which names a stored account to switch to. */
export function stripLoginId(address: string): string {
  return address.replace(/(?<=[?&])loginId(?:=[^&#]*)?(?:&|(?=#|$))/g, '').replace(/[?&](?=#|$)/, '')
}
