import type { Contact } from '@/core/api/endpoints/contacts'
import type { DeviceContact } from '@/core/platform/contacts'
import { invitationText, invitationTitle } from '@/auth/inviteLink'
import { urlQuery } from '@/core/text/query'

/** What the server compares with its accounts: nothing where the address book has neither number nor mail address. */
export function contactOf({ name, phones, emails }: DeviceContact): Contact[] {
  const identifier = phones[0] || emails[0]
  return identifier ? [{ identifier, name }] : []
}

export const isPhoneNumber = (identifier: string): boolean => /^\+?[\d\s\-()]+$/.test(identifier)

/** Opens the app for messages or for mails, with an invitation in it. */
export function invitationAddress(identifier: string, link: string): string {
  const body = `${invitationText} ${link}`
  // An address book can hold anything, and a question mark would begin fields of its own.
  const receiver = encodeURIComponent(identifier)
  return isPhoneNumber(identifier)
    ? `sms:${identifier}?${urlQuery({ body })}`
    : `mailto:${receiver.replaceAll('%40', '@')}?${urlQuery({ subject: invitationTitle, body })}`
}
