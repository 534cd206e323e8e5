import type { UserLite } from '@/core/api/records/user'
import { instanceUrl } from '@/core/instance/address'
import { formatAcct } from '@/core/text/acct'
import { asText } from '@/core/text/asText'
import { withoutEmojiCodes } from '../emoji/emojiText'

export function userPagePath(user: Pick<UserLite, 'username' | 'host'>, subPath?: string, absolute = false): string {
  return `${absolute ? instanceUrl : ''}/@${formatAcct(user)}${subPath ? `/${subPath}` : ''}`
}

export function notePagePath(note: { id: string }): string {
  return `/pruffs/${note.id}`
}

/** What somebody calls themselves, where only a text can stand. Elsewhere `OvUserName` also draws the emoji in it. */
export function userDisplayName({ name, username }: Pick<UserLite, 'name' | 'username'>): string {
  return withoutEmojiCodes(asText(name)) || asText(username)
}
