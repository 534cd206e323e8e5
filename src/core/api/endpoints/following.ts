import type { UserLite } from '../records/user'
import type { Paging } from './paging'
import type { OfUser } from './users'

/** What people are to each other. The follow button settles by the events `follow` and `unfollow`, not by these answers. */
export interface FollowingEndpoints {
  'following/create': { params: OfUser, result: void }
  'following/delete': { params: OfUser, result: void }
  /** removes somebody from one's own followers */
  'following/invalidate': { params: OfUser, result: void }
  'following/requests/list': { params: Paging, result: { id: string, follower: UserLite & { description: string | null } }[] }
  'following/requests/accept': { params: OfUser, result: void }
  'following/requests/reject': { params: OfUser, result: void }
  'following/requests/cancel': { params: OfUser, result: void }
  /** `expiresAt` in milliseconds since 1970; null: until it is taken back */
  'mute/create': { params: OfUser & { expiresAt?: number | null }, result: void }
  'mute/delete': { params: OfUser, result: void }
  'mute/list': { params: Paging, result: { id: string, mutee: UserLite }[] }
  'blocking/create': { params: OfUser, result: void }
  'blocking/delete': { params: OfUser, result: void }
  'blocking/list': { params: Paging, result: { id: string, blockee: UserLite }[] }
  'users/report-abuse': { params: OfUser & { comment: string }, result: void }
}
