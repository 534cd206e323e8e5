import type { UserDetailed, UserLite } from '../records/user'

export interface UserEndpoints {
  'users/show': {
    params: { userId: string } | { username: string, host?: string | null } | { userIds: string[], limit?: number }
    result: UserDetailed | UserDetailed[]
  }
  'users/search-by-username-and-host': {
    params: { username?: string, host?: string | null, limit?: number, detail?: boolean }
    result: UserLite[]
  }
}
