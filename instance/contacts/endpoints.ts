/*
 * Finds the people whose e-mail address stands in the caller's address book. An import replaces
 * the book and answers with the number of matches; discovering reads the same book later and gives
 * the profiles.
 */
import type { Answers } from '../endpoint'
import type { Person } from '../users/records'
import type { World } from '../world'
import type { Contact, ContactEndpoints } from '@/core/api/endpoints/contacts'
import { member } from '../endpoint'
import { listOf, optional, recordOf, text } from '../parameters'
import { userDetailed } from '../users/profiles'

/** The last address book of each person. It's never saved. */
const addressBooks = new WeakMap<Person, Set<string>>()

export const endpoints: Answers<ContactEndpoints> = {
  'contacts/import': member({ contacts: listOf(recordOf<Contact>({ identifier: text, name: optional(text) })) }, ({ contacts }, { me, ...world }) => {
    // Lower case here and in knownPeople, so that "Ida" in a book finds "ida". Both sides have to
    // change together.
    addressBooks.set(me, new Set(contacts.map(({ identifier }) => identifier.toLowerCase())))
    return { matches: knownPeople(world, me).length }
  }),

  'contacts/discover': member({}, (_params, { me, ...world }) => knownPeople(world, me).map(person =>
    ({ ...userDetailed(world, person, me), socialProof: { mutualConnections: 0, isContactMatch: true } }))),
}

/**
 * Without an import there is no book, and nobody matches.
 */
function knownPeople({ db }: World, me: Person): Person[] {
  const identifiers = addressBooks.get(me)
  return db.people.filter(({ email, isSuspended }) => !!email && !isSuspended && identifiers?.has(email.toLowerCase()) === true)
}
