import type { UserDetailed } from '../records/user'
import type { None } from './paging'

/** Somebody in an address book. */
export interface Contact {
  /** a phone number or a mail address, as it stands there */
  identifier: string
  name?: string
}

export interface ContactEndpoints {
  /** tells how many of them are here */
  'contacts/import': { params: { contacts: Contact[] }, result: { matches: number } }
  /** who was found by the last import */
  'contacts/discover': { params: None, result: UserDetailed[] }
}
