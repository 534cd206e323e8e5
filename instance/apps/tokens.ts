import type { Database } from '../database'
import type { InstalledApp } from '@/core/api/records/app'
import { hashOfCredential, randomText } from '../account/credentials'
import { now } from '../clock'
import { newId } from '../ids'

/** Kept as a hash: whoever reads the database can't use it. */
export interface StoredToken extends InstalledApp {
  hash: string
  userId: string
}

/** Gives the token itself, which is told this one time. */
export function issueToken(db: Database, userId: string, app: Pick<InstalledApp, 'name' | 'description' | 'iconUrl' | 'permission'>): string {
  const token = randomText()
  const createdAt = now().toISOString()
  db.accessTokens.add({ ...app, id: newId(now().getTime()), hash: hashOfCredential(token), userId, createdAt, lastUsedAt: createdAt })
  return token
}

export function useToken(db: Database, token: string): StoredToken | undefined {
  const hash = hashOfCredential(token)
  const found = db.accessTokens.find(one => one.hash === hash)
  if (found)
    found.lastUsedAt = now().toISOString()
  return found
}
