/*
 * Types the calls that post, list and delete quibs and name the viewers of one. The content of a
 * new quib stands beside its `customization`, which holds its looks and its audience.
 */
import type { QuibItem } from '../records/story'
import type { UserLite } from '../records/user'
import type { None } from './paging'
import type { OfUser } from './users'

export type QuibAudience = 'public' | 'home' | 'followers'

export interface QuibCreateBody {
  content: string
  customization: {
    /** both as `#rrggbb` */
    backgroundColor: string
    textColor: string
    filter: string | null
    effect: string | null
    /**
     * Takes one of the three audiences, not the id of a channel.
     */
    channel: QuibAudience
  }
}

export interface StoryEndpoints {
  'quick-pruffs/create': { params: QuibCreateBody, result: QuibItem }
  'quick-pruffs/user': { params: OfUser, result: QuibItem[] }
  'quick-pruffs/timeline': { params: None, result: QuibItem[] }
  'quick-pruffs/viewers': { params: { quibId: string }, result: UserLite[] }
  'quick-pruffs/delete': { params: { quibId: string }, result: void }
}
