import type { Person } from './database'
import type { World } from './world'
import type { Endpoint, Endpoints } from '@/core/api/endpoints'

/** What people may ask without an account. Everything else needs one; `admin/` needs a moderator. */
export const openToVisitors = [
  'algorithm/collect-signals',
  'algorithm/feedback',
  'algorithm/track-interaction',
  'algorithm/track-usage',
  'announcements',
  'ap/show',
  'channels/timeline',
  'charts/active-users',
  'charts/ap-request',
  'charts/drive',
  'charts/federation',
  'charts/instance',
  'charts/notes',
  'charts/user/drive',
  'charts/user/following',
  'charts/user/notes',
  'charts/users',
  'clips/notes',
  'custom-motd',
  'custom-splash-icons',
  'email-address/available',
  'hashtags/search',
  'hashtags/trend',
  'latest-version',
  'meta',
  'music/now-playing',
  'notes/children',
  'notes/clips',
  'notes/conversation',
  'notes/featured',
  'notes/global-timeline',
  'notes/local-timeline',
  'notes/reactions',
  'notes/recommended-timeline',
  'notes/renotes',
  'notes/show',
  'promo/read',
  'release',
  'request-reset-password',
  'reset-password',
  'signin',
  'signup',
  'signup-pending',
  'username/available',
  'users/followers',
  'users/following',
  'users/notes',
  'users/reactions',
  'users/search-by-username-and-host',
  'users/show',
] as const satisfies readonly Endpoint[]

type Visited = typeof openToVisitors[number]

export interface Context<Me = Person | null> extends World {
  /** who asks */
  me: Me
}

/**
 * The instance's side of the contract. A handler that returns nothing answers 204.
 * Visitors reach only the handlers whose type says so.
 */
export type Handlers<E> = {
  [K in keyof E & Endpoint]: (
    params: Endpoints[K]['params'],
    context: Context<K extends Visited ? Person | null : Person>,
  ) => Endpoints[K]['result'] | Promise<Endpoints[K]['result']>
}
