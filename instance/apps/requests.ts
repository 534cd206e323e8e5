import type { Database } from '../database'
import { hashOfCredential, randomText } from '../account/credentials'
import { fail } from '../errors'

/** An app waits for somebody to let it in. */
export interface AccessRequest {
  /** the hash of its token */
  id: string
  appId: string
  /** where OAuth 2 sends the browser once it's allowed, but for the code */
  redirectUri: string | null
}

/** Gives the token by which people find the request. */
export function addRequest(db: Database, request: Omit<AccessRequest, 'id'>): string {
  const token = randomText()
  db.accessRequests.add({ ...request, id: hashOfCredential(token) })
  return token
}

export function requireRequest(db: Database, token: string): AccessRequest {
  return db.accessRequests.get(hashOfCredential(token)) ?? fail('NO_SUCH_REQUEST')
}
