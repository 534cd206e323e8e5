import { $i } from '../account/account'
import { storedKeys } from '../storage'

/** of the drafts that a tab keeps for itself (`TabShelf`) */
export const tabPrefix = `tabDraft:${$i?.id}:`
const tabKeys = () => Object.keys(sessionStorage).filter(key => key.startsWith(tabPrefix))

/** Whether the account has begun something that it hasn't sent or saved. */
export const hasDrafts = (): boolean => tabKeys().length > 0 || storedKeys(`draft:${$i?.id}:`).length > 0

export const removeTabDrafts = (): void => tabKeys().forEach(key => sessionStorage.removeItem(key))
