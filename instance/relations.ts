/*
 * Answers whether one person follows, mutes or blocks another; the order of the ids matters, as
 * each relation goes one way.
 */
import type { Database } from './database'

export function isFollowing(db: Database, followerId: string, followeeId: string): boolean {
  return db.follows.find(({ fromId, toId }) => fromId === followerId && toId === followeeId) !== undefined
}

/**
 * Null lasts for good; a mute whose time is over no longer counts, even while its record remains.
 */
export function isMuting(db: Database, muterId: string, mutedId: string): boolean {
  return db.mutes.find(({ fromId, toId, expiresAt }) =>
    fromId === muterId && toId === mutedId && (expiresAt === null || expiresAt > Date.now())) !== undefined
}

export function isBlocking(db: Database, blockerId: string, blockedId: string): boolean {
  return db.blocks.find(({ fromId, toId }) => fromId === blockerId && toId === blockedId) !== undefined
}
