import type { OwnAccount } from '../api/records/account'
import { reactive, readonly, ref } from 'vue'
import { instanceUrl } from '../instance/address'
import { readStored, removeStored, writeStored } from '../storage'

export interface SignedInAccount extends OwnAccount {
  /** the account's credential */
  token: string
  /** the origin of the server that gave it */
  instanceUrl: string
}

/** The signed-in account, or null for a visitor. It changes through `updateAccount` only; another account means a reload. */
export const $i = loadAccount()

export const iAmAdmin = $i?.isAdmin ?? false
export const iAmModerator = iAmAdmin || ($i?.isModerator ?? false)

const countOfNotes = ref($i?.notesCount ?? 0)
export const notesCount = readonly(countOfNotes)
export function incNotesCount(): void {
  countOfNotes.value++
}

/** What was heard since an answer was asked for, which may not know of it. */
const newsMeanwhile = new Set<Partial<OwnAccount>>()

/** Merges fields into the account's record and keeps them for the next start. */
export function updateAccount(fields: Partial<OwnAccount>): void {
  if (!$i)
    return
  for (const record of [$i, ...newsMeanwhile])
    Object.assign(record, fields)
  saveAccount()
}

/** Takes over the server's account record, or a part of it, as soon as it's there. */
export async function renewAccount(answer: Promise<Partial<OwnAccount>>): Promise<void> {
  const news: Partial<OwnAccount> = {}
  newsMeanwhile.add(news)
  try {
    const account = await answer
    updateAccount({ ...account, ...news })
  }
  finally {
    newsMeanwhile.delete(news)
  }
}

// Read once: whoever draws people would otherwise follow it, for each of them.
const myId = $i?.id

/** Records of notes keep the name and picture that their author had: one's own are shown as they are now. */
export function asTheyAre<User extends Partial<Pick<OwnAccount, 'id'>>>(user: User): User {
  return $i && user.id === myId ? $i as unknown as User : user
}

/** Whether the next load of the page begins with the same account, or with none as this one did. */
export const isStillSignedIn = (): boolean => storedAccount()?.token === $i?.token

/** Apart from the entry that says who is signed in: another window may be changing that at this moment. */
function saveAccount(): void {
  if (!isStillSignedIn())
    return
  const { token, instanceUrl, ...news } = $i!
  writeStored(`accountNews:${$i!.id}`, news)
}

function loadAccount(): SignedInAccount | null {
  const account = storedAccount()
  if (!account && readStored('account') === undefined)
    removeStored('account')
  return account ? reactive({ ...account, ...readStored(`accountNews:${account.id}`) }) : null
}

function storedAccount(): SignedInAccount | undefined {
  const account = readStored('account')
  // A credential goes to the server that gave it and to no other.
  return account?.token && (account.instanceUrl ?? instanceUrl) === instanceUrl ? account : undefined
}
