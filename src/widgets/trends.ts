/*
 * Fetches trending hashtags and turns them into items that a widget can show. The ranked request
 * comes first; if it fails, a plain one takes its place, and an error of that second request
 * reaches the caller.
 */
import type { Result } from '@/core/api/endpoints'
import { apiRequest } from '@/core/api/request'

export interface TrendItem {
  id: string
  name: string
  displayName: string
  /** people who used it */
  volume: number
  /** percent */
  volumeChange: number
  /** newest first */
  chart: number[]
  isHot: boolean
  isRising: boolean
}

type TrendingTag = Result<'hashtags/trend', object>[number]

export function trendItem({ tag, usersCount = 0, volumeChange, chart, trendingScore, isHot, isRising }: TrendingTag): TrendItem {
  // A score shows that the server ranks. Its flags then win over the user count, and absent ones
  // mean false.
  const isScored = trendingScore !== undefined
  return {
    id: `hashtag:${tag}`,
    name: tag,
    displayName: `#${tag}`,
    volume: usersCount,
    volumeChange: isScored ? volumeChange ?? 0 : 0,
    chart: chart ?? [],
    isHot: isScored ? isHot ?? false : usersCount > 5,
    isRising: isScored ? isRising ?? false : usersCount > 2,
  }
}

/** What people tag in these hours. A server that doesn't know how to rank still tells what is used. */
export async function fetchTrends(): Promise<TrendItem[]> {
  try {
    const tags = await apiRequest('hashtags/trend', { timeframe: '24h', limit: 10, includeTypes: ['hashtag', 'topic', 'content'] })
    // A tag without a user count has volume 0 and is dropped here.
    return (tags ?? []).map(trendItem).filter(({ volume }) => volume > 0)
  }
  catch (error) {
    console.warn('Failed to fetch trending data:', error)
    const tags = await apiRequest('hashtags/trend', {})
    // The counts alone would mark a tag with 6 users as hot, so the marks are cleared after the
    // conversion.
    return tags.map(tag => ({ ...trendItem(tag), volumeChange: 0, isHot: false, isRising: false }))
  }
}

/** 1234 is 1.2K. */
export function formatVolume(volume: number): string {
  // Tested first, as a million would also pass the check for thousands.
  if (volume >= 1_000_000)
    return `${(volume / 1_000_000).toFixed(1)}M`
  return volume >= 1000 ? `${(volume / 1000).toFixed(1)}K` : volume.toString()
}
