import { del, get, set } from 'idb-keyval'
import { instanceUrl } from '../instance/address'

/** An account that can be switched to without signing in again. */
export interface StoredAccount {
  id: string
  /** the account's credential */
  token: string
  /** the server that gave it, and the only one that may see it; older entries without it belong to this one */
  instanceUrl?: string
}

/** The accounts stored on this device, in the order they were added. */
export async function getAccounts(): Promise<StoredAccount[]> {
  const accounts = await get<StoredAccount[]>('accounts')
  return Array.isArray(accounts) ? accounts : []
}

/** Adds an account of this server. One that is stored already keeps its old credential. */
export async function addAccount(id: string, token: string): Promise<void> {
  const accounts = await getAccounts()
  if (!accounts.some(account => account.id === id))
    await set('accounts', [...accounts, { id, token, instanceUrl }])
}

export async function removeAccount(id: string): Promise<void> {
  const accounts = await getAccounts()
  const others = accounts.filter(account => account.id !== id)
  if (others.length)
    await set('accounts', others)
  else
    await del('accounts')
}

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
