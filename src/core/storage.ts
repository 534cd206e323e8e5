import type { SignedInAccount } from './account/account'
import type { InstanceMeta } from './api/records/instance'

interface Entry<Form> {
  /** Everybody's who uses this device, an account's, or partly this and partly that. */
  of: 'device' | 'account' | 'both'
  /** Kept as it is, and not as JSON. */
  isText?: boolean
  /** Signing out removes it: always, or when people ask for it themselves. */
  endsAtSignOut?: 'always' | 'byHand'
  /** A backup of the preferences takes it along. */
  isBackedUp?: boolean
  /** Only for the type. */
  form?: Form
}

const text = (about: Entry<string>): Entry<string> => ({ ...about, isText: true })
const json = <Form>(about: Entry<Form>): Entry<Form> => about

/**
 * What the client keeps on this device, by its key in the local storage; `*` stands for the part that changes.
 * Credentials for switching accounts lie in a database of the browser (`storedAccounts.ts`).
 */
const entries = {
  'account': json<SignedInAccount>({ of: 'account', endsAtSignOut: 'always' }),
  /** what was heard of an account since it has signed in; only who signs in or out writes the one above */
  'accountNews:*': json<Partial<SignedInAccount>>({ of: 'account', endsAtSignOut: 'always' }),
  /** by account */
  'accountUnreadNotifications': json<Record<string, number>>({ of: 'device' }),
  'instance': json<Partial<InstanceMeta>>({ of: 'device' }),
  /** the instance's version */
  'v': text({ of: 'device' }),

  // Preferences. The odd names are those of data that people have.
  /** those of a `PreferenceStore`, which says for each whose it is */
  'panvex::*': json<Record<string, unknown>>({ of: 'both' }),
  /** a setting of `ColdStore` */
  'orux:*': json<unknown>({ of: 'device' }),
  'lang': text({ of: 'device' }),
  'fontSize': text({ of: 'device', isBackedUp: true }),
  /** present or not */
  'useSystemFont': text({ of: 'device', isBackedUp: true }),
  /** an address */
  'wallpaper': text({ of: 'device', isBackedUp: true }),
  'customCss': text({ of: 'device' }),
  /** `deck`, `classic`, or anything else for the universal layout */
  'ui': text({ of: 'device' }),
  /** the installed ones, by account */
  'themes:*': json<{ id: string }[]>({ of: 'account' }),
  /** whether a folder is open: `t` or `f` */
  'ui:folder:*': text({ of: 'device' }),

  /** `true` allows events for the growth statistics */
  'analytics-consent': text({ of: 'device' }),

  // What people write
  /** what an account has begun to write, by account, kind and purpose (`DraftShelf`) */
  'draft:*': json<{ updatedAt: string, data: object }>({ of: 'account', endsAtSignOut: 'byHand' }),
  /** newest first */
  'hashtags': json<string[]>({ of: 'device' }),
  /** what a script keeps, by its storage and its own key */
  'lumiscript:*': json<unknown>({ of: 'device' }),
  /** once the program in the scratchpad */
  'scratchpad': text({ of: 'device' }),

  // For the next start
  /** whether the home page had stories above its notes: `t` or `f` */
  'stories': text({ of: 'account' }),
  /** the colours in effect, by variable */
  'theme': json<Record<string, string>>({ of: 'device' }),
  /** `dark` or `light` */
  'colorSchema': text({ of: 'device' }),
  /** the language of the texts, which the host page fetches */
  'locale': text({ of: 'device' }),
  /** what the host page asks for */
  'firstRequest': text({ of: 'device' }),
  /** milliseconds since 1970 */
  'lastUsed': text({ of: 'device' }),
  'lastVersion': text({ of: 'device' }),
  /** when a lost connection last reloaded the page, in milliseconds since 1970 */
  'lastReload': text({ of: 'device' }),

  // Left by earlier versions
  /** the notes that whoever was signed in had begun, by purpose */
  'drafts': json<Record<string, { updatedAt: string, data: object }>>({ of: 'account', endsAtSignOut: 'byHand' }),
  'accounts': json<unknown>({ of: 'device' }),
  'emojis': json<unknown>({ of: 'device' }),
  'lastEmojisFetchedAt': text({ of: 'device' }),
}

type Entries = typeof entries

/** The texts that a backup takes along. */
export const backedUpTexts = Object.entries<Entry<unknown>>(entries)
  .filter(([, { isBackedUp }]) => isBackedUp)
  .map(([key]) => key as 'fontSize' | 'useSystemFont' | 'wallpaper')

type KeyOf<Name> = Name extends `${infer Start}*` ? `${Start}${string}` : Name
export type StoredKey = KeyOf<keyof Entries>
/** the keys of plain texts */
export type StoredTextKey = { [Name in keyof Entries]: Entries[Name] extends Entry<string> ? KeyOf<Name> : never }[keyof Entries]
type Stored<Key extends StoredKey> = {
  [Name in keyof Entries]: Key extends KeyOf<Name> ? Entries[Name] extends Entry<infer Form> ? Form : never : never
}[keyof Entries]

/** The bare storage, for whoever needs to hear that it's full. */
export const appLocalStorage: {
  getItem: (key: StoredKey) => string | null
  setItem: (key: StoredKey, text: string) => void
  removeItem: (key: StoredKey) => void
} = localStorage

/** An entry, or nothing. A damaged one counts as absent, so that it can't stop the client. */
export function readStored<Key extends StoredKey>(key: Key): Stored<Key> | undefined {
  const text = appLocalStorage.getItem(key)
  if (text === null)
    return undefined
  try {
    return entryOf(key)?.isText ? text as Stored<Key> : JSON.parse(text)
  }
  catch {
    console.warn(`The stored entry "${key}" is damaged`)
    return undefined
  }
}

/** Accounts that have signed out by themselves, in this window or another. */
const leavers = new Set<string>()
export const isLeaver = (accountId: string | undefined): boolean => leavers.has(accountId!)
const isOfLeaver = (key: string) => !!entryOf(key)?.endsAtSignOut && isLeaver(key.split(':')[1])

/** From here on this window leaves alone what is stored of somebody's writing. */
export const keepAsStored = (accountId: string): void => void leavers.add(accountId)

/** Removes what they were writing, and keeps nothing of it that is still saved while the window closes. */
export function storeNothingOf(accountId: string): void {
  keepAsStored(accountId)
  Object.keys(localStorage).filter(key => key === 'drafts' || isOfLeaver(key)).forEach(key => localStorage.removeItem(key))
}

/** Stores an entry, and tells whether there was room for it. */
export function writeStored<Key extends StoredKey>(key: Key, value: Stored<Key>): boolean {
  if (isOfLeaver(key))
    return true
  try {
    appLocalStorage.setItem(key, entryOf(key)?.isText ? value as string : JSON.stringify(value))
    return true
  }
  catch (error) {
    console.warn(`The entry "${key}" can't be stored`, error)
    return false
  }
}

/** For what people have set or written: they are told when there's no room for it. */
export function storeOrTell<Key extends StoredKey>(key: Key, value: Stored<Key>): boolean {
  const isStored = writeStored(key, value)
  if (!isStored)
    import('./popups/tellFullStorage').then(({ tellFullStorage }) => tellFullStorage())
  return isStored
}

/** The present keys that begin so. */
export function storedKeys<Start extends string>(start: Start): `${Start}${string}`[] {
  return Object.keys(localStorage).filter(key => key.startsWith(start)) as `${Start}${string}`[]
}

/**
 * Changes several entries, or none: when `change` finds no room for one of them, and says so, all are as before.
 */
export function changeTogether(change: () => boolean): boolean {
  const before: Record<string, string> = { ...localStorage }
  if (change())
    return true
  const changed = Object.keys({ ...localStorage, ...before }).filter(key => localStorage.getItem(key) !== (before[key] ?? null))
  // There is room for the old ones once the new ones have gone.
  changed.forEach(key => localStorage.removeItem(key))
  changed.filter(key => Object.hasOwn(before, key)).forEach(key => localStorage.setItem(key, before[key]!))
  return false
}

export function removeStored(key: StoredKey): void {
  appLocalStorage.removeItem(key)
}

/** Removes who is signed in, and what was heard of everybody who could be. What they were writing stays. */
export function removeSignIn(): void {
  Object.keys(localStorage).filter(key => entryOf(key)?.endsAtSignOut === 'always').forEach(key => localStorage.removeItem(key))
}

function entryOf(key: string): Entry<unknown> | undefined {
  const name = Object.hasOwn(entries, key) ? key : Object.keys(entries).find(name => name.endsWith('*') && key.startsWith(name.slice(0, -1)))
  return entries[name as keyof Entries]
}
