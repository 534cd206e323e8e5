/*
 * Sends the requests about short stories and works out how long one has left. A failed creation or
 * listing of a user's stories reaches the caller, while the timeline and the viewers turn a
 * failure into a warning and an empty list.
 */
import type { Params } from '@/core/api/endpoints'
import type { QuibCreateBody } from '@/core/api/endpoints/stories'
import type { QuibItem } from '@/core/api/records/story'
import type { UserLite } from '@/core/api/records/user'
import { apiRequest } from '@/core/api/request'
import { requestDeletion } from '@/core/api/requestDeletion'
import { serverNow } from '@/core/api/serverTime'

/** The short stories of the instance. */
export const QuibsService = {
  create: (body: QuibCreateBody) => apiRequest('quick-pruffs/create', body),
  getUserQuibs: (params: Params<'quick-pruffs/user'>) => apiRequest('quick-pruffs/user', params),
  delete: (params: Params<'quick-pruffs/delete'>): Promise<void> => requestDeletion('quick-pruffs/delete', params),

  // What stands beside something else stays away when it can't be had.
  getTimeline: (params: Params<'quick-pruffs/timeline'> = {}): Promise<QuibItem[]> =>
    apiRequest('quick-pruffs/timeline', params).catch(error => nothing('The stories', error)),
  getViewers: (params: Params<'quick-pruffs/viewers'>): Promise<UserLite[]> =>
    apiRequest('quick-pruffs/viewers', params).catch(error => nothing('The viewers of a story', error)),

  // Can compare with exactly 0 because the time left is cut off there: a story that ended an hour
  // ago has 0 left, not -3,600,000.
  isExpired: (item: Pick<QuibItem, 'expiresAt'>) => QuibsService.getTimeUntilExpiry(item) === 0,
  /** in milliseconds */
  getTimeUntilExpiry: ({ expiresAt }: Pick<QuibItem, 'expiresAt'>) => Math.max(0, Date.parse(expiresAt) - serverNow()),
}

/**
 * The type `[]` fits a list of stories as well as one of users.
 */
function nothing(what: string, error: unknown): [] {
  console.warn(`${what} could not be fetched:`, error)
  return []
}
