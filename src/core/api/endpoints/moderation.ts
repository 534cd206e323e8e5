/*
 * Types the calls by which staff handle abuse reports, accounts, roles, remote records and drive
 * files. The role endpoints all take a user's id and answer nothing, so they are generated from
 * the union of their names and merged into `ModerationEndpoints` by `extends`. Long lists take
 * `Paging` together with their filters, and actions on one account take `OfUser`.
 */
import type { DriveFile } from '../records/drive'
import type { AbuseReport, ModeratedUser } from '../records/moderation'
import type { UserDetailed } from '../records/user'
import type { None, Paging } from './paging'
import type { OfUser } from './users'

/** a file with the request that brought it */
export type InspectedFile = DriveFile & { requestIp?: string, requestHeaders?: Record<string, string> }

/** Most, or newest, first; or the other way round. */
export type UserOrder = `${'+' | '-'}${'createdAt' | 'updatedAt' | 'follower' | 'isTranslator' | 'isVerified' | 'isSilenced' | 'isSuspended'}`
/**
 * `admin/show-users` turns each of these into an optional boolean parameter, so a name added here
 * becomes a filter there.
 */
type UserAttribute = 'isStaff' | 'isVerified' | 'isModerator' | 'isTranslator' | 'isSilenced' | 'isSuspended'

type Origin = 'combined' | 'local' | 'remote'

/** Each gives a person a role or takes it away. */
export type RoleEndpoint = `admin/${'moderators/add' | 'moderators/remove' | 'staff-add' | 'staff-remove' | 'verify-add' | 'verify-remove'
  | 'translator-add' | 'translator-remove' | 'silence-user' | 'unsilence-user' | 'suspend-user' | 'unsuspend-user'}`
/**
 * Mapped over the union: a name added to `RoleEndpoint` gets its entry here without another line.
 * An endpoint that needs more than a user's id, or answers something, has to be declared by itself
 * in `ModerationEndpoints`.
 */
type RoleEndpoints = { [E in RoleEndpoint]: { params: OfUser, result: void } }

/** For moderators and administrators. */
export interface ModerationEndpoints extends RoleEndpoints {
  'admin/abuse-user-reports': {
    /**
     * The two origins are independent: one filters by who reported, the other by who was reported.
     */
    params: Paging & { state?: 'all' | 'unresolved' | 'resolved', reporterOrigin?: Origin, targetUserOrigin?: Origin }
    result: AbuseReport[]
  }
  'admin/resolve-abuse-user-report': { params: { reportId: string, forward: boolean }, result: void }

  'admin/show-users': {
    /**
     * `sort` is one of fourteen strings, two signs by seven fields, such as `+follower`. `state`
     * and `origin` are plain strings here, so the compiler doesn't check their values as it does
     * for the reports above.
     */
    params: Paging & { sort?: UserOrder, state?: string, origin?: string, username?: string, hostname?: string } & { [A in UserAttribute]?: boolean }
    result: UserDetailed[]
  }
  'admin/show-user': { params: OfUser, result: ModeratedUser }
  'admin/get-user-ips': { params: OfUser, result: { ip: string, createdAt: string }[] }
  'admin/accounts/create': { params: { username: string, password: string }, result: void }
  'admin/reset-password': { params: OfUser, result: { password: string } }
  'admin/delete-account': { params: OfUser, result: void }
  'admin/update-user-note': { params: OfUser & { text: string }, result: void }
  /** null: the usual capacity */
  'admin/drive-capacity-override': { params: OfUser & { overrideMb: number | null }, result: void }
  'federation/update-remote-user': { params: OfUser, result: void }
  /** whatever stands at an address, as other servers see it */
  'ap/get': { params: { uri: string }, result: Record<string, unknown> }
  'admin/invite': { params: None, result: { code: string } }

  'admin/drive/files': { params: Paging & { type?: string | null, userId?: string | null, origin?: Origin, hostname?: string | null }, result: DriveFile[] }
  'admin/drive/show-file': { params: { fileId: string } | { url: string }, result: InspectedFile }
  'admin/drive/clean-remote-files': { params: None, result: void }
}
