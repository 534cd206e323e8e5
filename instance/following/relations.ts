/*
 * Keeps who follows, asks, mutes and blocks whom as one-way records, and answers yes-or-no
 * questions about them by searching the tables. A check reads one direction only: that A blocks B
 * says nothing about whether B blocks A.
 */
import type { Database } from '../database'
import { Table } from '../table'

interface Between {
  id: string
  /** who follows, asks, mutes or blocks */
  fromId: string
  toId: string
}

export function tables() {
  return {
    follows: new Table<Between>(),
    followRequests: new Table<Between>(),
    mutes: new Table<Between & { expiresAt: number | null }>(),
    blocks: new Table<Between>(),
  }
}

export function isFollowing(db: Database, followerId: string, followeeId: string): boolean {
  return db.follows.find(({ fromId, toId }) => fromId === followerId && toId === followeeId) !== undefined
}

export function isMuting(db: Database, muterId: string, mutedId: string): boolean {
  // A null expiresAt never runs out. One equal to the present moment is over already, and the
  // check leaves such a record in the table.
  return db.mutes.find(({ fromId, toId, expiresAt }) =>
    fromId === muterId && toId === mutedId && (expiresAt === null || expiresAt > Date.now())) !== undefined
}

/** Whoever mutes or blocks somebody hears nothing of them. */
export function isIgnoring(db: Database, personId: string, otherId: string): boolean {
  return isMuting(db, personId, otherId) || isBlocking(db, personId, otherId)
}

export function isBlocking(db: Database, blockerId: string, blockedId: string): boolean {
  return db.blocks.find(({ fromId, toId }) => fromId === blockerId && toId === blockedId) !== undefined
}
