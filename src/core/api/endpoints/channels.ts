/*
 * Types the requests about channels: finding and following them, keeping them, and deciding who
 * has a role or is banned. The small parameter types build on each other, from a channel to a
 * member to a role.
 */
import type { Channel } from '../records/channel'
import type { UserLite } from '../records/user'
import type { Paging } from './paging'

/**
 * Intersected with whatever else a request needs.
 */
interface OfChannel { channelId: string }
type WithMember = OfChannel & { userId: string }
/**
 * One person and one role for each request; taking a role away has to name it too.
 */
type WithRole = WithMember & { role: 'admin' | 'moderator' }

/** What people decide about a channel. Null takes a banner away. */
interface ChannelSettings { name: string | null, description: string | null, bannerId: string | null }

/**
 * May be left out of a search.
 */
export type ChannelSearch = 'nameAndDescription' | 'nameOnly'

/**
 * `ChannelSettings` has no optional fields, so renaming a channel also sends its description and
 * banner.
 */
export interface ChannelEndpoints {
  'channels/show': { params: OfChannel, result: Channel }
  'channels/featured': { params: Paging, result: Channel[] }
  'channels/followed': { params: Paging, result: Channel[] }
  'channels/owned': { params: Paging, result: Channel[] }
  'channels/search': { params: Paging & { query: string, type?: ChannelSearch }, result: Channel[] }
  'channels/follow': { params: OfChannel, result: void }
  'channels/unfollow': { params: OfChannel, result: void }

  'channels/create': { params: ChannelSettings, result: Channel }
  'channels/update': { params: OfChannel & ChannelSettings, result: void }
  'channels/archive': { params: OfChannel, result: void }
  'channels/un-archive': { params: OfChannel, result: void }
  'channels/admin-list': { params: OfChannel, result: UserLite[] }
  'channels/mod-list': { params: OfChannel, result: UserLite[] }
  'channels/ban-list': { params: OfChannel, result: UserLite[] }
  'channels/user-role-add': { params: WithRole, result: void }
  'channels/user-role-remove': { params: WithRole, result: void }
  'channels/ban-user': { params: WithMember, result: void }
  'channels/unban-user': { params: WithMember, result: void }
}
