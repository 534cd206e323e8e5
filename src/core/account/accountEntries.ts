import type { APIError } from '../api/request'
import type { MenuItem, MenuUser } from '../popups/menuItem'
import type { StoredAccount } from './storedAccounts'
import type { Credential } from '@/core/api/endpoints/account'
import type { UserLite } from '@/core/api/records/user'
import { i18n } from '@/locales/i18n'
import { APIClient, isAPIError } from '../api/request'
import { instanceUrl } from '../instance/address'
import { showError, showSuccess } from '../popups/dialogs'
import { mayLose } from '../popups/mayLose'
import { openPopup, untilClosed } from '../popups/popupLayer'
import { clearAccountUnreadNotifications, getAccountUnreadCount } from '../push/unreadCounts'
import { $i } from './account'
import { login, signOutByHand, switchAccountById } from './signIn'
import { addAccount, belongsHere, findStoredAccount, getAccounts } from './storedAccounts'

export interface AccountMenuOptions {
  /** the profile above the accounts; adding, managing and signing out below them */
  withExtraOperation?: boolean
  includeCurrentAccount?: boolean
  /** the id of the account that is marked as the chosen one */
  active?: string
  /** instead of switching to the account */
  onChoose?: (user: UserLite) => void
}

/** The accounts of this device, as entries of a menu. */
export async function accountEntries(options: AccountMenuOptions): Promise<MenuItem[]> {
  const others = (await getAccounts()).filter(account => account.id !== $i?.id)

  const choose = (user: UserLite) => options.onChoose ? options.onChoose(user) : switchTo(user.id)
  const entryOf: EntryOf = (user, refusal) => ({
    type: 'user',
    user,
    active: user.id === options.active,
    indicate: getAccountUnreadCount(user.id) > 0,
    action: () => refusal
      ? signInAgain(user, refusal, ({ id, i }) => addAccount(id, i).then(() => id === user.id && choose(user), showError))
      : choose(user),
  })
  const accounts: MenuItem[] = [
    $i && options.includeCurrentAccount ? entryOf($i) : undefined,
    ...others.map(account => whenKnown(account, entryOf)),
  ]

  return $i && options.withExtraOperation ? [profileLink(), null, ...accounts, ...operations()] : accounts
}

/** The entry of an account, whose credential may have been refused. */
type EntryOf = (user: UserLite, refusal?: APIError) => MenuUser

/** Asks the account's own server about it. While that is silent, the menu shows the entry as pending. */
function whenKnown(account: StoredAccount, entryOf: EntryOf): Promise<MenuUser | null> {
  const client = new APIClient({ origin: account.instanceUrl ?? instanceUrl })

  async function lookUp(credential: string | null, refusal?: APIError) {
    const [users, meta] = await Promise.all([client.request('users/show', { userIds: [account.id] }, credential), client.request('meta', {}, credential)])
    const user = users.find(user => user.id === account.id)
    return user ? entryOf({ ...user, host: meta.name }, refusal) : null
  }

  return new Promise((resolve) => {
    lookUp(account.token)
      // Without the credential the server still tells whose it was.
      .catch(error => isAPIError(error) && belongsHere(account) ? lookUp(null, error) : Promise.reject(error))
      .then(resolve, error => console.warn('A stored account could not be looked up:', error))
  })
}

function signInAgain(user: UserLite, refusal: APIError, done: (reply: Credential) => void): Promise<void> {
  return untilClosed(closed => openPopup('OvSigninDialog', { username: user.username, message: refusal.message }, { done, closed }))
}

let renewing: Promise<void> | undefined

/** When the server doesn't take the present account's credential any more. What was begun is there again afterwards. */
export function renewSignIn(refusal: APIError): Promise<void> {
  return renewing ??= signInAgain($i!, refusal, ({ i }) => login(i, instanceUrl)).finally(() => renewing = undefined)
}

/** Switches from a list that doesn't know whose credential still holds: where it doesn't, people sign in again first. */
export async function switchFromList(user: UserLite): Promise<void> {
  const account = await findStoredAccount(user.id)
  const refusal = account && await new APIClient({ origin: instanceUrl, credential: account.token }).request('i').then(() => undefined, error => error)
  if (isAPIError(refusal))
    signInAgain(user, refusal, ({ i }) => login(i))
  else
    await switchAccountById(user.id)
}

async function switchTo(id: string): Promise<void> {
  if (!await mayLose())
    return
  clearAccountUnreadNotifications(id)
  await switchAccountById(id, instanceUrl)
}

function profileLink(): MenuItem {
  return { type: 'link', text: i18n.ts.profile, to: `/@${$i!.username}`, avatar: $i! }
}

function operations(): MenuItem[] {
  return [
    {
      type: 'parent',
      icon: 'ph-plus-bold ph-lg',
      text: i18n.ts.addAccount,
      children: [
        ...waysToAddAccount(),
        { text: i18n.ts.makeAlt, action: () => openPopup('PfMakeAltDialog', {}, { done: addAndSwitch }, 'closed') },
      ],
    },
    { type: 'link', icon: 'ph-users-bold ph-lg', text: i18n.ts.manageAccounts, to: '/settings/accounts' },
    { icon: 'ph-sign-out-bold ph-lg', text: i18n.ts.logout, action: () => signOutByHand() },
  ]
}

/** An account that somebody has is added beside the present one; to a new one the client switches. */
export function waysToAddAccount(): MenuItem[] {
  return [
    { text: i18n.ts.existingAccount, action: addExisting },
    { text: i18n.ts.createAccount, action: () => openPopup('OvSignupDialog', {}, { done: addAndSwitch }, 'closed') },
  ]
}

function addExisting(): void {
  openPopup('OvSigninDialog', {}, {
    done: ({ id, i }: Credential) =>
      addAccount(id, i).then(showSuccess, showError),
  }, 'closed')
}

async function addAndSwitch({ id, i }: Credential): Promise<void> {
  // When it can't be stored for switching, it can still be signed in.
  await addAccount(id, i).catch(() => {})
  login(i, instanceUrl)
}
