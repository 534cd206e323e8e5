import type { UserLite } from '../records/user'

export interface LeaderboardEntry {
  id: string
  userId: string
  user: UserLite
  score: number
  lines: number
  level: number
}

export interface OwnScores {
  topScore?: number
  totalGames?: number
  /** 0 or absent without a score */
  bestRank?: number
}

export interface GameEndpoints {
  /** A score counts only with the token of its session, and once. */
  'pruffstack/start-session': { params: Record<string, never>, result: { sessionToken: string, startTime: number } }
  'pruffstack/submit-score': {
    params: { sessionToken: string, score: number, lines: number, level: number, duration: number }
    result: { rank?: number }
  }
  /** best first */
  'pruffstack/leaderboard': { params: { limit: number }, result: LeaderboardEntry[] }
  'pruffstack/my-scores': { params: { limit: number }, result: OwnScores }
}
