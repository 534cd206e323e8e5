import type { PageDocument } from '@/core/api/records/page'
import { userPagePath } from '@/ui/display/userPaths'

/** Where a Page stands. Its name is the author's: it may hold anything. */
export function pagePath({ user, name }: Pick<PageDocument, 'user' | 'name'>): string {
  return userPagePath(user, `pages/${encodeURIComponent(name)}`)
}
