/*
 * Checks which entry of an address book contact is used, and how the invitation link is built for
 * numbers and for mail addresses.
 */
import { expect, it, vi } from 'vitest'
import { contactOf, invitationAddress } from './invitation'

// Fixed texts keep the expected links independent of the real wording.
vi.mock('@/auth/inviteLink', () => ({ invitationTitle: 'Join!', invitationText: 'Join me!' }))

// The second contact has no name, which `toEqual` treats like an undefined one. The third has
// nothing to reach them by and drops out.
it('takes the first number of a contact, or else the first mail address', () => {
  expect([
    { name: 'Amy', phones: ['+1 (23) 4-5', '9'], emails: ['amy@example.com'] },
    { phones: [], emails: ['bob@example.com', 'b@example.com'] },
    { name: 'Nobody', phones: [], emails: [] },
  ].flatMap(contactOf)).toEqual([{ name: 'Amy', identifier: '+1 (23) 4-5' }, { identifier: 'bob@example.com' }])
})

// The last row holds a question mark that must stay part of the receiver and not start a `cc`
// field.
it.each([
  ['+1 (23) 4-5', 'sms:+1 (23) 4-5?body=Join%20me!%20https%3A%2F%2Fhere%2F'],
  ['amy@example.com', 'mailto:amy@example.com?subject=Join!&body=Join%20me!%20https%3A%2F%2Fhere%2F'],
  ['a?cc=b@example.com', 'mailto:a%3Fcc%3Db@example.com?subject=Join!&body=Join%20me!%20https%3A%2F%2Fhere%2F'],
])('invites %s', (identifier, address) => {
  expect(invitationAddress(identifier, 'https://here/')).toBe(address)
})
