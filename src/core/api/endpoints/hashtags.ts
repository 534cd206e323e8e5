/*
 * Types the requests for trending hashtags and for a search among hashtags.
 */
import type { Paging } from './paging'

/**
 * Only the tag and its count are sure to be there; the rest may be absent.
 */
export interface TrendingTag {
  tag: string
  usersCount: number
  /** newest first */
  chart?: number[]
  trendingScore?: number
  volumeChange?: number
  isHot?: boolean
  isRising?: boolean
}

export interface HashtagEndpoints {
  'hashtags/trend': { params: { timeframe?: '24h', limit?: number, includeTypes?: string[] }, result: TrendingTag[] }
  'hashtags/search': { params: Paging & { query: string }, result: string[] }
}
