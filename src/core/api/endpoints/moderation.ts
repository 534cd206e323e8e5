import type { OfUser } from './users'

/** For moderators and administrators. */
export interface ModerationEndpoints {
  'admin/abuse-user-reports': { params: { state?: string, limit?: number }, result: { id: string }[] }
  'admin/silence-user': { params: OfUser, result: void }
  'admin/unsilence-user': { params: OfUser, result: void }
  'admin/suspend-user': { params: OfUser, result: void }
  'admin/unsuspend-user': { params: OfUser, result: void }
}
