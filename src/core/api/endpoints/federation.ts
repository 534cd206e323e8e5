/*
 * Types the requests about other instances: figures, a filtered and sorted list, and what the
 * staff can change. The names in `Relation` and `Measure` are turned into filters and sort orders.
 */
import type { FederatedInstance } from '../records/federation'
import type { Paging } from './paging'

/**
 * Each name becomes an optional flag of `federation/instances`, as in `{ blocked: true }`. The
 * type lets several be sent together.
 */
type Relation = 'federating' | 'subscribing' | 'publishing' | 'suspended' | 'blocked' | 'notResponding'
/**
 * Two signs and seven measures make 14 orders, such as '+users' and '-users'.
 */
type Measure = 'pubSub' | 'notes' | 'users' | 'following' | 'followers' | 'caughtAt' | 'lastCommunicatedAt'

/** Most before fewest, or the other way round. */
export type InstanceOrder = `${'+' | '-'}${Measure}`

export interface FederationEndpoints {
  'stats': { params: Record<string, never>, result: { originalUsersCount?: number, originalNotesCount?: number } }
  /** the instances with the most followers there and here, and how many follow elsewhere */
  'federation/stats': {
    params: { limit: number }
    result: {
      topSubInstances: FederatedInstance[]
      topPubInstances: FederatedInstance[]
      otherFollowersCount: number
      otherFollowingCount: number
    }
  }
  'federation/show-instance': { params: { host: string }, result: FederatedInstance }
  'federation/instances': {
    params: Paging & { sort?: InstanceOrder, host?: string | null } & { [R in Relation]?: boolean }
    result: FederatedInstance[]
  }
  'admin/federation/update-instance': { params: { host: string, isSuspended: boolean }, result: void }
  'admin/federation/refresh-remote-instance-metadata': { params: { host: string }, result: void }
}
