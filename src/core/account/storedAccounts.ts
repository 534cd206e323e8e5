import { get, update } from 'idb-keyval'
import { globalEvents } from '../events'
import { instanceUrl } from '../instance/address'
import { inTime } from '../inTime'
import { readStored, removeStored } from '../storage'

/** An account that can be switched to without signing in again. */
export interface StoredAccount {
  id: string
  /** the account's credential */
  token: string
  /** the server that gave it, and the only one that may see it; older entries without it belong to this one */
  instanceUrl?: string
}

const key = 'accounts'
/** Now and then a browser's database never answers. Nobody is kept from signing in or out by it. */
const patience = 2000
const adopted = inTime(adoptOldList(), patience).catch(error => console.error('The old list of accounts could not be moved:', error))

/** The accounts stored on this device, in the order they were added; none where the browser doesn't let us look. */
export async function getAccounts(): Promise<StoredAccount[]> {
  await adopted
  try {
    return listed(await inTime(get(key), patience))
  }
  catch (error) {
    console.error('The stored accounts can\'t be read:', error)
    return []
  }
}

/** Changes the list in one step, whatever other windows do meanwhile. The last account leaves nothing behind. */
async function change(next: (accounts: StoredAccount[]) => StoredAccount[]): Promise<void> {
  await adopted
  await inTime(update(key, (present) => {
    const accounts = next(listed(present))
    return accounts.length ? accounts : undefined
  }), patience)
  globalEvents.emit('storedAccountsChanged')
}

/** Adds an account of this server. One that is stored already gets the new credential: the old one may have expired. */
export function addAccount(id: string, token: string): Promise<void> {
  const added: StoredAccount = { id, token, instanceUrl }
  return change(accounts => merged(accounts, [added]).map(account => account.id === id ? added : account))
}

export const removeAccount = (id: string): Promise<void> => change(accounts => accounts.filter(account => account.id !== id))

/** Empties the list, and gives what stood there: to one window, however many ask. */
export async function takeAccounts(): Promise<StoredAccount[]> {
  let taken: StoredAccount[] = []
  await change((accounts) => {
    taken = accounts
    return []
  }).catch(error => console.error('The stored accounts can\'t be removed:', error))
  return taken
}

export const bringBack = (accounts: StoredAccount[]): Promise<void> => change(present => merged(present, accounts))

export async function findStoredAccount(id: string): Promise<StoredAccount | undefined> {
  const accounts = await getAccounts()
  if (!accounts.length)
    console.info('Accounts are not recorded')
  return accounts.find(account => account.id === id)
}

/** A credential goes only to the server that gave it. */
export function belongsHere(account: StoredAccount): boolean {
  return (account.instanceUrl ?? instanceUrl) === instanceUrl
}

/** Earlier versions kept the list in plain local storage. */
async function adoptOldList(): Promise<void> {
  const old = listed(readStored(key))
  if (old.length)
    await update(key, accounts => merged(listed(accounts), old))
  removeStored(key)
}

function merged(known: StoredAccount[], more: StoredAccount[]): StoredAccount[] {
  return [...known, ...more.filter(({ id }) => !known.some(account => account.id === id))]
}

function listed(accounts: unknown): StoredAccount[] {
  return Array.isArray(accounts) ? accounts.filter(account => account?.id && account.token) : []
}
