import type { DriveFile } from '../records/drive'
import type { UserDetailed } from '../records/user'
import type { Page } from './paging'
import type { OfUser } from './users'

/** a file with the request that brought it */
export type InspectedFile = DriveFile & { requestIp?: string, requestHeaders?: Record<string, string> }

/** Most, or newest, first; or the other way round. */
export type UserOrder = `${'+' | '-'}${'createdAt' | 'updatedAt' | 'follower' | 'isTranslator' | 'isVerified' | 'isSilenced' | 'isSuspended'}`
type UserAttribute = 'isStaff' | 'isVerified' | 'isModerator' | 'isTranslator' | 'isSilenced' | 'isSuspended'

/** For moderators and administrators. */
export interface ModerationEndpoints {
  'admin/abuse-user-reports': { params: { state?: string, limit?: number }, result: { id: string }[] }
  'admin/drive/show-file': { params: { fileId: string } | { url: string }, result: InspectedFile }
  'admin/invite': { params: Record<string, never>, result: { code: string } }
  'admin/show-users': {
    params: Page & { sort?: UserOrder, state?: string, origin?: string, username?: string, hostname?: string } & { [A in UserAttribute]?: boolean }
    result: UserDetailed[]
  }
  'admin/silence-user': { params: OfUser, result: void }
  'admin/unsilence-user': { params: OfUser, result: void }
  'admin/suspend-user': { params: OfUser, result: void }
  'admin/unsuspend-user': { params: OfUser, result: void }
}
