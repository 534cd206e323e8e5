import type { Page } from './paging'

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
  'hashtags/search': { params: Page & { query: string }, result: string[] }
}
