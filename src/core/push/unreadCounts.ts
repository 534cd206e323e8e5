import { readStored, writeStored } from '../storage'

declare global {
  interface WindowEventMap {
    accountUnreadUpdated: CustomEvent<{ accountId: string, count: number }>
  }
}

const key = 'accountUnreadNotifications'

/** Unread pushes by account; those without any have no entry. */
export function getAccountsWithUnread(): Record<string, number> {
  const counts = readStored(key)
  return typeof counts === 'object' && counts !== null ? counts : {}
}

export function getAccountUnreadCount(accountId: string): number {
  return getAccountsWithUnread()[accountId] ?? 0
}

/** Adds to an account's count (or takes from it), and tells the window. */
export function updateAccountUnreadCount(accountId: string, change: number): void {
  if (!accountId)
    return
  const { [accountId]: before = 0, ...others } = getAccountsWithUnread()
  const count = Math.max(0, before + change)
  if (writeStored(key, count ? { ...others, [accountId]: count } : others))
    dispatchEvent(new CustomEvent('accountUnreadUpdated', { detail: { accountId, count } }))
}

export function clearAccountUnreadNotifications(accountId: string): void {
  updateAccountUnreadCount(accountId, -getAccountUnreadCount(accountId))
}
