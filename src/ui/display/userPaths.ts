import type { UserLite } from '@/core/api/records/user'
import { instanceUrl } from '@/core/instance/address'
import { formatAcct } from '@/core/text/acct'
import { asText } from '@/core/text/asText'

export function userPagePath(user: Pick<UserLite, 'username' | 'host'>, subPath?: string, absolute = false): string {
  return `${absolute ? instanceUrl : ''}/@${formatAcct(user)}${subPath ? `/${subPath}` : ''}`
}

export function notePagePath(note: { id: string }): string {
  return `/pruffs/${note.id}`
}

export function userDisplayName(user: Pick<UserLite, 'name' | 'username'>): string {
  return asText(user.name) || asText(user.username)
}
