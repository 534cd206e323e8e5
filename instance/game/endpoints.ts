/*
 * Keeps the sessions and scores of a game and ranks people by their best result. A player starts a
 * session, gets its token, and hands that in with the score, which uses the session up. Ranks are
 * worked out from the whole table of scores at each request, so nothing has to be kept in step.
 */
import type { Database } from '../database'
import type { Answers } from '../endpoint'
import type { Samples } from '../sampleWorld'
import type { World } from '../world'
import type { GameEndpoints } from '@/core/api/endpoints/game'
import { randomText } from '../account/credentials'
import { member, visitor } from '../endpoint'
import { fail } from '../errors'
import { newId } from '../ids'
import { number, text, wholeFrom } from '../parameters'
import { Table } from '../table'
import { userLite } from '../users/people'

interface Score {
  id: string
  userId: string
  score: number
  lines: number
  level: number
}

export function tables() {
  return {
    gameSessions: new Table<{ id: string, userId: string }>(),
    scores: new Table<Score>(),
  }
}

export function addSamples({ db }: World, { personNamed }: Samples) {
  // Kofi's 34 lines, for instance, make 6120 points at level 4.
  for (const [username, lines] of [['kofi', 34], ['ida', 21], ['theo', 8]] as const)
    db.scores.add({ id: newId(), userId: personNamed(username).id, score: lines * 180, lines, level: Math.floor(lines / 10) + 1 })
}

/** Everybody's best, the best of all first. */
function ranking(db: Database): Score[] {
  const best = new Map<string, Score>()
  for (const score of db.scores) {
    // Starting from -1 lets a first score of 0 count. A later score has to be higher to replace an
    // earlier one, so equal ones keep the earlier.
    if (score.score > (best.get(score.userId)?.score ?? -1))
      best.set(score.userId, score)
  }
  return [...best.values()].sort((a, b) => b.score - a.score)
}

/**
 * Ranks start at 1. Somebody without a score would get 0, so the endpoints ask only once there is
 * one.
 */
const rankOf = (db: Database, userId: string) => ranking(db).findIndex(score => score.userId === userId) + 1

const count = wholeFrom(0, 1_000_000_000)

export const endpoints: Answers<GameEndpoints> = {
  'pruffstack/start-session': member({}, (_params, { me, db }) => {
    const sessionToken = randomText()
    db.gameSessions.add({ id: sessionToken, userId: me.id })
    return { sessionToken, startTime: Date.now() }
  }),
  'pruffstack/submit-score': member({ sessionToken: text, score: count, lines: count, level: count, duration: number }, ({ sessionToken, score, lines, level }, { me, db }) => {
    // An unknown token gives undefined here and fails just as somebody else's does.
    if (db.gameSessions.get(sessionToken)?.userId !== me.id)
      fail('INVALID_PARAM', { param: 'sessionToken' })
    // A session is good for one score: sending the same token again fails the check above.
    db.gameSessions.delete(sessionToken)
    db.scores.add({ id: newId(), userId: me.id, score, lines, level })
    // The rank belongs to the person's best score, which may be an earlier one than that just
    // added.
    return { rank: rankOf(db, me.id) }
  }),
  'pruffstack/leaderboard': visitor({ limit: wholeFrom(1, 100) }, ({ limit }, world) =>
    ranking(world.db).slice(0, limit).map(score => ({ ...score, user: userLite(world, world.db.people.get(score.userId)!) }))),
  'pruffstack/my-scores': member({ limit: wholeFrom(1, 100) }, (_params, { me, db }) => {
    const mine = db.scores.filter(({ userId }) => userId === me.id)
    // Without games there is no topScore, since Math.max of nothing would be -Infinity.
    return mine.length
      ? { topScore: Math.max(...mine.map(({ score }) => score)), totalGames: mine.length, bestRank: rankOf(db, me.id) }
      : { totalGames: 0 }
  }),
}
