import type { Note } from '@/core/api/records/note'
import type { UserLite } from '@/core/api/records/user'

export interface SocialProof {
  type: 'activity' | 'engagement' | 'social' | 'trending'
  data: {
    activeCount?: number
    engagementCount?: number
    /** seconds */
    timeWindow?: number
    isTrending?: boolean
    socialUsers?: UserLite[]
  }
}

/** The badge of a note that draws many people in little time. */
export function socialProofOf({ reactions, repliesCount = 0, renoteCount = 0, createdAt }: Note): SocialProof | undefined {
  const engagementCount = Object.values(reactions).reduce((sum, count) => sum + count, repliesCount + renoteCount)
  const hours = (Date.now() - Date.parse(createdAt)) / 3_600_000
  const perHour = engagementCount / Math.max(hours, 0.1)
  if (engagementCount < 5 || perHour <= 3)
    return undefined
  const isTrending = perHour > 5
  return { type: isTrending ? 'trending' : 'engagement', data: { engagementCount, timeWindow: hours * 3600, isTrending } }
}

/** Whether reactions come in fast enough to call an engagement a trend. */
export function isAtTrendingRate({ engagementCount = 0, timeWindow }: SocialProof['data']): boolean {
  return engagementCount / ((timeWindow || 3600) / 3600) > 10
}
