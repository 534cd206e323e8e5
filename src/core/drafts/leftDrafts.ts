import { $i } from '../account/account'
import { storedKeys } from '../storage'

/** of the drafts that a tab keeps for itself (`TabShelf`) */
export const tabPrefix = `tabDraft:${$i?.id}:`
const tabKeys = (prefix = tabPrefix) => Object.keys(sessionStorage).filter(key => key.startsWith(prefix))

// Whoever signs in goes on with what they have begun here as a visitor.
const visitorPrefix = 'tabDraft:undefined:'
for (const key of $i ? tabKeys(visitorPrefix) : []) {
  sessionStorage.setItem(key.replace(visitorPrefix, tabPrefix), sessionStorage.getItem(key)!)
  sessionStorage.removeItem(key)
}

/** Whether the account has begun something that it hasn't sent or saved. */
export const hasDrafts = (): boolean => tabKeys().length > 0 || storedKeys(`draft:${$i?.id}:`).length > 0

export const removeTabDrafts = (): void => tabKeys().forEach(key => sessionStorage.removeItem(key))
