import type { SignedInAccount } from './account'
import type { StoredAccount } from './storedAccounts'
import { ref } from 'vue'
import { i18n } from '@/locales/i18n'
import { errorText } from '../api/errorText'
import { APIClient, isAPIError, isSignedOut } from '../api/request'
import { finishBeforeReload, reloadApp, reloadChannel } from '../client'
import { globalEvents } from '../events'
import { instanceUrl } from '../instance/address'
import { inTime } from '../inTime'
import { hasDrafts, removeTabDrafts } from '../leftDrafts'
import { isNativePlatform } from '../platform/platform'
import { showAlert, showError, showWaiting } from '../popups/dialogs'
import { askToLose, mayLose } from '../popups/mayLose'
import { appLocalStorage, readStored, removeAtSignOut, removeStored, writeStored } from '../storage'
import { appStream } from '../stream/appStream'
import { plain } from '../text/plain'
import { discardWork, lostWith } from '../unsaved'
import { $i, renewAccount, setAccountIsChanging } from './account'
import { expireCookie, setCredentialCookie } from './cookies'
import { addAccount, belongsHere, findStoredAccount, getAccounts, removeAccount } from './storedAccounts'

const patience = 5000

const suspendedError = 'a8c724b3-6e9c-4b46-b1a8-bc3ed6258370'

/**
 * Signs in with a credential and reloads this window, or with a `redirect` (whatever it says) all windows of the app.
 * A failure is shown, and then the window reloads too: callers have nothing left to do.
 */
export async function login(credential: string, redirect?: string): Promise<void> {
  if (!await mayLose())
    return
  beginChange()
  if (await tryToChangeTo(credential) && redirect)
    reloadChannel.postMessage(null)
  await reloadApp()
}

/** Like `login`, before there is a screen that could show anything: a failure rejects, and nothing reloads. With a `path` the client goes on there. */
export async function loginWhileStarting(credential: string, redirect?: string, path?: string): Promise<void> {
  setAccountIsChanging(true)
  try {
    await changeTo(credential)
  }
  catch (error) {
    setAccountIsChanging(false)
    throw error
  }
  if (redirect)
    reloadChannel.postMessage(null)
  await reloadApp(path)
}

/** Signs in with a stored account. One of another server is refused: its credential is none of this server's business. */
export async function loginStored(account: StoredAccount, redirect?: string, signIn = login): Promise<boolean> {
  if (!belongsHere(account)) {
    showAlert({ type: 'error', title: i18n.ts.failedToFetchAccountInformation, text: account.instanceUrl })
    return false
  }
  await signIn(account.token, redirect)
  return true
}

const isWaiting = ref(false)

/** From here on the page waits for its reload. A lost stream, which may be a reason to reload too, mustn't do so halfway. */
function beginChange(): void {
  globalEvents.emit('accountLeft')
  discardWork(lostWith())
  setAccountIsChanging(true)
  isWaiting.value = true
  showWaiting(isWaiting)
  appStream.off('_disconnected_')
  appStream.off('_connected_')
}

/** Makes the credential's account the one that the next load of the page begins with. A failure is shown. */
async function changeTo(credential: string): Promise<void> {
  const account = await fetchAccount(credential)
  await storeAccount(account).catch(error => showThenThrow(error, showError(error)))
}

/** Tells whether it worked. */
function tryToChangeTo(credential: string): Promise<boolean> {
  const change = changeTo(credential)
  finishBeforeReload(change)
  return change.then(() => true, () => false)
}

/** The account of a credential. The promise rejects with a failure that is shown. */
export async function fetchAccount(credential: string): Promise<SignedInAccount> {
  try {
    return await requestAccount(credential)
  }
  catch (error) {
    return showThenThrow(error, showFailure(error, credential))
  }
}

async function requestAccount(credential: string): Promise<SignedInAccount> {
  const account = await new APIClient({ origin: instanceUrl, credential }).request('i')
  return { ...account, token: credential, instanceUrl }
}

/** Where the page is about to reload, the alert has to be read first. */
async function showThenThrow(error: unknown, shown: Promise<void>): Promise<never> {
  const reloadsNext = isWaiting.value
  // Whichever dialog loads last stands above the other: the one that can't be closed has to go.
  isWaiting.value = false
  if (reloadsNext)
    await shown
  throw error
}

async function showFailure(error: unknown, credential: string): Promise<void> {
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
  await inTime(new APIClient({ origin: instanceUrl, credential: account.token }).request('meta'), patience)
    .then(meta => writeStored('instance', meta))
    .catch(error => console.warn('The instance does not say what it is:', error))
  setCredentialCookie('token', account.token)
  // It has done its work. Another instance on a port of this host would find it and sign in with it.
  expireCookie('igi')
  await addAccount(account.id, account.token)
    .catch(error => console.error('The account can\'t be stored for switching:', error))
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
  beginChange()
  const others = (await getAccounts()).filter(account => account.id !== $i?.id && belongsHere(account))
  await orGiveUp(endPushes(!others.length))
  const stored = readStored('account')
  if ($i && (stored?.id !== $i.id || stored.token !== $i.token))
    return followOtherWindow(stored)
  removeAtSignOut($i?.id, isByHand)
  if (isByHand)
    removeTabDrafts()
  expireCookie('token')
  expireCookie('igi')
  if ($i)
    await orGiveUp(removeAccount($i.id))
  const change = signInFirst(others)
  finishBeforeReload(change)
  const isNextSignedIn = await change
  reloadChannel.postMessage(isByHand ? { leaver: $i?.id } : null)
  await reloadApp(isNextSignedIn ? undefined : '/')
}

/** Another window was faster. What it stores belongs to the next account, which mustn't be signed out as well. */
async function followOtherWindow(stored: SignedInAccount | undefined): Promise<void> {
  if (stored && stored.id !== $i!.id)
    await orGiveUp(removeAccount($i!.id))
  // It isn't done yet, and reloads this one when it is.
  if (!stored)
    await new Promise(resolve => setTimeout(resolve, 5000))
  await reloadApp(stored ? undefined : '/')
}

/** Tells whether any of the accounts could be signed in. If not, people have read why. */
async function signInFirst(accounts: StoredAccount[]): Promise<boolean> {
  let tellWhy = async () => {}
  for (const { token } of accounts) {
    try {
      await storeAccount(await inTime(requestAccount(token), patience))
      return true
    }
    catch (error) {
      tellWhy = () => showFailure(error, token)
    }
  }
  isWaiting.value = false
  await tellWhy()
  return false
}

/** A phone gets pushes for the account that is leaving; a browser's subscription serves all accounts of the instance. */
async function endPushes(isLastAccount: boolean): Promise<unknown> {
  if (isNativePlatform)
    return import('../push/pushNotifications').then(push => push.unregisterServiceWorker())
  if (isLastAccount)
    return import('../push/webPush').then(push => push.unregisterWebPush())
}

/** Nobody is kept from signing out by a step that fails, nor for long by one that doesn't end. */
async function orGiveUp(step: Promise<unknown>): Promise<void> {
  await inTime(step, patience).catch(error => console.error('A step of signing out failed:', error))
}

/** Asks the server for the account's present state. A failure has been shown, and leaves the account as it was. */
export async function refreshAccount(): Promise<void> {
  // Earlier versions kept the emojis here.
  removeStored('lastEmojisFetchedAt')
  removeStored('emojis')
  await renewAccount(fetchAccount($i!.token)).catch(() => {})
}

/** Switches to a stored account, if there is one with that id. */
export async function switchAccountById(id: string): Promise<boolean> {
  try {
    const account = await findStoredAccount(id)
    if (!account)
      return false
    console.info('Switching to account:', id)
    return await loginStored(account)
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
